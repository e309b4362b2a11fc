#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/scene/AuthoredCalls.h"

namespace Game {

/// A step of a Mission.
class MissionPart : public Component {
public:
    static void Describe(TypeBuilder<MissionPart>& type);

    AuthoredCalls OnActivateMissionPartEvent, OnCompleteMissionPartEvent;
    std::vector<Ref<SceneObject>> activateGOsWhenMissionPartActivated, disableGOsWhenMissionPartCompleted;
    int32_t partIndex = 0;  ///< not used by the game: a note in the scene file

    void Activate();
    void Complete();
};

}  // namespace Game
