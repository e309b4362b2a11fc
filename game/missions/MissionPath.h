#pragma once

#include "game/base/Static.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Where the arrow and the map lead to. Of several the highest priority counts.
class MissionPath : public Component {
public:
    static void Describe(TypeBuilder<MissionPath>& type);

    static inline Static<int32_t> currentPriority{0};
    static inline Static<Vector3> indicatorDirection, missionPosition;

    Ref<SceneObject> missionTarget;  ///< none: this place
    int32_t priority = 0;

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;
};

}  // namespace Game
