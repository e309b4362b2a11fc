#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/Layers.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// The set of one layer; empty for an unknown name.
inline LayerMask MaskOf(std::string_view layerName) {
    auto layer = Layers::ByName(layerName);
    return layer < 0 ? 0 : LayerMask(1) << layer;
}

inline bool IsOn(LayerMask layers, const SceneObject& object) { return (layers >> object.Layer() & 1) != 0; }
/// For a zone that waits for somebody: what is on the last layer never counts.
inline bool IsInZone(LayerMask layers, const SceneObject& object) {
    return IsOn(layers & Layers::All >> 1, object);
}

}  // namespace Game
