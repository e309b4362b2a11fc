#include "game/multiplayer/PropertyArea.h"

#include <algorithm>

#include "game/base/Show.h"
#include "game/multiplayer/TPCharacterController.h"
#include "platform/canvas/Rectangle.h"
#include "platform/core/TypeSource.h"
#include "platform/device/Screen.h"
#include "platform/render/Camera.h"

namespace Game {

void PropertyArea::OnStart() {
    properties->push_back(this);
    std::ranges::stable_sort(*properties, {}, [](auto area) { return area->Owner().PlaceAmongSiblings(); });
    index = static_cast<int32_t>(std::ranges::find(*properties, this) - properties->begin());
}

void PropertyArea::OnDestroy() { std::erase(*properties, this); }

bool PropertyArea::Overlaps(const Extent& bounds) const {
    if (!_boxCollider) return false;
    auto mine = _boxCollider->WorldExtent();
    return mine.lower.x <= bounds.upper.x && bounds.lower.x <= mine.upper.x &&
           mine.lower.y <= bounds.upper.y && bounds.lower.y <= mine.upper.y &&
           mine.lower.z <= bounds.upper.z && bounds.lower.z <= mine.upper.z;
}

void UIWaypoint::Describe(TypeBuilder<UIWaypoint>& type) {
    type.Field<&UIWaypoint::mark>()
        .Field<&UIWaypoint::_text>()
        .Field<&UIWaypoint::_offset>()
        .Field<&UIWaypoint::keys>();
}

void UIWaypoint::OnFrame() {
    constexpr int Near = 10;  // metres: the mark is hidden when the player is nearer
    auto player = TPCharacterController::Local->Get();
    auto camera = Scenery::Current().CurrentCamera();
    auto& areas = *PropertyArea::properties;
    auto index = static_cast<size_t>(*PropertyArea::myIndex);
    auto area = index < areas.size() ? areas[index] : nullptr;  // null if the player has no plot
    auto way = player && area ? area->Owner().Position() - player->Owner().Position() : Vector3();
    auto distance = static_cast<int>(way.Length());
    auto isShown = camera && distance > Near;
    SetActive(mark, isShown);
    if (!isShown || !mark) return;

    auto& rectangle = Rectangle::Of(*mark);
    auto corners = rectangle.Corners();
    auto half = Vector2{corners[2].x - corners[0].x, corners[2].y - corners[0].y} * 0.5f;
    auto screen = Screen::Current().Size();
    auto place = camera->ToScreen(area->Owner().Position() + _offset);
    // ToScreen() mirrors points behind the camera. Undoes this, and puts the mark at the left or right edge.
    if (place.z < 0) place = {place.x < screen.x / 2 ? screen.x - half.x : half.x, screen.y - place.y};
    place.x = std::clamp(place.x, half.x, std::max(half.x, screen.x - half.x));
    place.y = std::clamp(place.y, half.y, std::max(half.y, screen.y - half.y));
    for (auto& key : keys) {
        if (!key || !key->IsActive()) continue;
        auto taken = Rectangle::Of(*key).Corners();
        auto isBeside = place.x + half.x < taken[0].x || place.x - half.x > taken[2].x;
        if (!isBeside) place.y = std::max(place.y, taken[2].y + half.y);
    }
    mark->SetPosition({place.x, place.y, 0});
    ShowText(_text, "<color=#aaa>[" + std::to_string(distance) + "m]</color>");
}

void RegisterPropertyArea(TypeRegistry& types) {
    AddComponent<PropertyArea>(types, "Game.PropertyArea");
    AddComponent<UIWaypoint>(types, "Game.UIWaypoint");
}

}  // namespace Game
