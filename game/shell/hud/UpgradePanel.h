#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/AuthoredCalls.h"
#include "sdk/effects/Effect.h"

namespace Game {

/// The panel of upgrades, which the main menu has and, in scenes without one, the game itself. It opens once
/// the player has tried a mission; bonus missions do without it.
class UpgradePanel {
public:
    Ref<Veltrane::Effects::Effect> upgradeButtonsAnimation;
    Ref<Veltrane::Effects::Effect> showUpgradeButtonsAnimation;  ///< of the key that opens it again
    AuthoredCalls OnUpgradeButtonShowed, OnUpgradeButtonHidden;
    float showUpgradeButtonsAfterAttempts = 1;

    bool upgradeButtonState = false;  ///< it is open

    void UpgradeButtonsState(bool state);
    bool HasEnoughAttempts() const;

private:
    ScopedConnection closed;
};

}  // namespace Game
