#pragma once

#include <optional>

#include "platform/desktop/MeshBatches.h"
#include "platform/desktop/MeshShaders.h"
#include "platform/desktop/ShadowMap.h"
#include "platform/desktop/Surface.h"

namespace platform {

/// Paints what the scenery's camera sees: shadows into maps of their own first, then what is solid, the sky
/// behind it, and what is see-through over both.
class MeshPainter {
public:
    explicit MeshPainter(PictureQuality quality);
    void Paint(const Scenery& scenery, const Camera& camera, const Surface& surface);

private:
    struct View;  // what one frame is seen from and in which light
    struct ShaderPair {
        Shader stiff, skinned;
    };
    struct Shadows {
        explicit Shadows(const PictureSettings& settings);
        ShadowResolution resolution;
        float distance;
        ShadowMap near, wide;
    };

    /// Of what stands still, on the ground: painted anew only now and then, for machines on which it counts.
    struct StillShadows {
        bool AreOld(const View& view) const;

        Shader ground = MakeMeshShader({.isPerVertex = true, .isGround = true});  ///< which alone shows them
        ShadowMap map{1024, 90};
        Vector3 eye, toSun;  ///< when they were painted
        int frames = 0;      ///< since then
    };

    void FollowSettings(const PictureSettings& settings);
    void AddShadows(const View& view, const Camera& camera, const Light& light);
    void PaintShadows(const ShadowMap& map, size_t sight) const;
    void PaintSurfaces(const View& view) const;
    void PaintFollowed(const View& view) const;
    void PrepareSurfaces(const Shader& shader, const View& view) const;
    const Shader& Ground() const { return stillShadows ? stillShadows->ground : surfaces.stiff; }
    void PaintSky(const View& view) const;

    PictureQuality quality;
    int bonesPerVertex = 0;
    float time = 0;  ///< for the wind
    std::optional<Shadows> shadows;
    std::optional<StillShadows> stillShadows;
    ShaderPair surfaces, fading;  ///< the latter for what makes room for another mesh
    ShaderPair casters;
    Shader sky;
    GraphicsName nothing{GraphicsName::Kind::VertexArray};
    MeshBatches batches;
    std::vector<Sight> sights;
};

}  // namespace platform
