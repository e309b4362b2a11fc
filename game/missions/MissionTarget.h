#pragma once

#include "game/base/Namespaces.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/AuthoredCalls.h"

namespace Game {

class CombatZone;

/// A zone that ends the mission as won when the player walks into it. Events of the scene can also call
/// MissionCompleted() or MissionFail().
class MissionTarget : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<MissionTarget>& type);

    AuthoredCalls OnMissionCompleted;
    Ref<CombatZone> combatZone;  ///< if set, the guards of this zone must be beaten first
    bool disableOnComplete = false;
    float completedDelay = 0;  ///< seconds of real time until the results are shown
    Ref<SceneObject> saveNameObject;
    int32_t stepsToComplete = 1;  ///< number of calls of MissionCompleted() that are needed to win
    /// Whether the player can also win while he is already in the zone, for example by beating the last guard
    /// there. Otherwise he has to enter it again.
    bool useOnColliderStay = false;

    bool isCompleted = false;
    WeakRef<SceneObject> other;  ///< the object on the layer "Player" that entered last

    void MissionCompleted();
    void MissionFail();
    void Rearm();  ///< resets the target, so that the player can reach it again

    void OnEnter(Collider& body) override { Test(body); }
    void OnInside(Collider& body) override {
        if (useOnColliderStay) Test(body);
    }

private:
    void Test(Collider& body);

    int32_t stepsDone = 0;
};

}  // namespace Game
