#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/Layers.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// The mask that contains only this layer. 0 if the name is unknown.
inline LayerMask MaskOf(std::string_view layerName) {
    auto layer = Layers::ByName(layerName);
    return layer < 0 ? 0 : LayerMask(1) << layer;
}

inline bool IsOn(LayerMask layers, const SceneObject& object) { return (layers >> object.Layer() & 1) != 0; }
/// Whether an object can trigger a zone that reacts to `layers`. Objects on layer 31 never trigger zones,
/// even if `layers` contains it.
inline bool IsInZone(LayerMask layers, const SceneObject& object) {
    return IsOn(layers & Layers::All >> 1, object);
}

}  // namespace Game
