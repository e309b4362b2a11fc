#include "game/shell/windows/MainKey.h"

#include "game/base/IsInReach.h"
#include "platform/canvas/Button.h"
#include "platform/core/TypeSource.h"
#include "platform/input/Input.h"
#include "sdk/ui/UIElement.h"

namespace Game {

void MainKey::Describe(TypeBuilder<MainKey>& type) { type.Field<&MainKey::videoSign>(); }

void MainKey::OnFrame() {
    auto& keys = Input::Current();
    if (!keys.WentDown(Key::Enter) && !keys.WentDown(Key::Space)) return;
    if (videoSign && videoSign->IsActive()) return;
    auto window = Owner().FindUpward<Veltrane::UI::UIElement>();
    auto button = Find<Button>();
    if (window && window->IsVisible() && IsInReach(button)) button->OnSubmit();
}

void RegisterMainKey(TypeRegistry& types) { AddComponent<MainKey>(types, "Game.MainKey"); }

}  // namespace Game
