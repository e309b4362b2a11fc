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

/// What a surface looks like. Shared by all that wear it, so a change shows on each of them; see
/// MeshView::OwnMaterial().
struct Material {
    enum class Finish : uint8_t { Plain, Window, Ground };
    static void Describe(TypeBuilder<Material>& type);

    std::string name;  ///< "paint", "glass": by it the game finds what it may colour anew
    Color color;       ///< as shown; alpha counts where it is see-through
    float gloss = 0;   ///< 0 is chalk, 1 a mirror
    float glow = 0;    ///< share of its colour that needs no light
    bool isSeeThrough = false;
    Finish finish = Finish::Plain;   ///< windows show rooms, ground is worn by feet and weather
    float ripples = 0;               ///< how rough water is: 0 lies still, 1 is choppy
    std::array<Vector2, 2> drift{};  ///< of its two layers of ripples; the same again after each whole number
    /// Whatever else the game keeps with it, by name. Nothing of it is painted.
    OrderedMap<std::string, Value> values{};

    /// By the names that authors give the layers, "_MainTex" and "_BumpMap"; none for others.
    Vector2* TextureOffset(std::string_view texture) {
        return texture == "_MainTex" ? &drift[0] : texture == "_BumpMap" ? &drift[1] : nullptr;
    }
};

}  // namespace platform
