#pragma once

#include <string>
#include <vector>

#include "game/base/Stored.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// One of the first steps of a new player, shown until it was done once.
struct TutorialStep {
    static void Describe(TypeBuilder<TutorialStep>& type);

    static constexpr const char* UseJoystick = "Tutorial Use Joystick";
    static constexpr const char* TakeFirstMission = "Tutorial Take First Mission";

    std::string name;
    std::vector<Ref<SceneObject>> enableOjects, disableObjects;  ///< while it shows
    std::vector<Ref<SceneObject>> stepHandlers;                  ///< with an ITutorialStepReceiver

    StoredFlag IsCompleted() const { return {name + "_Completed", FlagForm::One}; }
};

/// Does something of its own while a tutorial step shows.
class ITutorialStepReceiver {
public:
    virtual ~ITutorialStepReceiver() = default;
    virtual void OnTutorialStepStart(const TutorialStep& step) = 0;
    virtual void OnTutorialStepEnd(const TutorialStep& step) = 0;
};

}  // namespace Game
