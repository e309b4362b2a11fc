/*
 * Lets a press or the arrow keys select a control and shows which one is selected. The selection
 * itself is held by the current EventSystem; a control keeps only isMarked, which makes
 * CurrentState report Hovered. An arrow key goes from OnMove to Neighbour, which follows the
 * navigation mode and calls Nearest where no explicit target applies. The control found is then
 * selected through the EventSystem, like a pressed one.
 */
#include "sdk/controls/Selectable.h"

#include <cmath>
#include <limits>

#include "platform/canvas/EventSystem.h"
#include "platform/canvas/MiddleOf.h"
#include "platform/core/TypeRegistry.h"
#include "sdk/ui/FocusableWindow.h"

namespace Veltrane::UI {

void DescribeType(TypeBuilder<Transition>& type) {
    type.Row("None", Transition::None)
        .Row("ColorTint", Transition::ColorTint)
        .Row("SpriteSwap", Transition::SpriteSwap)
        .Row("Animation", Transition::Animation)
        .Row("Effect", Transition::Effect);
}

void DescribeType(TypeBuilder<Navigation::Mode>& type) {
    type.Row("None", Navigation::Mode::None)
        .Row("Horizontal", Navigation::Mode::Horizontal)
        .Row("Vertical", Navigation::Mode::Vertical)
        .Row("Automatic", Navigation::Mode::Automatic)
        .Row("Explicit", Navigation::Mode::Explicit);
}

void Navigation::Describe(TypeBuilder<Navigation>& type) {
    type.Field<&Navigation::mode>()
        .Field<&Navigation::left>()
        .Field<&Navigation::right>()
        .Field<&Navigation::up>()
        .Field<&Navigation::down>();
}

void Selectable::Describe(TypeBuilder<Selectable>& type) {
    type.Field<&Selectable::_expandedTransition>().Field<&Selectable::navigation>();
}

// Without a current EventSystem, no control counts as selected.
bool Selectable::IsSelected() const {
    auto events = platform::EventSystem::Current();
    return events && events->Selected() == &Owner();
}

void Selectable::Select() {
    if (auto events = platform::EventSystem::Current()) events->Select(&Owner());
}

void Selectable::OnPress(platform::PointerEvent& event) {
    if (event.button == platform::PointerButton::Primary && Reacts() &&
        navigation.mode != Navigation::Mode::None) {
        // Select comes first because OnSelect sets isMarked. Clearing it afterwards keeps a
        // pressed control from looking hovered, and also removes the mark if arrow keys had
        // selected it before.
        Select();
        isMarked = false;
    }
    Control::OnPress(event);
}

void Selectable::OnPointerClick(platform::PointerEvent& event) {
    // The search starts at the parent object. Without a parent or a window above, the click ends
    // here.
    auto parent = Owner().Parent();
    if (auto window = parent ? parent->FindUpward<FocusableWindow>() : nullptr) window->OnPointerClick(event);
}

void Selectable::OnSelect() {
    isMarked = true;
    ShowState(fadeTime);
}

void Selectable::OnDeselect() {
    isMarked = false;
    ShowState(fadeTime);
}

void Selectable::OnDisable() {
    // IsSelected() is true only if there is a current EventSystem, so the pointer needs no check
    // of its own.
    if (IsSelected()) platform::EventSystem::Current()->Select(nullptr);
    isMarked = false;
}

platform::Control::State Selectable::CurrentState() const {
    auto state = Control::CurrentState();
    // The mark replaces only the Normal state. Any other state that the base class reports takes
    // precedence over it.
    return state == State::Normal && isMarked ? State::Hovered : state;
}

// Arrow keys

void Selectable::OnMove(platform::MoveDirection direction) {
    if (auto neighbour = Neighbour(direction)) neighbour->Select();
}

Selectable* Selectable::Neighbour(platform::MoveDirection direction) {
    using platform::MoveDirection;
    auto isHorizontal = direction == MoveDirection::Left || direction == MoveDirection::Right;
    switch (navigation.mode) {
        case Navigation::Mode::None:
            return nullptr;
        case Navigation::Mode::Explicit:
            // An empty field gives null, so the selection stays where it is. Unlike Nearest, this
            // doesn't check whether the target reacts.
            return direction == MoveDirection::Left    ? navigation.left.Get()
                   : direction == MoveDirection::Right ? navigation.right.Get()
                   : direction == MoveDirection::Up    ? navigation.up.Get()
                                                       : navigation.down.Get();
        case Navigation::Mode::Horizontal:
            if (!isHorizontal) return nullptr;
            break;
        case Navigation::Mode::Vertical:
            if (isHorizontal) return nullptr;
            break;
        case Navigation::Mode::Automatic:
            break;
    }
    // Horizontal and Vertical have rejected the keys of the other axis by now, so they share the
    // search with Automatic. Up is positive y.
    return Nearest(direction == MoveDirection::Left    ? Vector2{-1, 0}
                   : direction == MoveDirection::Right ? Vector2{1, 0}
                   : direction == MoveDirection::Up    ? Vector2{0, 1}
                                                       : Vector2{0, -1});
}

/// Finds the nearest control in this direction. Prefers controls straight ahead, because the distance
/// sideways counts three times.
Selectable* Selectable::Nearest(Vector2 direction) {
    constexpr float SidewaysCost = 3;
    auto from = MiddleOf(Owner());
    Selectable* nearest = nullptr;
    auto least = std::numeric_limits<float>::infinity();
    for (auto other : Owner().Root().FindAllBelow<Selectable>()) {
        // Controls with Mode::None are left out, so arrow keys can't enter them by search.
        if (other == this || !other->Reacts() || other->navigation.mode == Navigation::Mode::None) continue;
        auto way = MiddleOf(other->Owner()) - from;
        auto ahead = way.x * direction.x + way.y * direction.y;
        // For a direction of length 1, the dot product above is the distance ahead and this cross
        // product is the distance to the side.
        auto sideways = std::abs(way.x * direction.y - way.y * direction.x);
        auto cost = ahead + SidewaysCost * sideways;
        // Controls behind or exactly beside this one are skipped, and on equal cost the one found
        // first stays. For the right key, a control at (100, 0) costs 100 and one at (40, 30)
        // costs 40 + 3 * 30 = 130, so the farther one straight ahead wins.
        if (ahead <= 0 || cost >= least) continue;
        nearest = other;
        least = cost;
    }
    return nearest;
}

void RegisterSelectable(TypeRegistry& types) {
    types.Add<Transition>("Veltrane.UI.Transition");
    types.Add<Navigation::Mode>("Veltrane.UI.NavigationMode");
    types.Add<Navigation>("Veltrane.UI.Navigation");
    AddComponent<Selectable, platform::Control>(types, "Veltrane.UI.Selectable");
}

}  // namespace Veltrane::UI
