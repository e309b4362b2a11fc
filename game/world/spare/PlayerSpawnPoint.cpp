#include "game/world/spare/PlayerSpawnPoint.h"

#include "game/world/people/Player.h"

namespace Game {

void PlayerSpawnPoint::OnInside(Collider& other) {
    isPlayerInTrigger = other.Owner().Find<Player>() != nullptr;
}

void RegisterPlayerSpawnPoint(TypeRegistry& types) {
    AddComponent<PlayerSpawnPoint>(types, "Game.PlayerSpawnPoint");
    AddComponent<WorldGround>(types, "Game.WorldGround");
}

}  // namespace Game
