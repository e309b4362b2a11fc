/*
 * Calculates the speed anew from the physics body on each call.
 */
#include "game/world/vehicles/AeroplaneController.h"

#include "platform/core/TypeSource.h"
#include "platform/physics/Body.h"

namespace Game {

float AeroplaneController::currentSpeed() const {
    constexpr float ToKmh = 3.6f;
    auto body = Find<Body>();
    // Includes vertical movement: 10 m/s in whichever direction gives 36. Without a Body it is 0.
    return body ? body->Velocity().Length() * ToKmh : 0;
}

void RegisterAeroplaneController(TypeRegistry& types) {
    AddComponent<AeroplaneController, Vehicle>(types, "Game.AeroplaneController");
}

}  // namespace Game
