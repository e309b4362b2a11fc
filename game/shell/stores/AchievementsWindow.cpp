#include "game/shell/stores/AchievementsWindow.h"

#include <algorithm>
#include <limits>

#include "game/base/Deeds.h"
#include "game/base/FindWindow.h"
#include "game/base/LocalizeString.h"
#include "game/base/PlaySound.h"
#include "game/base/Rounding.h"
#include "game/base/Show.h"
#include "game/money/Balances.h"
#include "game/shell/stores/NotificationsWindow.h"

namespace Game {

using Parameters = AchievementsWindow::AchievementParameters;

void Parameters::Describe(TypeBuilder<AchievementParameters>& type) {
    type.Field<&AchievementParameters::nameLocKey>()
        .Field<&AchievementParameters::descriptionLocKey>()
        .Field<&AchievementParameters::minutes>()
        .Field<&AchievementParameters::km>()
        .Field<&AchievementParameters::targetValues>()
        .Field<&AchievementParameters::icon>();
}

float Parameters::CurrentValue() const { return StoredFloat("CurrentValue" + nameLocKey); }
void Parameters::SetCurrentValue(float value) const { StoredFloat("CurrentValue" + nameLocKey) = value; }
int32_t Parameters::TargetIndex() const { return StoredInt("TargetIndex" + nameLocKey); }
void Parameters::SetTargetIndex(int32_t value) const { StoredInt("TargetIndex" + nameLocKey) = value; }
bool Parameters::WaitForClaim() const { return StoredFlag("WaitForClaim" + nameLocKey, FlagForm::Five); }
void Parameters::SetWaitForClaim(bool value) const {
    StoredFlag("WaitForClaim" + nameLocKey, FlagForm::Five) = value;
}

float Parameters::GetTargetValue() const {
    if (targetValues.empty()) return std::numeric_limits<float>::infinity();
    auto last = static_cast<int32_t>(targetValues.size()) - 1;
    return targetValues[static_cast<size_t>(std::clamp(TargetIndex(), 0, last))];
}

int32_t Parameters::GetReward() const {
    constexpr int32_t Most = 7;
    auto base = std::min(TargetIndex(), Most - 1) + 1;
    return WholePart(RoundTo(static_cast<float>(base) * RewardMultiplier, 1));
}

std::string Parameters::Formatted(float value) const {
    return NumberText(WholePart(minutes ? value / 60 : km ? value / 1000 : value));
}

void AchievementsWindow::Describe(TypeBuilder<AchievementsWindow>& type) {
    type.Field<&AchievementsWindow::attentionIcons>()
        .Field<&AchievementsWindow::uiAchievementEntryTemplate>()
        .Field<&AchievementsWindow::achievements>()
        .Field<&AchievementsWindow::content>()
        .Field<&AchievementsWindow::blockAchievements>()
        .Field<&AchievementsWindow::showResourcesHud>()
        .Method("IncreaseAchievement", &AchievementsWindow::IncreaseAchievement)
        .Method("ClaimAchievement", &AchievementsWindow::ClaimAchievement);
}

AchievementsWindow* AchievementsWindow::Instance() {
    if (!*instance) instance = FindWindow<AchievementsWindow>();
    return instance->Get();
}

const Parameters* AchievementsWindow::Find(std::string_view name) const {
    auto found = std::ranges::find(achievements, name, &AchievementParameters::nameLocKey);
    return found == achievements.end() ? nullptr : &*found;
}

bool AchievementsWindow::IncreaseAchievement(std::string_view name, float value) {
    if (blockAchievements) return false;
    auto achievement = Find(name);
    if (!achievement) return false;
    achievement->SetCurrentValue(achievement->CurrentValue() + value);
    if (IsShowing()) UpdateView();
    if (!achievement->IsCompleted() || achievement->WaitForClaim()) return false;
    if (auto news = FindWindow<NotificationsWindow>()) news->ShowNotification(*achievement);
    PlaySound("achievement");
    ShowAttentionIcons = true;
    UpdateAttentionIcons();
    achievement->SetWaitForClaim(true);
    return true;
}

void AchievementsWindow::ClaimAchievement(std::string_view name) {
    auto achievement = Find(name);
    if (!achievement) return;
    Balances::AddRedDiamonds(achievement->GetReward());
    achievement->SetWaitForClaim(false);
    achievement->SetTargetIndex(achievement->TargetIndex() + 1);
    achievement->SetCurrentValue(0);
    UpdateView();
}

void AchievementsWindow::UpdateView() {
    for (auto& row : uiAchievements) {
        if (row) row->UpdateView();
    }
    UpdateAttentionIcons();
}

void AchievementsWindow::UpdateAttentionIcons() { SetAllActive(attentionIcons, ShowAttentionIcons); }

void AchievementsWindow::Initialize() {
    StandardWindow::Initialize();
    instance = this;
    deeds = Deeds::OnDeed.Add(this, [this](std::string_view name, float value) {
        if (Instance() == this) IncreaseAchievement(name, value);
    });
    UpdateAttentionIcons();
    for (auto& achievement : achievements) {
        if (!uiAchievementEntryTemplate || achievement.targetValues.empty()) continue;
        auto row = CopyEntry(uiAchievementEntryTemplate, content);
        row->SetData(achievement);
        row->Owner().SetActive(true);
        uiAchievements.push_back(row);
    }
}

/// Moves unclaimed rewards to the top of the list, where the player finds them at once.
void AchievementsWindow::PutRewardsFirst() {
    for (auto waits : {true, false}) {
        for (auto& row : uiAchievements) {
            if (row && row->achievementParameters.WaitForClaim() == waits)
                row->Owner().SetPlaceAmongSiblings(std::numeric_limits<int>::max());
        }
    }
}

void AchievementsWindow::OnWillShow() {
    StandardWindow::OnWillShow();
    ShowAttentionIcons = false;
    PutRewardsFirst();
    UpdateView();
}

void UIAchievementEntry::Describe(TypeBuilder<UIAchievementEntry>& type) {
    type.Field<&UIAchievementEntry::nameLabel>()
        .Field<&UIAchievementEntry::descriptionLabel>()
        .Field<&UIAchievementEntry::progressLabel>()
        .Field<&UIAchievementEntry::rewardAmountLabel>()
        .Field<&UIAchievementEntry::completedLabel>()
        .Field<&UIAchievementEntry::progressFill>()
        .Field<&UIAchievementEntry::icon>()
        .Field<&UIAchievementEntry::claimButton>()
        .Field<&UIAchievementEntry::rewardContent>()
        .Method("ClaimButton", &UIAchievementEntry::ClaimButton);
}

void UIAchievementEntry::SetData(const Parameters& achievement) {
    achievementParameters = achievement;
    UpdateView();
}

void UIAchievementEntry::UpdateView() {
    auto& achievement = achievementParameters;
    auto translated = LocalizeString::GetLocalizeOrKey;
    auto target = achievement.GetTargetValueFormatted();
    ShowText(nameLabel, translated(achievement.nameLocKey));
    ShowText(descriptionLabel, Replaced(translated(achievement.descriptionLocKey), "{X}", target));
    ShowText(progressLabel, achievement.GetCurrentValueFormatted() + "/" + target);
    ShowShare(progressFill, achievement.CurrentValue() / achievement.GetTargetValue());
    ShowPicture(icon, achievement.icon);
    SetActive(claimButton, achievement.WaitForClaim());
    SetActive(completedLabel, achievement.IsCompleted());
    SetActive(progressLabel, !achievement.IsCompleted());
    ShowNumber(rewardAmountLabel, achievement.GetReward());
}

void UIAchievementEntry::ClaimButton() {
    if (!achievementParameters.WaitForClaim()) return;  // the button was pressed twice
    if (auto window = FindWindow<AchievementsWindow>())
        window->ClaimAchievement(achievementParameters.nameLocKey);
    UpdateView();
}

void RegisterAchievementsWindow(TypeRegistry& types) {
    types.Add<Parameters>("Game.AchievementsWindow+AchievementParameters");
    AddComponent<AchievementsWindow, Veltrane::UI::StandardWindow>(types, "Game.AchievementsWindow");
    AddComponent<UIAchievementEntry>(types, "Game.UIAchievementEntry");
}

}  // namespace Game
