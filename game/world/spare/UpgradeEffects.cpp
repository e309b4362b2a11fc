/*
 * Each component listens for upgrades from its creation on. The string that the event passes is
 * ignored, so an increase of whichever upgrade counts.
 */
#include "game/world/spare/UpgradeEffects.h"

#include "game/money/UpgradeController.h"
#include "sdk/effects/Effect.h"

namespace Game {

void UpgradeEffects::OnCreate() {
    UpgradeController::OnUpgradeIncreased.Add(this, [this](const std::string&) {
        if (auto effect = Find<Veltrane::Effects::Effect>()) effect->Play();
    });
}

void RegisterUpgradeEffects(TypeRegistry& types) {
    AddComponent<UpgradeEffects>(types, "Game.UpgradeEffects");
}

}  // namespace Game
