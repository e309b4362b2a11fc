#pragma once

#include <vector>

#include "platform/desktop/Graphics.h"
#include "platform/desktop/PictureTextures.h"
#include "platform/render/Particles.h"

namespace platform {

/// Paints particles over the meshes that are there, behind what is nearer.
class ParticlePainter {
public:
    ParticlePainter();
    void Paint(const Scenery& scenery, const Camera& camera, PictureTextures& textures);

private:
    struct Corner {
        Vector3 place;
        Vector2 inPicture;
        Vector4 color;
    };
    struct Seen {
        const Particles* from;
        const Particles::Particle* particle;
        float distance;
    };
    void Gather(const Scenery& scenery, const Camera& camera);
    void AddCorners(const Seen& one, const Quaternion& facing, float fog);

    Shader shader;
    GraphicsName layout, buffer;
    std::vector<Seen> seen;  ///< the farthest first
    std::vector<Corner> corners;
};

}  // namespace platform
