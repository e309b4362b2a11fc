#pragma once

#include "game/base/Namespaces.h"
#include "platform/core/Signal.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class PlayerAI;

/// A person who sits on a bench. When an Alarm is raised nearby, he gets up and is replaced by a pedestrian
/// who looks the same and runs away. The number of pedestrians stays the same: the furthest one is removed.
/// Some time later, when the player is far away, the person sits on the bench again.
class BenchSitter : public Component {
public:
    static void Describe(TypeBuilder<BenchSitter>& type);

    float hearing = 18;        ///< metres within which he notices an Alarm
    float seatHeight = 0.60f;  ///< height of the seat above the ground, in metres

    void OnRisen();     ///< called by the animation clip "Rise"
    PlayerAI* GetUp();  ///< returns the pedestrian who replaces him; null on failure

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override { alarm = {}; }

private:
    void OnAlarm(const Vector3& place);
    PlayerAI* JoinCrowd() const;
    void ComeBack();
    void Sit();

    ScopedConnection alarm;
    WeakRef<SceneObject> home;  ///< parent of his object, restored when he sits down again
    Vector3 danger;             ///< place of the last Alarm that he noticed
};

}  // namespace Game
