#pragma once

#include <array>
#include <vector>

#include "platform/desktop/DeviceCopies.h"
#include "platform/desktop/Graphics.h"
#include "platform/render/Mesh.h"

namespace platform {

/// A material in the layout that the shaders read.
struct PaintedMaterial {
    static constexpr size_t Rows = 3;  ///< number of table rows per material; a row has four floats
    PaintedMaterial() = default;
    PaintedMaterial(const Color& color, bool isSeeThrough);
    explicit PaintedMaterial(const Material& material);

    float red = 0, green = 0, blue = 0, gloss = 0;  ///< the colours are linear, not sRGB
    float glow = 0, opacity = 1, isSeeThrough = 0, ripples = 0;
    std::array<Vector2, 2> drift;
};

/// The graphics card's copy of a mesh.
class DeviceMesh {
public:
    void Take(const Mesh& mesh);  ///< uploads the mesh if it is new or its version has changed

    /// The mesh's own materials. A MeshView can draw the mesh with other materials instead.
    const std::vector<PaintedMaterial>& Materials() const { return materials; }
    bool HasSkin() const { return hasSkin; }
    int Solid() const { return solid; }  ///< number of indices of the solid triangles, which come first
    int All() const { return all; }      ///< number of all indices
    void Bind() const;

private:
    void Upload(const Mesh& mesh);

    GraphicsObject layout, vertices, skin, indices;
    std::vector<PaintedMaterial> materials;
    uint32_t version = 0;
    int solid = 0, all = 0;
    bool hasSkin = false;
};

}  // namespace platform
