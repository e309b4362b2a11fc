#pragma once

#include <string>
#include <vector>

#include "game/base/Static.h"
#include "game/base/TutorialStep.h"

namespace Game {

/// Shows the tutorial steps of a new player. Each one shows again until it was completed once.
class TutorialManager : public Component {
public:
    using TutorialStep = Game::TutorialStep;
    static void Describe(TypeBuilder<TutorialManager>& type);

    static constexpr const char* NoStep = "None";
    static constexpr const char* UseJoystick = TutorialStep::UseJoystick;
    static constexpr const char* TakeFirstMission = TutorialStep::TakeFirstMission;

    static inline Static<WeakRef<TutorialManager>> Instance;
    static inline Static<bool> IsTutorialActive{false};
    static inline const StoredText CurrentStep{"CurrentTutorialStep", NoStep};

    std::vector<TutorialStep> tutorialSteps;

    void ShowStep(const std::string& stepName);
    void HideStep(const std::string& stepName);
    void ShowStep(const TutorialStep& step);
    void HideStep(const TutorialStep& step);

    void OnCreate() override { Instance = this; }
    void OnStart() override;

private:
    const TutorialStep* FindStep(const std::string& stepName) const;
};

}  // namespace Game
