#pragma once

#include <vector>

#include "platform/desktop/Graphics.h"
#include "platform/desktop/PictureTextures.h"
#include "platform/render/Camera.h"
#include "platform/render/Particles.h"
#include "platform/render/PictureView.h"

namespace platform {

/// Draws particles and flat pictures (PictureView). Call it after the meshes are drawn: nearer meshes hide
/// them.
class SpritePainter {
public:
    SpritePainter();
    void Paint(const Scenery& scenery, const Camera& camera, PictureTextures& textures);

private:
    struct Sprite {
        const std::shared_ptr<Picture>* picture;
        Vector3 middle, right, up;  ///< right, up: from the middle to the edges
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
    GraphicsObject layout, buffer;
    std::vector<Sprite> sprites;  ///< from far to near
    std::vector<Corner> corners;
};

}  // namespace platform
