#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "platform/core/Math.h"
#include "platform/core/OrderedMap.h"
#include "platform/core/TypeOf.h"
#include "platform/core/Value.h"

namespace platform {

/// What a surface looks like. Many meshes share one material, and a change shows on all of them. To change
/// the look of one object only, see MeshView::OwnMaterial().
struct Material {
    enum class Finish : uint8_t { Plain, Window, Ground };
    static void Describe(TypeBuilder<Material>& type);

    std::string name;  ///< for example "paint"; MeshView::OwnMaterial() searches for it
    Color color;       ///< in sRGB, as on the screen; alpha has an effect only if isSeeThrough is set
    float gloss = 0;   ///< 0 is dull like chalk, 1 reflects like a mirror
    float glow = 0;    ///< share of the colour that is visible even in the dark
    bool isSeeThrough = false;
    /// Finish::Window shows lit rooms behind the surface at night. Finish::Ground adds stains and worn
    /// patches.
    Finish finish = Finish::Plain;
    float ripples = 0;  ///< for water: how strong its waves are, 1 is choppy; 0 for all other surfaces
    /// How far the two layers of waves on water have moved, as a multiple of the pattern's width. The pattern
    /// repeats, so whole numbers look like 0.
    std::array<Vector2, 2> drift{};
    /// Further values that the game stores with the material, by name. They don't change how it looks.
    OrderedMap<std::string, Value> values{};

    /// Finds the entry of `drift` by the name of its texture, "_MainTex" or "_BumpMap". Null for other names.
    Vector2* TextureOffset(std::string_view texture) {
        return texture == "_MainTex" ? &drift[0] : texture == "_BumpMap" ? &drift[1] : nullptr;
    }
};
void DescribeType(TypeBuilder<Material::Finish>& type);

}  // namespace platform
