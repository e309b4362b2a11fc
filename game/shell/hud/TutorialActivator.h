#pragma once

#include "game/base/Namespaces.h"
#include "platform/core/Routine.h"
#include "platform/scene/AuthoredCalls.h"

namespace Game {

/// Lets a scene do something when an object appears or goes.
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
