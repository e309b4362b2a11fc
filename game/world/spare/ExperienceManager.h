#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Image;
class TextBox;
}  // namespace platform

namespace Game {

/// Collects experience points. They fill a bar, and each full bar raises the level.
class ExperienceManager : public Component {
public:
    static void Describe(TypeBuilder<ExperienceManager>& type);

    float currentXP = 0, targetXP = 100;
    int32_t currentLevel = 0;
    Ref<SceneObject> playerLevelElement, ExperienceUI;
    float lerpTimer = 0, delayTimer = 0;
    Ref<TextBox> currentXPText, currentLevelText, nextLevelText;
    Ref<Image> backXPBar, frontXPBar;
    float additionMultiplier = 300, powerMultiplier = 2, divisionMultiplier = 7;

    int32_t CalculateRequiredXp() const;
    void GainExperienceFlatRate(float xpGained);
    void GainExperienceScalable(float xpGained, int32_t passedLevel);
    void LevelUp();
    void UpdateXpUI() {}

    void OnStart() override;
    void OnFrame() override;

private:
    void Fill(float share);
    void ShowLevels();
};

}  // namespace Game
