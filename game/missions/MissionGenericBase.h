#pragma once

#include <vector>

#include "game/missions/MissionDetails.h"
#include "platform/scene/AuthoredCalls.h"

namespace Game {

/// An endless or bonus mission. The scene contains inactive templates, and MissionController plays copies of
/// them. `variants` are places in the scene: after each win, the mission is played at the next one. Derived
/// classes decide when the mission ends. If this class is used itself, events of the scene have to call
/// MissionCompleted() or MissionFailed().
class MissionGenericBase : public Component {
public:
    static void Describe(TypeBuilder<MissionGenericBase>& type);

    MissionDetails missionDetails;
    AuthoredCalls onActivate;
    std::vector<Ref<SceneObject>> saveNameObject;  ///< checkpoints, one for each variant
    Ref<SceneObject> container;                    ///< is moved to the place of the current variant
    std::vector<Ref<SceneObject>> variants;
    int32_t stepsToComplete = 1;       ///< number of calls of MissionCompleted() that are needed to win
    float showResultsWindowDelay = 2;  ///< seconds of real time

    /// Number of endless missions won so far, divided by 30. Can be greater than 1.
    float difficulty = 0;
    bool isCompleted = false;

    int32_t UsedVariants() const;
    void SetUsedVariants(int32_t value) const;

    virtual void SetDifficulty(float difficulty) { this->difficulty = difficulty; }
    virtual void ActivateMission();
    virtual void MissionCompleted();
    virtual void MissionFailed();
};

}  // namespace Game
