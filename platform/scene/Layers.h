#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace platform {

/// A set of layers: bit n stands for layer n.
using LayerMask = uint32_t;

/// The names of the 32 layers. Each object is in one of them; cameras and physics choose objects by their
/// layers.
class Layers {
public:
    static constexpr int Default = 0, Ui = 5;
    static constexpr LayerMask All = ~LayerMask(0);
    static int ByName(std::string_view name);     ///< -1 for an unknown name
    static const std::string& NameOf(int layer);  ///< empty for a layer without a name
    static void SetName(int layer, std::string name);
};

}  // namespace platform
