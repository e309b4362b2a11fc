#pragma once

#include "game/base/Static.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// The place to which the player is led by the arrow on the screen and by the map. If several of these
/// components are active, the one with the highest priority wins.
class MissionPath : public Component {
public:
    static void Describe(TypeBuilder<MissionPath>& type);

    static inline Static<int32_t> currentPriority{0};
    static inline Static<Vector3> indicatorDirection, missionPosition;

    /// What the arrow leads to. If null, it leads to this component's own object. Otherwise the own object
    /// moves along with the target, and so does a light that is its child.
    Ref<SceneObject> missionTarget;
    int32_t priority = 0;

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;
};

}  // namespace Game
