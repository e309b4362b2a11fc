#pragma once

#include <string>
#include <vector>

#include "game/base/Stored.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// A step of the tutorial for new players. It is shown until the player has done it once.
struct TutorialStep {
    static void Describe(TypeBuilder<TutorialStep>& type);

    static constexpr const char* UseJoystick = "Tutorial Use Joystick";
    static constexpr const char* TakeFirstMission = "Tutorial Take First Mission";

    std::string name;
    /// While the step is shown, `enableOjects` are active and `disableObjects` are inactive.
    std::vector<Ref<SceneObject>> enableOjects, disableObjects;
    std::vector<Ref<SceneObject>> stepHandlers;  ///< objects with an ITutorialStepReceiver

    StoredFlag IsCompleted() const { return {name + "_Completed", FlagForm::One}; }
};

/// Interface of components that react when a tutorial step appears or ends.
class ITutorialStepReceiver {
public:
    virtual ~ITutorialStepReceiver() = default;
    virtual void OnTutorialStepStart(const TutorialStep& step) = 0;
    virtual void OnTutorialStepEnd(const TutorialStep& step) = 0;
};

}  // namespace Game
