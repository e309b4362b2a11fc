#include "game/shell/windows/KeyChoice.h"

#include <limits>
#include <utility>

#include "game/base/IsInReach.h"
#include "game/world/controls/KeyLetter.h"
#include "platform/canvas/Rectangle.h"
#include "platform/core/TypeSource.h"
#include "platform/input/Input.h"

namespace Game {
namespace {

Vector2 MiddleOf(const Component& control) {
    auto corners = Rectangle::Of(control.Owner()).Corners();
    auto middle = (corners[0] + corners[2]) * 0.5f;
    return {middle.x, middle.y};
}

/// That was struck in this frame.
Vector2 Arrow() {
    constexpr std::pair<Key, Vector2> Arrows[] = {
        {Key::Left, {-1, 0}}, {Key::Right, {1, 0}}, {Key::Up, {0, 1}}, {Key::Down, {0, -1}}};
    for (auto& [key, way] : Arrows) {
        if (Input::Current().WentDown(key)) return way;
    }
    return {};
}

}  // namespace

void KeyChoice::Describe(TypeBuilder<KeyChoice>& type) { type.Field<&KeyChoice::mark>(); }

/// The nearest one on that way, or the first one while none is chosen.
Button* KeyChoice::FindNext(Vector2 way) const {
    constexpr float Aside = 2;  // times as far as ahead
    Button* next = nullptr;
    auto least = std::numeric_limits<float>::max();
    for (auto button : Owner().Parent()->FindAllBelow<Button>()) {
        if (button == chosen.Get() || !IsInReach(button)) continue;
        if (!chosen) return button;
        auto offset = MiddleOf(*button) - MiddleOf(*chosen.Get());
        auto ahead = offset.x * way.x + offset.y * way.y;
        auto distance = ahead + Aside * (offset - way * ahead).Length();
        if (ahead <= 0 || distance >= least) continue;
        least = distance;
        next = button;
    }
    return next;
}

void KeyChoice::Choose(Button* button) {
    chosen = button;
    if (button) mark->SetParent(&button->Owner(), false);
}

void KeyChoice::OnFrame() {
    auto way = Arrow();
    auto isPressed = Input::Current().WentDown(Key::Enter) || Input::Current().WentDown(Key::Space);
    if (isPressed || way != Vector2()) KeyLetter::isKeyboardInUse = true;
    if (!KeyLetter::isKeyboardInUse) return;
    if (!IsInReach(chosen.Get())) {
        chosen = nullptr;
        Choose(FindNext({}));
    }
    mark->SetActive(bool(chosen));
    if (!std::exchange(isShown, bool(chosen)) || !chosen) return;
    if (auto next = way != Vector2() ? FindNext(way) : nullptr) Choose(next);
    if (isPressed) chosen.Get()->OnSubmit();
}

void RegisterKeyChoice(TypeRegistry& types) { AddComponent<KeyChoice>(types, "Game.KeyChoice"); }

}  // namespace Game
