#pragma once

#include "game/base/Namespaces.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/AuthoredCalls.h"

namespace Game {

class CombatZone;

/// Ends a mission: when the player walks into it, or when the scene says so.
class MissionTarget : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<MissionTarget>& type);

    AuthoredCalls OnMissionCompleted;
    Ref<CombatZone> combatZone;  ///< whose guards must have fallen before
    bool disableOnComplete = false;
    float completedDelay = 0;  ///< seconds of real time until the results
    Ref<SceneObject> saveNameObject;
    int32_t stepsToComplete = 1;  ///< how often it must be reported
    bool useOnColliderStay = false;

    bool isCompleted = false;
    WeakRef<SceneObject> other;  ///< who came in last

    void MissionCompleted();
    void MissionFail();
    void Rearm();  ///< as if it had never been reached

    void OnEnter(Collider& body) override { Test(body); }
    void OnInside(Collider& body) override {
        if (useOnColliderStay) Test(body);
    }

private:
    void Test(Collider& body);

    int32_t stepsDone = 0;
};

}  // namespace Game
