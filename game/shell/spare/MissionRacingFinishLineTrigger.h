#pragma once

#include "game/base/Namespaces.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/AuthoredCalls.h"
#include "platform/scene/Layers.h"

namespace Game {

/// The finish line of a race. The first car that crosses it decides whether the player has won or lost.
class MissionRacingFinishLineTrigger : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<MissionRacingFinishLineTrigger>& type);

    AuthoredCalls OnPlayerWinEvent, OnPlayerLoseEvent;
    LayerMask layerMask = 0;

    bool triggered = false;

    void OnEnter(Collider& body) override;
};

}  // namespace Game
