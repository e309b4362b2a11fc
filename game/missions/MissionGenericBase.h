#pragma once

#include <vector>

#include "game/missions/MissionDetails.h"
#include "platform/scene/AuthoredCalls.h"

namespace Game {

/// An endless or bonus mission. The scene contains inactive templates, and MissionController plays copies of
/// them. After each win, the mission moves to the next of its `variants`, which are places. A mission of this
/// base class ends when an event of the scene calls MissionCompleted() or MissionFailed().
class MissionGenericBase : public Component {
public:
    static void Describe(TypeBuilder<MissionGenericBase>& type);

    MissionDetails missionDetails;
    AuthoredCalls onActivate;
    std::vector<Ref<SceneObject>> saveNameObject;  ///< checkpoints, one for each variant
    Ref<SceneObject> container;                    ///< the object that is moved to the variant
    std::vector<Ref<SceneObject>> variants;
    int32_t stepsToComplete = 1;       ///< number of calls of MissionCompleted() that are needed to win
    float showResultsWindowDelay = 2;  ///< seconds of real time

    float difficulty = 0;  ///< 0 in the first endless mission, 1 after thirty, then more
    bool isCompleted = false;

    int32_t UsedVariants() const;
    void SetUsedVariants(int32_t value) const;

    virtual void SetDifficulty(float difficulty) { this->difficulty = difficulty; }
    virtual void ActivateMission();
    virtual void MissionCompleted();
    virtual void MissionFailed();
};

}  // namespace Game
