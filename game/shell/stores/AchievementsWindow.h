#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/Static.h"
#include "sdk/ui/StandardWindow.h"

namespace Game {

/// The ladders of achievements and how far the player has got on them.
class AchievementsWindow : public Veltrane::UI::StandardWindow {
public:
    struct AchievementParameters {
        static void Describe(TypeBuilder<AchievementParameters>& type);
        std::string nameLocKey;           ///< also its id
        std::vector<float> targetValues;  ///< of each tier; the last one goes on

        float CurrentValue() const;
        void SetCurrentValue(float value) const;
        int32_t TargetIndex() const;
        bool WaitForClaim() const;
        void SetWaitForClaim(bool value) const;
        float GetTargetValue() const;
        bool IsCompleted() const { return CurrentValue() >= GetTargetValue(); }
    };
    static void Describe(TypeBuilder<AchievementsWindow>& type);

    static AchievementsWindow* Instance();  ///< none in a scene without one
    /// In the scene's window, when there is one.
    static void Increase(std::string_view name, float value);

    std::vector<AchievementParameters> achievements;
    bool blockAchievements = false;

    bool IncreaseAchievement(std::string_view name, float value);  ///< true when that reached a target
};

}  // namespace Game
