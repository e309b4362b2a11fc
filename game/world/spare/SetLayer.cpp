/*
 * Looks up a layer by its name once, at the start, and puts the owner on it.
 */
#include "game/world/spare/SetLayer.h"

#include "platform/core/TypeSource.h"
#include "platform/scene/Layers.h"
#include "platform/scene/SceneObject.h"

namespace Game {

void SetLayer::Describe(TypeBuilder<SetLayer>& type) { type.Field<&SetLayer::layerName>(); }

void SetLayer::OnStart() {
    auto layer = Layers::ByName(layerName);
    // A negative number stands for an unknown name; the object then keeps its layer.
    if (layer >= 0) Owner().SetLayer(layer);
}

void RegisterSetLayer(TypeRegistry& types) { AddComponent<SetLayer>(types, "Game.SetLayer"); }

}  // namespace Game
