#include "game/world/vehicles/EngineSound.h"

#include <algorithm>
#include <cmath>

#include "game/base/GameState.h"
#include "game/base/Smoothing.h"
#include "game/world/vehicles/VehicleController.h"
#include "game/world/vehicles/VehicleDriver.h"
#include "platform/core/TypeSource.h"
#include "platform/scene/World.h"
#include "platform/sounds/SoundSource.h"

namespace Game {

void EngineSound::Describe(TypeBuilder<EngineSound>& type) {
    type.Field<&EngineSound::clip>().Field<&EngineSound::idle>();
}

void EngineSound::OnStart() {
    driver = Find<VehicleDriver>();
    engine = Find<VehicleController>();
    sound = Owner().Add<SoundSource>();
    sound->SetEnabled(false);
    sound->clip = clip;
    sound->loops = sound->playsAtOnce = true;
    sound->spatial = 1;
    // Metres; the sound has its full volume up to here, because the camera is that far away.
    sound->nearDistance = 12;
    sound->farDistance = 100;
    sound->doppler = 0;
}

void EngineSound::OnFrame() {
    if (!driver || !engine || !sound) return;
    auto isOn = driver->isDriverInside() && !GameState::IsPlayerAway;
    if (sound->IsEnabled() != isOn) sound->SetEnabled(isOn);
    if (!isOn) return;
    constexpr float Quickness = 2.5f, Higher = 0.8f, Quiet = 0.8f, Loud = 1;
    constexpr float Fast = 12;  // m/s; a higher speed doesn't make the engine sound busier
    auto load = std::max(engine->input.throttle, engine->input.brakes) * 0.6f +
                std::min(std::abs(engine->Speed()) / Fast, 1.0f) * 0.4f;
    work = MoveTowards(work, load, Quickness * World().Time().Delta());
    sound->pitch = idle * (1 + Higher * work);
    sound->volume = Quiet + (Loud - Quiet) * work;
}

void RegisterEngineSound(TypeRegistry& types) { AddComponent<EngineSound>(types, "Game.EngineSound"); }

}  // namespace Game
