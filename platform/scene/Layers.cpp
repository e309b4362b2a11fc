/*
 * Keeps one table of 32 layer names for the whole program and searches it in both directions; a
 * layer without a name holds an empty string.
 */
#include "platform/scene/Layers.h"

#include <algorithm>
#include <array>

#include "platform/core/Errors.h"

namespace platform {
namespace {

using Names = std::array<std::string, 32>;

Names& AllNames() {
    static Names names = [] {
        Names first;
        first[Layers::Default] = "Default";
        first[Layers::Ui] = "UI";
        return first;
    }();
    return names;
}

std::string& NameAt(int layer) {
    if (layer < 0 || layer > 31) throw ArgumentOutOfRangeError("layer", "Layers go from 0 to 31.");
    return AllNames()[static_cast<size_t>(layer)];
}

}  // namespace

int Layers::ByName(std::string_view name) {
    auto& names = AllNames();
    // An empty name would match the first unnamed layer, so it counts as unknown. If two layers
    // share a name, the lower number wins.
    auto found = name.empty() ? names.end() : std::ranges::find(names, name);
    return found == names.end() ? -1 : static_cast<int>(found - names.begin());
}

const std::string& Layers::NameOf(int layer) { return NameAt(layer); }
void Layers::SetName(int layer, std::string name) { NameAt(layer) = std::move(name); }

}  // namespace platform
