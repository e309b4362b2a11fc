#pragma once

#include "game/base/Namespaces.h"
#include "platform/core/Routine.h"
#include "platform/scene/AuthoredCalls.h"

namespace Game {

/// Runs calls that are set in the scene: one list when the object is enabled, the other when it is disabled.
class TutorialActivator : public Component {
public:
    static void Describe(TypeBuilder<TutorialActivator>& type);

    AuthoredCalls OnEnableEvent, OnDisableEvent;

    void OnEnable() override;
    void OnDisable() override;

private:
    static Routine TellSoon(TutorialActivator& activator);
};

}  // namespace Game
