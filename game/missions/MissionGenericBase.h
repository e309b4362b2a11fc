#pragma once

#include <vector>

#include "game/missions/MissionDetails.h"
#include "platform/scene/AuthoredCalls.h"

namespace Game {

/// An endless mission. The scene holds a template of each kind; a copy is played, at the next of its places
/// after each win. This kind ends when the scene says so.
class MissionGenericBase : public Component {
public:
    static void Describe(TypeBuilder<MissionGenericBase>& type);

    MissionDetails missionDetails;
    AuthoredCalls onActivate;
    std::vector<Ref<SceneObject>> saveNameObject;  ///< by variant
    Ref<SceneObject> container;                    ///< what is moved to the variant
    std::vector<Ref<SceneObject>> variants;
    int32_t stepsToComplete = 1;
    float showResultsWindowDelay = 2;  ///< seconds of real time

    float difficulty = 0;  ///< 0 for the first one, 1 after thirty, then more
    bool isCompleted = false;

    int32_t UsedVariants() const;
    void SetUsedVariants(int32_t value) const;

    virtual void SetDifficulty(float difficulty) { this->difficulty = difficulty; }
    virtual void ActivateMission();
    virtual void MissionCompleted();
    virtual void MissionFailed();
};

}  // namespace Game
