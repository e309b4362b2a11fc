#include "game/shell/windows/DrawOver.h"

#include <limits>

#include "platform/scene/SceneObject.h"

namespace Game {

void DrawOver(Veltrane::UI::Window& window, const Veltrane::UI::Window* other) {
    if (!other || other->IsHidden() || other->Owner().Parent() != window.Owner().Parent()) return;
    auto place = other->Owner().PlaceAmongSiblings();
    if (window.Owner().PlaceAmongSiblings() < place) window.Owner().SetPlaceAmongSiblings(place);
}

void DrawOverAll(Veltrane::UI::Window& window) {
    window.Owner().SetPlaceAmongSiblings(std::numeric_limits<int>::max());
}

}  // namespace Game
