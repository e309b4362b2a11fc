#include "game/shell/stores/AttentionDot.h"

#include "game/base/Show.h"

namespace Game {

void AttentionDot::LookUp(const std::function<bool()>& canBuySomething) const {
    constexpr double Pause = 300;  // seconds between two checks
    auto since = AttentionDotLastTime.SecondsSince();
    if (since >= 0 && since <= Pause) return;  // negative if the clock was set back
    ShowAttentionIcons = canBuySomething();
    AttentionDotLastTime.SetNow();
}

void AttentionDot::ShowOn(const std::vector<Ref<SceneObject>>& icons) const {
    SetAllActive(icons, ShowAttentionIcons);
}

}  // namespace Game
