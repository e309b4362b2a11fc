#pragma once

#include "platform/desktop/DeviceCopies.h"
#include "platform/desktop/Graphics.h"
#include "platform/render/Mesh.h"

namespace platform {

class Scenery;

/// Paints what the scenery's camera sees: lit meshes before its background.
class MeshPainter {
public:
    MeshPainter();
    void Paint(const Scenery& scenery, int width, int height);

private:
    struct Copy {
        GraphicsName layout, vertices, indices;
        int count = 0;
    };
    const Copy& CopyOf(const std::shared_ptr<const Mesh>& mesh);

    Shader shader;
    DeviceCopies<const Mesh, Copy> copies;
};

}  // namespace platform
