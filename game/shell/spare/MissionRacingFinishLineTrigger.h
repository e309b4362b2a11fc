#pragma once

#include "game/base/Namespaces.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/AuthoredCalls.h"
#include "platform/scene/Layers.h"

namespace Game {

/// Says who won a race: the first car over it, whoever drives it.
class MissionRacingFinishLineTrigger : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<MissionRacingFinishLineTrigger>& type);

    AuthoredCalls OnPlayerWinEvent, OnPlayerLoseEvent;
    LayerMask layerMask = 0;

    bool triggered = false;

    void OnEnter(Collider& body) override;
};

}  // namespace Game
