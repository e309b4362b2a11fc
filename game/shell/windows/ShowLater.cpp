#include "game/shell/windows/ShowLater.h"

#include "game/base/Later.h"
#include "platform/scene/SceneObject.h"

namespace Game {

void ShowLater(Veltrane::UI::UIElement* window, float seconds) {
    if (window) AfterRealSeconds(*window, seconds, [](auto& shown) { shown.Show(); });
}

}  // namespace Game
