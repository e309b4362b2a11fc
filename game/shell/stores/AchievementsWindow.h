#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/base/Static.h"
#include "game/base/Stored.h"
#include "game/shell/stores/BalancesWindow.h"
#include "platform/canvas/Image.h"
#include "platform/canvas/TextBox.h"

namespace Game {

class UIAchievementEntry;

/// The achievements and the player's progress. Each achievement has several tiers, and each tier ends with a
/// reward:
///
///     counting → target reached, reward waits (counting goes on) → reward claimed: next tier, from 0
class AchievementsWindow : public BalancesWindow {
public:
    struct AchievementParameters {
        static void Describe(TypeBuilder<AchievementParameters>& type);
        std::string nameLocKey;  ///< translation key of the name, and the achievement's id
        std::string descriptionLocKey;
        bool minutes = false;  ///< values are seconds, shown as minutes
        bool km = false;       ///< values are metres, shown as kilometres
        /// One for each tier; the last one is also used for all later tiers.
        std::vector<float> targetValues;
        std::shared_ptr<Picture> icon;

        float CurrentValue() const;
        void SetCurrentValue(float value) const;
        int32_t TargetIndex() const;
        void SetTargetIndex(int32_t value) const;
        bool WaitForClaim() const;
        void SetWaitForClaim(bool value) const;

        float GetTargetValue() const;
        bool IsCompleted() const { return CurrentValue() >= GetTargetValue(); }
        int32_t GetReward() const;  ///< red diamonds for the current tier
        std::string GetCurrentValueFormatted() const { return Formatted(CurrentValue()); }
        std::string GetTargetValueFormatted() const { return Formatted(GetTargetValue()); }

    private:
        std::string Formatted(float value) const;
    };
    static void Describe(TypeBuilder<AchievementsWindow>& type);

    static AchievementsWindow* Instance();  ///< null in a scene without this window
    static inline Static<float> RewardMultiplier{1};
    static inline const StoredFlag ShowAttentionIcons{"Achievements_ShowAttentionIcons", FlagForm::Five};

    std::vector<Ref<SceneObject>> attentionIcons;
    Ref<UIAchievementEntry> uiAchievementEntryTemplate;
    std::vector<AchievementParameters> achievements;
    Ref<SceneObject> content;  ///< parent of the rows
    bool blockAchievements = false;
    bool showResourcesHud = true;

    std::vector<WeakRef<UIAchievementEntry>> uiAchievements;

    bool IncreaseAchievement(std::string_view name, float value);  ///< true if this has completed the tier
    void ClaimAchievement(std::string_view name);
    void UpdateView();
    void UpdateAttentionIcons();

protected:
    void Initialize() override;
    void OnWillShow() override;
    bool ShowsBalances() const override { return showResourcesHud; }

private:
    const AchievementParameters* Find(std::string_view name) const;
    void PutRewardsFirst();
    static inline Static<WeakRef<AchievementsWindow>> instance;
    ScopedConnection deeds;
};

/// Shows one achievement, in the list or in the NotificationsWindow.
class UIAchievementEntry : public Component {
public:
    static void Describe(TypeBuilder<UIAchievementEntry>& type);

    Ref<TextBox> nameLabel, descriptionLabel, progressLabel, rewardAmountLabel, completedLabel;
    Ref<Image> progressFill, icon;
    Ref<SceneObject> claimButton, rewardContent;

    AchievementsWindow::AchievementParameters achievementParameters;

    void SetData(const AchievementsWindow::AchievementParameters& achievement);
    void UpdateView();
    void ClaimButton();
};

}  // namespace Game
