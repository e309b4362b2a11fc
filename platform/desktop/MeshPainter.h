#pragma once

#include <optional>

#include "platform/desktop/MeshBatches.h"
#include "platform/desktop/MeshShaders.h"
#include "platform/desktop/ShadowMap.h"
#include "platform/desktop/Surface.h"

namespace platform {

/// Draws the 3D world as the camera sees it: first the shadow maps, then solid meshes, the sky behind them,
/// and transparent meshes at last.
class MeshPainter {
public:
    explicit MeshPainter(PictureQuality quality);
    void Paint(const Scenery& scenery, const Camera& camera, const Surface& surface);

private:
    struct View;         // camera and light of a frame
    struct ShaderPair {  // for meshes without and with bones
        Shader stiff, skinned;
    };
    struct Shadows {  // drawn in every frame: a fine map near the camera, a coarse one beyond
        explicit Shadows(const PictureSettings& settings);
        ShadowResolution resolution;
        float distance;
        ShadowMap near, wide;
    };

    /// Shadows of still objects on the ground, for PictureQuality::Low: they are drawn again only now and
    /// then, to save time.
    struct StillShadows {
        bool AreOld(const View& view) const;

        /// Draws the ground with these shadows; other shaders don't show them.
        Shader ground = MakeMeshShader({.isPerVertex = true, .isGround = true});
        ShadowMap map{1024, 90};
        Vector3 eye, toSun;  ///< camera position and direction to the sun when the map was drawn
        int frames = 0;      ///< number of frames since the map was drawn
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
    float time = 0;  ///< seconds; the shaders use it to move vertices in the wind
    std::optional<Shadows> shadows;
    std::optional<StillShadows> stillShadows;
    ShaderPair surfaces, fading;  ///< for normal meshes, and for those that are fading in or out
    ShaderPair casters;           ///< for shadow maps
    Shader sky;
    /// For the sky, which needs no vertex data.
    GraphicsObject emptyLayout{GraphicsObject::Kind::VertexArray};
    MeshBatches batches;
    std::vector<Frustum> frustums;
};

}  // namespace platform
