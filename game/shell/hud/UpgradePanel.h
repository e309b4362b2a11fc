#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/AuthoredCalls.h"
#include "sdk/effects/Effect.h"

namespace Game {

/// The panel of upgrades. It is part of the main menu or, in scenes without one, of the GameplayWindow. It
/// opens only after the player has tried a mission, and never during a bonus mission.
class UpgradePanel {
public:
    Ref<Veltrane::Effects::Effect> upgradeButtonsAnimation;
    /// Effect of the button that reopens the panel.
    Ref<Veltrane::Effects::Effect> showUpgradeButtonsAnimation;
    AuthoredCalls OnUpgradeButtonShowed, OnUpgradeButtonHidden;
    float showUpgradeButtonsAfterAttempts = 1;

    bool upgradeButtonState = false;  ///< whether the panel is open

    void UpgradeButtonsState(bool state);
    bool HasEnoughAttempts() const;

private:
    ScopedConnection closed;
};

}  // namespace Game
