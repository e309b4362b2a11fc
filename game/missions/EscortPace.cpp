#include "game/missions/EscortPace.h"

#include "game/world/bots/CarAI.h"
#include "game/world/people/Player.h"
#include "game/world/vehicles/PlayerInteraction.h"

namespace Game {

void EscortPace::Describe(TypeBuilder<EscortPace>& type) { type.Method("DriveOn", &EscortPace::DriveOn); }

void EscortPace::DriveOn() {
    StopRoutine(pacing);
    if (auto driver = Find<CarAI>()) driver->pace = 1;
}

Routine EscortPace::Pace(EscortPace& self) {
    constexpr float Interval = 0.5f;  // seconds between two checks
    for (;;) {
        co_yield Seconds(Interval);
        if (auto driver = self.Find<CarAI>()) driver->pace = self.HasLostPlayer() ? 0.0f : 1.0f;
    }
}

bool EscortPace::HasLostPlayer() const {
    constexpr float Near = 20;  // metres behind the car at which the player is still near enough
    auto player = Player::Instance->Get();
    auto legs = player ? player->Find<PlayerInteraction>() : nullptr;
    if (!legs || legs->inVehicle()) return false;
    auto place = Owner().ToWorld().Inverse().Apply(player->Owner().Position());
    return place.z < 0 && place.Length() > Near;  // a player ahead of the car isn't left behind
}

void RegisterEscortPace(TypeRegistry& types) { AddComponent<EscortPace>(types, "Game.EscortPace"); }

}  // namespace Game
