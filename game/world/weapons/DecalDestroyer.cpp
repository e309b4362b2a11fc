#include "game/world/weapons/DecalDestroyer.h"

#include "platform/core/TypeSource.h"
#include "platform/scene/SceneObject.h"

namespace Game {

void DecalDestroyer::Describe(TypeBuilder<DecalDestroyer>& type) {
    type.Field<&DecalDestroyer::lifeTime>().Field<&DecalDestroyer::isRocket>();
}

void DecalDestroyer::OnStart() { Owner().DestroyAfter(lifeTime); }

void DecalDestroyer::OnFrame() {
    if (isRocket && Owner().Parent()) Owner().SetParent(nullptr);
}

void RegisterDecalDestroyer(TypeRegistry& types) {
    AddComponent<DecalDestroyer>(types, "Game.DecalDestroyer");
}

}  // namespace Game
