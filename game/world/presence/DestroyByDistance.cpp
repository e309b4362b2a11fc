#include "game/world/presence/DestroyByDistance.h"

#include "game/world/people/Player.h"
#include "platform/scene/World.h"

namespace Game {

void DestroyByDistance::Describe(TypeBuilder<DestroyByDistance>& type) {
    type.Field<&DestroyByDistance::distance>().Field<&DestroyByDistance::interval>().Method(
        "SetEnabled", &DestroyByDistance::SetEnabled);
}

void DestroyByDistance::OnFrame() {
    interval -= World().Time().Delta();
    if (interval >= 0) return;
    interval = 1;
    auto player = Player::Instance->Get();
    if (player && (Owner().Position() - player->Owner().Position()).Length() > distance) Owner().Destroy();
}

void RegisterDestroyByDistance(TypeRegistry& types) {
    AddComponent<DestroyByDistance>(types, "Game.DestroyByDistance");
}

}  // namespace Game
