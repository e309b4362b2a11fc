#pragma once

#include "game/base/Static.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// A point that the arrow shows the way to, mission or not.
class ShowIndicator : public Component {
public:
    static void Describe(TypeBuilder<ShowIndicator>& type);

    static inline Static<bool> UsedShowIndicatorComponent{false};

    int32_t priority = 0;  ///< among these points and those of the missions

    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;
};

}  // namespace Game
