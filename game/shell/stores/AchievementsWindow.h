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

/// The ladders of achievements and how far the player has got on them. Each tier ends with a reward to claim:
///
///     counting → reached, waits for its claim while counting goes on → claimed: the next tier, from 0
class AchievementsWindow : public BalancesWindow {
public:
    struct AchievementParameters {
        static void Describe(TypeBuilder<AchievementParameters>& type);
        std::string nameLocKey;  ///< also its id
        std::string descriptionLocKey;
        bool minutes = false;             ///< values are seconds
        bool km = false;                  ///< values are metres
        std::vector<float> targetValues;  ///< of each tier; the last one goes on
        std::shared_ptr<Picture> icon;

        float CurrentValue() const;
        void SetCurrentValue(float value) const;
        int32_t TargetIndex() const;
        void SetTargetIndex(int32_t value) const;
        bool WaitForClaim() const;
        void SetWaitForClaim(bool value) const;

        float GetTargetValue() const;
        bool IsCompleted() const { return CurrentValue() >= GetTargetValue(); }
        int32_t GetReward() const;  ///< red diamonds for the present tier
        std::string GetCurrentValueFormatted() const { return Formatted(CurrentValue()); }
        std::string GetTargetValueFormatted() const { return Formatted(GetTargetValue()); }

    private:
        std::string Formatted(float value) const;
    };
    static void Describe(TypeBuilder<AchievementsWindow>& type);

    static AchievementsWindow* Instance();  ///< none in a scene without one
    static inline Static<float> RewardMultiplier{1};
    static inline const StoredFlag ShowAttentionIcons{"Achievements_ShowAttentionIcons", FlagForm::Five};

    std::vector<Ref<SceneObject>> attentionIcons;
    Ref<UIAchievementEntry> uiAchievementEntryTemplate;
    std::vector<AchievementParameters> achievements;
    Ref<SceneObject> content;  ///< the rows' parent
    bool blockAchievements = false;
    bool showResourcesHud = true;

    std::vector<WeakRef<UIAchievementEntry>> uiAchievements;

    bool IncreaseAchievement(std::string_view name, float value);  ///< true when that reached a target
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

/// An achievement in the list, and in the news of one.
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
