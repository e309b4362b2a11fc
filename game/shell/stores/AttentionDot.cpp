#include "game/shell/stores/AttentionDot.h"

#include "game/shell/values/Show.h"

namespace Game {

void AttentionDot::LookUp(const std::function<bool()>& canBuySomething) const {
    constexpr double Pause = 300;  // seconds
    if (AttentionDotLastTime.SecondsSince() <= Pause) return;
    ShowAttentionIcons = canBuySomething();
    AttentionDotLastTime.SetNow();
}

void AttentionDot::ShowOn(const std::vector<Ref<SceneObject>>& icons) const {
    SetAllActive(icons, ShowAttentionIcons);
}

}  // namespace Game
