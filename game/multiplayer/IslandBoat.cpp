#include "game/multiplayer/IslandBoat.h"

#include "game/multiplayer/LocalVisitor.h"
#include "game/shell/windows/SceneDoor.h"
#include "platform/core/TypeSource.h"

namespace Game {

void IslandBoat::OnEnter(Collider& visitor) {
    if (LocalVisitor(visitor)) InReach = this;
}

void IslandBoat::OnLeave(Collider& visitor) {
    if (LocalVisitor(visitor)) InReach = WeakRef<IslandBoat>();
}

void IslandBoat::Leave() {
    if (auto door = Find<SceneDoor>()) door->Open();
}

void RegisterIslandBoat(TypeRegistry& types) { AddComponent<IslandBoat>(types, "Game.IslandBoat"); }

}  // namespace Game
