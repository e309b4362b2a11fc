#include "game/shell/stores/AchievementsWindow.h"

#include <algorithm>

#include "game/shell/values/Stored.h"
#include "sdk/core/Core.h"
#include "sdk/ui/IUIService.h"

namespace Game {

using Parameters = AchievementsWindow::AchievementParameters;

void Parameters::Describe(TypeBuilder<AchievementParameters>& type) {
    type.Field<&AchievementParameters::nameLocKey>().Field<&AchievementParameters::targetValues>();
}

float Parameters::CurrentValue() const { return StoredFloat("CurrentValue" + nameLocKey); }
void Parameters::SetCurrentValue(float value) const { StoredFloat("CurrentValue" + nameLocKey) = value; }
int32_t Parameters::TargetIndex() const { return StoredInt("TargetIndex" + nameLocKey); }
bool Parameters::WaitForClaim() const { return StoredFlag("WaitForClaim" + nameLocKey, FlagForm::Five); }
void Parameters::SetWaitForClaim(bool value) const {
    StoredFlag("WaitForClaim" + nameLocKey, FlagForm::Five) = value;
}

float Parameters::GetTargetValue() const {
    if (targetValues.empty()) return std::numeric_limits<float>::infinity();
    return targetValues[std::clamp<size_t>(static_cast<size_t>(TargetIndex()), 0, targetValues.size() - 1)];
}

void AchievementsWindow::Describe(TypeBuilder<AchievementsWindow>& type) {
    type.Field<&AchievementsWindow::achievements>().Field<&AchievementsWindow::blockAchievements>();
}

AchievementsWindow* AchievementsWindow::Instance() {
    static Static<Ref<AchievementsWindow>> known;
    if (!*known && Core::UI) known = Core::UI->GetWindow<AchievementsWindow>();
    return known->Get();
}

void AchievementsWindow::Increase(std::string_view name, float value) {
    if (auto window = Instance()) window->IncreaseAchievement(name, value);
}

bool AchievementsWindow::IncreaseAchievement(std::string_view name, float value) {
    if (blockAchievements) return false;
    auto found = std::ranges::find(achievements, name, &AchievementParameters::nameLocKey);
    if (found == achievements.end()) return false;
    found->SetCurrentValue(found->CurrentValue() + value);
    if (!found->IsCompleted() || found->WaitForClaim()) return false;
    found->SetWaitForClaim(true);
    return true;
}

void RegisterAchievementsWindow(TypeRegistry& types) {
    AddComponent<AchievementsWindow, Veltrane::UI::StandardWindow>(types, "Game.AchievementsWindow");
}

}  // namespace Game
