#pragma once

#include <functional>
#include <vector>

#include "game/base/StoredTime.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Dots beside the way to a store: there is something in it that the player can afford by now. Looked up
/// every few minutes at most, and gone once the store was open.
class AttentionDot {
public:
    AttentionDot(std::string shownKey, std::string lastTimeKey)
        : ShowAttentionIcons(std::move(shownKey), FlagForm::Five),
          AttentionDotLastTime(std::move(lastTimeKey)) {}

    const StoredFlag ShowAttentionIcons;
    const StoredTime AttentionDotLastTime;  ///< when it was last looked up

    void LookUp(const std::function<bool()>& canBuySomething) const;
    void ShowOn(const std::vector<Ref<SceneObject>>& icons) const;
};

}  // namespace Game
