#pragma once

#include <vector>

#include "game/missions/MissionDetails.h"
#include "platform/scene/AuthoredCalls.h"

namespace Game {

class MissionPart;

/// An authored mission: a list of steps (MissionPart) that follow each other, and the objects that are shown
/// and hidden with them. Events of the scene call MissionPartCompleted() for each step. After the last step,
/// the MissionTarget on an object below this one ends the mission.
class Mission : public Component {
public:
    static void Describe(TypeBuilder<Mission>& type);

    AuthoredCalls onActivate, OnMissionCompletedEvent;
    std::vector<Ref<SceneObject>> activateGOsWhenMissionActivated, disableGOsWhenMissionDisabled;
    bool saveOnActivate = false;
    /// If saveOnActivate is set, the checkpoint to store when the mission starts.
    Ref<SceneObject> saveNameObject;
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
