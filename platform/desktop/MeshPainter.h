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
        ShaderPair shaders;
        ShadowResolution resolution;
        float distance;
        ShadowMap near, wide;
    };

    void FollowSettings(const PictureSettings& settings);
    void PaintShadows(const ShadowMap& map, size_t sight) const;
    void PaintSurfaces(const View& view) const;
    void PrepareSurfaces(const Shader& shader, const View& view) const;
    void PaintSky(const View& view) const;

    PictureQuality quality;
    int bonesPerVertex = 0;
    float time = 0;  ///< for the wind
    std::optional<Shadows> shadows;
    ShaderPair surfaces, fading;  ///< the latter for what makes room for another mesh
    Shader sky;
    GraphicsName nothing{GraphicsName::Kind::VertexArray};
    MeshBatches batches;
    std::vector<Sight> sights;
};

}  // namespace platform
