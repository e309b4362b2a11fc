#pragma once

#include <array>
#include <vector>

#include "platform/desktop/DeviceCopies.h"
#include "platform/desktop/Graphics.h"
#include "platform/render/Mesh.h"

namespace platform {

/// A material as the shaders read it.
struct PaintedMaterial {
    static constexpr size_t Rows = 3;  ///< of four numbers
    PaintedMaterial() = default;
    PaintedMaterial(const Color& color, bool isSeeThrough);
    explicit PaintedMaterial(const Material& material);

    float red = 0, green = 0, blue = 0, gloss = 0;  ///< linear
    float glow = 0, opacity = 1, isSeeThrough = 0, ripples = 0;
    std::array<Vector2, 2> drift;
};

/// A mesh on the graphics card.
class DeviceMesh {
public:
    void Take(const Mesh& mesh);  ///< when it is new or has changed

    const std::vector<PaintedMaterial>& Materials() const { return materials; }  ///< that it comes with
    bool HasSkin() const { return hasSkin; }
    int Solid() const { return solid; }  ///< indices up to the see-through ones
    int All() const { return all; }
    void Bind() const;

private:
    void Upload(const Mesh& mesh);

    GraphicsName layout, vertices, skin, indices;
    std::vector<PaintedMaterial> materials;
    uint32_t version = 0;
    int solid = 0, all = 0;
    bool hasSkin = false;
};

}  // namespace platform
