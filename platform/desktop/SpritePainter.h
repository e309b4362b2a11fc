#pragma once

#include <vector>

#include "platform/desktop/Graphics.h"
#include "platform/desktop/PictureTextures.h"
#include "platform/render/Camera.h"
#include "platform/render/Particles.h"
#include "platform/render/PictureView.h"

namespace platform {

/// Paints particles and flat pictures over the meshes that are there, behind what is nearer.
class SpritePainter {
public:
    SpritePainter();
    void Paint(const Scenery& scenery, const Camera& camera, PictureTextures& textures);

private:
    struct Sprite {
        const std::shared_ptr<Picture>* picture;
        Vector3 middle, right, up;  ///< the latter from there to the edges
        Color color;
        bool isBright;
        float distance, repeats;
    };
    struct Corner {
        Vector3 place;
        Vector2 inPicture;
        Vector4 color;
    };
    void Gather(const Scenery& scenery, const Camera& camera);
    void AddCorners(const Sprite& sprite, float fog);

    Shader shader;
    GraphicsName layout, buffer;
    std::vector<Sprite> sprites;  ///< the farthest first
    std::vector<Corner> corners;
};

}  // namespace platform
