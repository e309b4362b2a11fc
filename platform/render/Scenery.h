#pragma once

#include <array>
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

/// Low is for machines without a graphics card: it has few shadows, calculates light only per vertex, shows
/// simpler meshes sooner and leaves out small objects.
enum class PictureQuality { Low, Medium, High };

/// Width and height of a shadow map: 512, 1024, 1536 or 2048 pixels.
enum class ShadowResolution { Low, Medium, High, VeryHigh };

/// Settings with which the player can trade looks for speed, in addition to PictureQuality.
struct PictureSettings {
    float shadowDistance = 60;  ///< metres from the camera up to which there are shadows
    ShadowResolution shadowResolution = ShadowResolution::VeryHigh;
    float detail = 1;            ///< multiplies MeshView::farFrom: below 1, simpler meshes are shown sooner
    int32_t bonesPerVertex = 2;  ///< greatest number of bones that move a vertex, 1 to 4
};

/// A mesh that has to be drawn in this frame, found by Scenery::FindSeen().
struct SeenView {
    const MeshView* view;
    const std::shared_ptr<const Mesh>* mesh;  ///< the full or the simpler mesh, depending on the distance
    float distance;                           ///< metres from the camera
    uint32_t seenBy;  ///< bit mask: bit n is set if frustums[n] of FindSeen() shows the mesh
    /// Share of the mesh's pixels that are drawn: below 1 while it fades. While the full mesh is exchanged
    /// for the simpler one, or back, both are drawn: the new one with a share s, and the old one with -s,
    /// which means at all pixels that the new one leaves out.
    float share = 1;
};

/// Where a particle hit something solid.
struct ParticleHit {
    Vector3 place, normal;
    Ref<SceneObject> object;  ///< the object that was hit
};

/// Lists all enabled cameras, lights, meshes and other visible components, so that the window needn't search
/// the scenes for them. The components add and remove themselves.
class Scenery : public Reachable<Scenery> {
public:
    Camera* CurrentCamera() const;  ///< the camera that the screen shows; null if there is none
    /// The light and the sky that were enabled last; null if there is none.
    Light* CurrentLight() const { return Last<Light>(); }
    Sky* CurrentSky() const { return Last<Sky>(); }
    const std::vector<MeshView*>& Meshes() const { return meshes; }  ///< in no particular order
    /// All enabled components of the type T, in the order in which they were enabled.
    template <class T>
    const std::vector<T*>& All() const {
        return std::get<std::vector<T*>>(parts);
    }

    /// When the window opens, it sets this to Low on devices without a graphics card, otherwise to High.
    /// Other code can change it at any time.
    PictureQuality quality = PictureQuality::High;
    PictureSettings settings;
    /// The player's object, and that of the vehicle in which he sits or null. These objects and all below
    /// them can also be seen through meshes that hide them.
    std::array<WeakRef<SceneObject>, 2> followed;
    /// Resolution, in pixels, in which the 3D world is drawn before it is scaled to the screen. If empty, it
    /// is the screen's resolution. Canvases always have the screen's resolution.
    std::optional<Vector2> worldResolution;
    Holds covers;  ///< while a CoverHold is taken, the world is drawn only in every 30th frame
    /// Returns the first solid object that the ray hits. App sets this function, because
    /// only the physics engine knows the answer.
    std::function<std::optional<ParticleHit>(const Ray&)> FindHit;

    /// Appends to `seen` all meshes that at least one of the frustums shows. The first frustum has to be
    /// the camera's: all distances are measured from it.
    void FindSeen(std::span<const Frustum> frustums, std::vector<SeenView>& seen) const;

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
        parts;  ///< each list in the order in which its components were enabled
    std::vector<MeshView*> meshes;
};

/// Take this hold while something covers the whole screen, for example a loading screen. To save time, the
/// world behind it is then drawn only in every 30th frame.
class CoverHold : public Hold {
public:
    void Take() { Hold::Take(Scenery::Current().covers); }
};

/// Base class of components that Scenery lists while they are enabled.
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
