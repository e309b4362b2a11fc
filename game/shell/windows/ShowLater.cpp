#include "game/shell/windows/ShowLater.h"

#include "game/Namespaces.h"
#include "platform/scene/SceneObject.h"
#include "sdk/core/Core.h"
#include "sdk/services/BehaviourHost.h"

namespace Game {

void ShowLater(Veltrane::UI::UIElement* window, float seconds) {
    if (!window || !Core::BehaviourHost) return;
    auto show = [window = Ref(window)] {
        if (window) window->Show();
    };
    Core::BehaviourHost->InvokeAfterRealtime(show, seconds);
}

}  // namespace Game
