#pragma once

#include <vector>

#include "game/missions/MissionDetails.h"
#include "platform/scene/AuthoredCalls.h"

namespace Game {

class MissionPart;

/// A mission made by hand: steps one after the other, and what appears and disappears with them. The scene's
/// zones report each step as done; after the last one a MissionTarget below it ends it.
class Mission : public Component {
public:
    static void Describe(TypeBuilder<Mission>& type);

    AuthoredCalls onActivate, OnMissionCompletedEvent;
    std::vector<Ref<SceneObject>> activateGOsWhenMissionActivated, disableGOsWhenMissionDisabled;
    bool saveOnActivate = false;
    Ref<SceneObject> saveNameObject;  ///< its name says where the mission begins anew
    MissionDetails missionDetails;
    std::vector<Ref<MissionPart>> missionParts;

    bool isCompleted = false;

    void ActivateMission();
    void MissionDisabled();
    void MissionPartCompleted(int32_t partIndex);
    void MissionCompleted();

private:
    void Rearm();
    void Begin(size_t part);
};

}  // namespace Game
