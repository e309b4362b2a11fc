#pragma once

#include "game/base/Static.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// While enabled, lets the hint arrow lead to this object, with or without a mission.
class ShowIndicator : public Component {
public:
    static void Describe(TypeBuilder<ShowIndicator>& type);

    static inline Static<bool> UsedShowIndicatorComponent{false};

    int32_t priority = 0;  ///< the arrow leads to the object or mission goal with the highest priority

    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;
};

}  // namespace Game
