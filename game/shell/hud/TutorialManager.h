#pragma once

#include <string>
#include <vector>

#include "game/base/Static.h"
#include "game/base/Stored.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// The first steps of a new player, each shown until it was done once.
class TutorialManager : public Component {
public:
    struct TutorialStep {
        static void Describe(TypeBuilder<TutorialStep>& type);
        std::string name;
        std::vector<Ref<SceneObject>> enableOjects, disableObjects;  ///< while it shows
        std::vector<Ref<SceneObject>> stepHandlers;                  ///< with an ITutorialStepReceiver

        StoredFlag IsCompleted() const { return {name + "_Completed", FlagForm::One}; }
    };
    static void Describe(TypeBuilder<TutorialManager>& type);

    static constexpr const char* NoStep = "None";
    static constexpr const char* UseJoystick = "Tutorial Use Joystick";
    static constexpr const char* TakeFirstMission = "Tutorial Take First Mission";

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
