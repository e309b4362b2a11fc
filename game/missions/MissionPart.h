#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/scene/AuthoredCalls.h"

namespace Game {

/// A step of a mission.
class MissionPart : public Component {
public:
    static void Describe(TypeBuilder<MissionPart>& type);

    AuthoredCalls OnActivateMissionPartEvent, OnCompleteMissionPartEvent;
    std::vector<Ref<SceneObject>> activateGOsWhenMissionPartActivated, disableGOsWhenMissionPartCompleted;
    int32_t partIndex = 0;  ///< for who reads the scene

    void Activate();
    void Complete();
};

}  // namespace Game
