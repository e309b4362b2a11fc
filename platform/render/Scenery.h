#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "platform/core/Reachable.h"
#include "platform/core/Ref.h"
#include "platform/render/Bounds.h"

namespace platform {

class Camera;
class Light;
class MeshView;
class Particles;
class SceneObject;
class Sky;
struct Mesh;

/// Low is for machines without a graphics card: no shadows, light worked out at corners only, nothing small
/// or far away.
enum class PictureQuality { Low, Medium, High };

/// A view that has to be drawn.
struct SeenView {
    const MeshView* view;
    const std::shared_ptr<const Mesh>* mesh;  ///< as it looks from there
    float distance;                           ///< from the first sight
    uint32_t seenBy;                          ///< a bit for each sight
};

/// Where a particle ran into something.
struct ParticleHit {
    Vector3 place, normal;
    Ref<SceneObject> object;  ///< that it ran into
};

/// What can be seen right now: cameras, lights, skies and meshes enter as they are enabled and leave as they
/// are disabled, so the window need not search the scenes.
class Scenery : public Reachable<Scenery> {
public:
    Camera* CurrentCamera() const;  ///< the one to look through; none without any
    /// The one that was enabled last; none without any.
    Light* CurrentLight() const { return lights.empty() ? nullptr : lights.back(); }
    Sky* CurrentSky() const { return skies.empty() ? nullptr : skies.back(); }
    const std::vector<MeshView*>& Meshes() const { return meshes; }  ///< in no order

    PictureQuality quality = PictureQuality::High;  ///< chosen by the window at first
    /// Pixels that meshes are painted in before these are stretched to the screen; canvases stay sharp. None:
    /// as many as the screen has.
    std::optional<Vector2> paintedSize;

    const std::vector<Particles*>& AllParticles() const { return particles; }

    /// Connected by whoever knows what is solid: the first thing that the ray meets.
    std::function<std::optional<ParticleHit>(const Ray&)> FindHit;

    void FindSeen(std::span<const Sight> sights, std::vector<SeenView>& seen) const;

private:
    friend class Camera;
    friend class Light;
    friend class MeshView;
    friend class Particles;
    friend class Sky;

    std::vector<Camera*> cameras;
    std::vector<Light*> lights;
    std::vector<Sky*> skies;
    std::vector<MeshView*> meshes;
    std::vector<Particles*> particles;
};

}  // namespace platform
