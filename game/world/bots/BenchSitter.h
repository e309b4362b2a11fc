#pragma once

#include "game/base/Namespaces.h"
#include "platform/core/Signal.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class PlayerAI;

/// Somebody who sits until there is violence nearby, then gets up and runs away as one of the crowd's
/// pedestrians, in place of the one who is furthest away. Sits there again when the player has long left.
class BenchSitter : public Component {
public:
    static void Describe(TypeBuilder<BenchSitter>& type);

    float hearing = 18;        ///< metres
    float seatHeight = 0.60f;  ///< above the ground

    void OnRisen();     ///< called by the clip
    PlayerAI* GetUp();  ///< gives who stands there then; none without a crowd that has such a person

    void OnEnable() override;
    void OnDisable() override { alarm = {}; }

private:
    void OnAlarm(const Vector3& place);
    PlayerAI* JoinCrowd() const;
    void ComeBack();
    void Sit();

    ScopedConnection alarm;
    WeakRef<SceneObject> home;  ///< what he belongs to while he sits
    Vector3 danger;
};

}  // namespace Game
