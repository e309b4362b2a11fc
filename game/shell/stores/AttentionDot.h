#pragma once

#include <functional>
#include <vector>

#include "game/base/StoredTime.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Dots on the buttons that lead to a store. They tell the player that he can afford something new there, and
/// disappear when the store opens. The check runs every five minutes at most.
class AttentionDot {
public:
    AttentionDot(std::string shownKey, std::string lastTimeKey)
        : ShowAttentionIcons(std::move(shownKey), FlagForm::Five),
          AttentionDotLastTime(std::move(lastTimeKey)) {}

    const StoredFlag ShowAttentionIcons;
    const StoredTime AttentionDotLastTime;  ///< when the last check ran

    void LookUp(const std::function<bool()>& canBuySomething) const;
    void ShowOn(const std::vector<Ref<SceneObject>>& icons) const;
};

}  // namespace Game
