#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <tuple>
#include <vector>

#include "platform/core/Hold.h"
#include "platform/core/Reachable.h"
#include "platform/core/Ref.h"
#include "platform/render/Bounds.h"
#include "platform/scene/Component.h"

namespace platform {

class Camera;
class Light;
class MeshView;
class Particles;
class PictureView;
class SceneObject;
class Sky;
struct Mesh;

/// Low is for machines without a graphics card: few shadows, light worked out at corners only, nothing small
/// or far away.
enum class PictureQuality { Low, Medium, High };

/// In steps of 512 pixels to each side of a shadow map.
enum class ShadowResolution { Low, Medium, High, VeryHigh };

/// What a player may trade for speed, whatever the quality that fits the machine.
struct PictureSettings {
    float shadowDistance = 60;  ///< metres from the camera up to which shadows can be counted on
    ShadowResolution shadowResolution = ShadowResolution::VeryHigh;
    float detail = 1;            ///< of the distance at which simpler meshes will do
    int32_t bonesPerVertex = 2;  ///< that skinned meshes follow, the strongest ones
};

/// A view that has to be drawn.
struct SeenView {
    const MeshView* view;
    const std::shared_ptr<const Mesh>* mesh;  ///< as it looks from there
    float distance;                           ///< from the first sight
    uint32_t seenBy;                          ///< a bit for each sight
    /// Of its pixels, while it takes the place of another mesh. That shows where this one doesn't, and has
    /// the same share, negative.
    float share = 1;
};

/// Where a particle ran into something.
struct ParticleHit {
    Vector3 place, normal;
    Ref<SceneObject> object;  ///< that it ran into
};

/// What can be seen right now: cameras, lights, meshes and the like enter as they are enabled and leave as
/// they are disabled, so the window need not search the scenes.
class Scenery : public Reachable<Scenery> {
public:
    Camera* CurrentCamera() const;  ///< the one to look through; none without any
    /// The one that was enabled last; none without any.
    Light* CurrentLight() const { return Last<Light>(); }
    Sky* CurrentSky() const { return Last<Sky>(); }
    const std::vector<MeshView*>& Meshes() const { return meshes; }  ///< in no order
    template <class T>
    const std::vector<T*>& All() const {
        return std::get<std::vector<T*>>(parts);
    }

    PictureQuality quality = PictureQuality::High;  ///< chosen by the window at first
    PictureSettings settings;
    /// Pixels that meshes are painted in before these are stretched to the screen; canvases stay sharp. None:
    /// as many as the screen has.
    std::optional<Vector2> paintedSize;
    Holds covers;  ///< while there is one, nobody sees what would be painted
    /// Connected by whoever knows what is solid: the first thing that the ray meets.
    std::function<std::optional<ParticleHit>(const Ray&)> FindHit;

    void FindSeen(std::span<const Sight> sights, std::vector<SeenView>& seen) const;

private:
    friend class MeshView;
    template <class T>
    friend class SceneryPart;

    template <class T>
    T* Last() const {
        return All<T>().empty() ? nullptr : All<T>().back();
    }

    std::tuple<std::vector<Camera*>, std::vector<Light*>, std::vector<Sky*>, std::vector<Particles*>,
               std::vector<PictureView*>>
        parts;  ///< in the order of their enabling
    std::vector<MeshView*> meshes;
};

/// Taken by what covers the whole screen, like a loading picture: the world below it need not be painted.
class CoverHold : public Hold {
public:
    void Take() { Hold::Take(Scenery::Current().covers); }
};

/// A component that is part of the scenery while it is enabled.
template <class T>
class SceneryPart : public Component {
public:
    void OnEnable() override {
        scenery = &Scenery::Current();
        std::get<std::vector<T*>>(scenery->parts).push_back(static_cast<T*>(this));
    }
    void OnDisable() override {
        std::erase(std::get<std::vector<T*>>(scenery->parts), static_cast<T*>(this));
    }

protected:
    Scenery* scenery = nullptr;
};

}  // namespace platform
