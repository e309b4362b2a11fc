#include "game/world/spare/ExperienceManager.h"

#include <cmath>

#include "game/base/Rounding.h"
#include "platform/canvas/Image.h"
#include "platform/canvas/TextBox.h"
#include "platform/core/TypeSource.h"
#include "platform/input/Input.h"

namespace Game {

void ExperienceManager::Describe(TypeBuilder<ExperienceManager>& type) {
    using T = ExperienceManager;
    type.Field<&T::currentXP>()
        .Field<&T::targetXP>()
        .Field<&T::currentLevel>()
        .Field<&T::playerLevelElement>()
        .Field<&T::ExperienceUI>()
        .Field<&T::currentXPText>()
        .Field<&T::currentLevelText>()
        .Field<&T::nextLevelText>()
        .Field<&T::backXPBar>()
        .Field<&T::frontXPBar>()
        .Field<&T::additionMultiplier>()
        .Field<&T::powerMultiplier>()
        .Field<&T::divisionMultiplier>()
        .Method("GainExperienceFlatRate", &T::GainExperienceFlatRate)
        .Method("GainExperienceScalable", &T::GainExperienceScalable)
        .Method("LevelUp", &T::LevelUp)
        .Method("UpdateXpUI", &T::UpdateXpUI);
}

int32_t ExperienceManager::CalculateRequiredXp() const {
    int64_t sum = 0;
    for (int32_t i = 1; i <= currentLevel; ++i) {
        auto level = static_cast<float>(i);
        sum += static_cast<int64_t>(
            std::floor(level + additionMultiplier * std::pow(powerMultiplier, level / divisionMultiplier)));
    }
    return Saturated(sum / 4);
}

void ExperienceManager::GainExperienceFlatRate(float xpGained) {
    currentXP += xpGained;
    lerpTimer = delayTimer = 0;
}

void ExperienceManager::GainExperienceScalable(float xpGained, int32_t passedLevel) {
    constexpr float PerLevel = 0.1f;
    auto ahead = std::max(currentLevel - passedLevel, 0);
    GainExperienceFlatRate(xpGained * (1 + PerLevel * static_cast<float>(ahead)));
}

void ExperienceManager::Fill(float share) {
    if (backXPBar) backXPBar->SetFillAmount(share);
    if (frontXPBar) frontXPBar->SetFillAmount(share);
}

void ExperienceManager::ShowLevels() {
    if (currentLevelText) currentLevelText->SetText(std::to_string(currentLevel));
    if (nextLevelText) nextLevelText->SetText(std::to_string(currentLevel + 1));
}

void ExperienceManager::LevelUp() {
    ++currentLevel;
    Fill(0);
    currentXP = std::nearbyint(currentXP - targetXP);
    targetXP = static_cast<float>(CalculateRequiredXp());
    ShowLevels();
}

void ExperienceManager::OnStart() {
    Fill(currentXP / targetXP);
    targetXP = static_cast<float>(CalculateRequiredXp());
    ShowLevels();
}

void ExperienceManager::OnFrame() {
    constexpr float ForAKey = 20;
    if (Input::Current().WentDown(Key::M)) GainExperienceFlatRate(ForAKey);
    if (currentXP > targetXP) LevelUp();
}

void RegisterExperienceManager(TypeRegistry& types) {
    AddComponent<ExperienceManager>(types, "Game.ExperienceManager");
}

}  // namespace Game
