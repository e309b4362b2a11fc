#include "game/shell/hud/UpgradePanel.h"

#include "game/base/Show.h"
#include "game/missions/MissionProgress.h"

namespace Game {

bool UpgradePanel::HasEnoughAttempts() const {
    return static_cast<float>(MissionProgress::PlayerMissionsAttempts) >= showUpgradeButtonsAfterAttempts;
}

void UpgradePanel::UpgradeButtonsState(bool state) {
    if (state == upgradeButtonState || !upgradeButtonsAnimation) return;
    auto& effect = *upgradeButtonsAnimation;
    auto& reopening = showUpgradeButtonsAnimation;
    if (MissionProgress::IsBonusMissionActive) {
        SetActive(reopening, false);
        effect.Owner().SetActive(false);
        return;
    }
    closed.Disconnect();
    upgradeButtonState = state && HasEnoughAttempts();
    if (upgradeButtonState) {
        effect.Owner().SetActive(true);
        effect.Play();
        if (reopening) reopening->PlayReverse();
        OnUpgradeButtonShowed.Run();
        return;
    }
    if (reopening) {
        reopening->Owner().SetActive(HasEnoughAttempts());
        reopening->Play();
    }
    closed = effect.PlayReverseFinished.Add([&effect] { effect.Owner().SetActive(false); });
    effect.PlayReverse();
    OnUpgradeButtonHidden.Run();
}

}  // namespace Game
