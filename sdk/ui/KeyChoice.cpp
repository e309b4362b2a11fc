#include "sdk/ui/KeyChoice.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "platform/canvas/Canvases.h"
#include "platform/canvas/Graphic.h"
#include "platform/canvas/IsInReach.h"
#include "platform/canvas/MiddleOf.h"
#include "platform/canvas/Rectangle.h"
#include "platform/canvas/ScrollArea.h"
#include "platform/core/Clock.h"
#include "platform/core/TypeSource.h"
#include "platform/input/Input.h"
#include "platform/resources/Resources.h"
#include "platform/scene/World.h"
#include "sdk/core/BackKeyHold.h"
#include "sdk/core/Core.h"
#include "sdk/ui/IUIService.h"
#include "sdk/ui/MainKey.h"
#include "sdk/ui/Window.h"

namespace Veltrane::UI {
namespace {

Vector2 HalfSizeOf(const Component& control) {
    auto corners = Rectangle::Of(control.Owner()).Corners();
    auto half = (corners[2] - corners[0]) * 0.5f;
    return {std::abs(half.x), std::abs(half.y)};
}

/// The direction of the arrow key that was struck in this frame, or zero.
Vector2 Arrow() {
    constexpr std::pair<Key, Vector2> Arrows[] = {
        {Key::Left, {-1, 0}}, {Key::Right, {1, 0}}, {Key::Up, {0, 1}}, {Key::Down, {0, -1}}};
    for (auto& [key, way] : Arrows) {
        if (Input::Current().WentDown(key)) return way;
    }
    return {};
}

MoveDirection DirectionOf(Vector2 way) {
    return way.x < 0   ? MoveDirection::Left
           : way.x > 0 ? MoveDirection::Right
           : way.y > 0 ? MoveDirection::Up
                       : MoveDirection::Down;
}

bool NeedsIntent(const Control* control) { return control->Owner().FindBelow<INeedsIntent>(); }
bool IsMain(const Control* control) { return control->Find<MainKey>() && !NeedsIntent(control); }

/// Sort key that decides which control the keyboard's mark is on first: the main button, then controls in
/// lists, then others, and the control named "Close" last.
int OrderOf(const Control* control) {
    if (IsMain(control)) return 0;
    if (control->Owner().Name() == "Close") return 5;
    return (control->Owner().FindUpward<ScrollArea>() ? 1 : 3) + (NeedsIntent(control) ? 1 : 0);
}

/// True if the place is on the control, or outside its edges by less than half its width and height.
bool LiesAt(const Control& control, Vector2 place) {
    auto offset = MiddleOf(control.Owner()) - place, reach = HalfSizeOf(control) * 2;
    return std::abs(offset.x) < reach.x && std::abs(offset.y) < reach.y;
}

/// All controls below the object that keys can use, including those that are scrolled out of view.
std::vector<Control*> UsableBelow(const SceneObject& object) {
    auto all = object.FindAllBelow<Control>();
    std::erase_if(all, [](auto control) {
        auto takesKeys = dynamic_cast<SubmitHandler*>(control) || dynamic_cast<MoveHandler*>(control);
        return !takesKeys || !control->Reacts();
    });
    return all;
}

/// The nearest control in the direction `way`, or null. Controls straight ahead are preferred to those at the
/// side.
Control* FindNext(const Control& from, Vector2 way, const std::vector<Control*>& among) {
    // The nearest control has the smallest sum of: the distance straight ahead, Aside * the sideways gap
    // between the edges of both controls, and Slant * the sideways distance between their centres.
    constexpr float Aside = 2, Slant = 0.1f;
    auto along = [way](Vector2 size) { return std::abs(size.x * way.x + size.y * way.y); };
    auto across = [way](Vector2 size) { return std::abs(size.x * way.y - size.y * way.x); };
    auto half = HalfSizeOf(from);
    Control* next = nullptr;
    std::pair least(true, std::numeric_limits<float>::max());
    for (auto control : among) {
        auto offset = MiddleOf(control->Owner()) - MiddleOf(from.Owner());
        auto ahead = offset.x * way.x + offset.y * way.y;
        auto aside = across(offset);
        auto gap = std::max(aside - across(half) - across(HalfSizeOf(*control)), 0.0f);
        std::pair distance(gap > 0, ahead + Aside * gap + Slant * aside);
        if (ahead <= along(half) || distance >= least) continue;
        least = distance;
        next = control;
    }
    return next;
}

/// Turns a switch (UI/Parts/Toggle) on or off with the right or left arrow key. Returns false if the control
/// isn't a switch or the key is another one.
bool Turn(Control& control, Vector2 way) {
    auto on = control.Owner().FindChild("On");
    auto button = dynamic_cast<SubmitHandler*>(&control);
    if (!on || !button || way.x == 0) return false;
    auto isOnWanted = (way.x > 0) != Rectangle::Of(control.Owner()).IsMirrored();
    if (on->IsActiveSelf() != isOnWanted) button->OnSubmit();
    return true;
}

/// Returns false if the control has no use for the arrow key, so that the key moves the mark.
bool TakeArrow(Control& control, Vector2 way) {
    if (NeedsIntent(&control)) return false;
    auto taker = dynamic_cast<ITakesArrows*>(&control);
    return taker ? taker->TakeArrow(DirectionOf(way)) : Turn(control, way);
}

}  // namespace

/// True while no other window covers this one, that is, while a touch in the lower left corner of the screen
/// would hit this window's background.
bool KeyChoice::IsInFront() const {
    auto touched = Canvases::Current().TouchedAt({1, 1});
    return touched && &touched->Owner() == &Owner();
}

/// The object that the event system has selected, if it belongs to this window.
SceneObject* KeyChoice::SelectedBy(EventSystem* events) const {
    auto selected = events ? events->Selected() : nullptr;
    auto window = Owner().Parent();
    return selected && window && selected->IsBelow(*window) ? selected : nullptr;
}

/// The selected control, if it belongs to this window and can be used.
Control* KeyChoice::Chosen() const {
    auto selected = Selected();
    auto control = selected ? selected->Find<Control>() : nullptr;
    return control && control->Reacts() ? control : nullptr;
}

std::vector<Control*> KeyChoice::Reachable() const {
    auto all = UsableBelow(*Owner().Parent());
    std::erase_if(all, [](auto control) { return !IsInReach(control); });
    return all;
}

/// Returns the control that is marked first, or null. Prefers the control that was pressed last, then the
/// order of OrderOf(), then the control nearest to the mark's last position.
///
/// If `isIntended` is true, the player pressed an arrow key, and any control can be returned. Otherwise,
/// controls with an INeedsIntent are left out. Exception: right after such a control was pressed, only
/// controls at its place can be returned, even those with an INeedsIntent.
Control* KeyChoice::FindFirst(bool isIntended) const {
    auto all = Reachable();
    auto last = std::ranges::find(all, pressed.Get());
    if (last != all.end() && !NeedsIntent(*last)) return *last;
    if (paidAt && !isIntended) {
        std::erase_if(all, [this](auto control) { return !LiesAt(*control, *paidAt); });
        isIntended = true;
    }
    auto rank = [this](auto control) {
        return std::pair(OrderOf(control), place ? (MiddleOf(control->Owner()) - *place).Length() : 0);
    };
    auto first = std::ranges::min_element(all, {}, rank);
    return first != all.end() && (isIntended || !NeedsIntent(*first)) ? *first : nullptr;
}

/// Returns true if the selected control is already marked. Otherwise marks one and returns false, because the
/// player can't have meant the key press for it. `isArrow`: an arrow key was struck. `isMainMeant`: Enter or
/// Space was struck while there was no mark, which means the MainKey, even if another control is selected.
bool KeyChoice::Keep(bool isArrow, bool isMainMeant) {
    auto chosen = Chosen();
    if (chosen && marked.Get() == &chosen->Owner()) return true;
    auto first = FindFirst(isArrow);
    auto isMain = isMainMeant && first && IsMain(first);
    if (chosen && !isMain && (isArrow || !NeedsIntent(chosen))) first = chosen;
    first ? Choose(*first) : Forget();
    return false;
}

bool KeyChoice::IsTooNew() const {
    constexpr double Moment = 0.3;  // seconds that a player needs to react
    return Clock::Current().UnscaledTime() - since < Moment;
}

/// Selects the control and marks it. A text field gets no mark, because it is typed into from now on.
void KeyChoice::Choose(Control& control) {
    if (auto list = control.Owner().FindUpward<ScrollArea>()) list->Reveal(control.Owner());
    place = MiddleOf(control.Owner());
    if (auto events = EventSystem::Current()) events->Select(&control.Owner());
    if (IsTyping()) return HideMark();
    marked = &control.Owner();
    if (mark) {
        mark->SetParent(&control.Owner(), false);
    } else if (auto original = Resources::Current().LoadTemplate("UI/Parts/KeyMark")) {
        mark = World().Copy(*original, &control.Owner());
    }
    auto enterSign = mark ? mark->FindChild("Cap") : nullptr;
    if (enterSign) enterSign->SetActive(dynamic_cast<SubmitHandler*>(&control));
}

/// Deselects this window's control. A text field may go on being typed into.
void KeyChoice::Forget() {
    if (Selected() && !IsTyping()) EventSystem::Current()->Select(nullptr);
    place.reset();
    HideMark();
}

void KeyChoice::HideMark() {
    marked = nullptr;
    if (!mark) return;
    mark->SetActive(false);  // destroyed objects are still drawn in this frame
    mark->Destroy();
    mark = nullptr;
}

void KeyChoice::Move(Control& from, Vector2 way) {
    if (TakeArrow(from, way)) {
        if (auto next = Chosen()) Choose(*next);
        return;
    }
    auto list = from.Owner().FindUpward<ScrollArea>();
    if (list) {
        auto next = FindNext(from, way, UsableBelow(list->Owner()));
        if (next) list->Reveal(next->Owner());
        if (next && IsInReach(next)) return Choose(*next);
        if (next || list->Turn(way)) return;  // the key only scrolled the list
    }
    auto next = IsInReach(&from) ? FindNext(from, way, Reachable()) : nullptr;
    if (next) return Choose(*next);
    if (!list) list = Owner().Parent()->FindBelow<ScrollArea>();
    if (list) list->Turn(way);
}

/// Presses the control. Before that, releases Enter and Space: a player who still holds one down mustn't
/// brake or shoot when the window has closed.
void KeyChoice::Press(Control& control) {
    auto button = dynamic_cast<SubmitHandler*>(&control);
    if (button && IsInReach(&control)) {
        for (auto key : {Key::Enter, Key::Space}) Input::Current().Release(key);
        pressed = &control;
        paidAt = NeedsIntent(&control) ? place : std::nullopt;
        return button->OnSubmit();
    }
    if (auto list = control.Owner().FindUpward<ScrollArea>()) list->Reveal(control.Owner());
}

/// Takes the keys at once, even if the window turns out to be covered: the first OnLateFrame() comes in the
/// next frame, after the event system has handled that frame's keys.
void KeyChoice::OnEnable() {
    keys.Take();
    seen = 0;
    since = Clock::Current().UnscaledTime();
    hadKeys = *areKeysInUse;
    paidAt.reset();
}

/// Deselects the window's control. Also forgets which one was pressed last, unless the window is still in the
/// history and will be shown again.
void KeyChoice::OnDisable() {
    if (SelectedBy(lastEvents)) lastEvents->Select(nullptr);
    Forget();
    keys.Release();
    auto waiting = Core::UI ? Core::UI->GetWindowsHistory() : std::vector<Window*>();
    auto window = Owner().FindUpward<Window>();
    if (std::ranges::find(waiting, window) == waiting.end()) pressed = nullptr;
}

void KeyChoice::OnLateFrame() {
    auto& input = Input::Current();
    auto way = Arrow();
    auto isEnter = input.WentDown(Key::Enter), isSpace = input.WentDown(Key::Space);
    auto isArrow = way != Vector2();
    auto isStruck = isEnter || isSpace || isArrow;
    if (isStruck) {
        *areKeysInUse = true;
    } else if (!input.Pointers().empty()) {
        *areKeysInUse = false;
    }
    auto hadMark = std::exchange(hadKeys, *areKeysInUse);

    auto& canvases = Canvases::Current();
    auto isChanged = std::exchange(seen, canvases.ChangeCount()) != canvases.ChangeCount();
    if (isChanged && IsInFront() != keys.IsTaken()) {
        keys.IsTaken() ? keys.Release() : keys.Take();
        since = Clock::Current().UnscaledTime();
    }
    if (!*areKeysInUse) {
        pressed = nullptr;
        paidAt.reset();
        place.reset();
    }
    if (!keys.IsTaken()) return isChanged ? Forget() : void();
    lastEvents = EventSystem::Current();
    if (!*areKeysInUse || IsTyping()) return HideMark();

    auto isCurrent = hadMark && !isChanged && Selected() == marked.Get();
    if (!isStruck && isCurrent) return;
    if (isArrow) paidAt.reset();
    auto isKnown = Keep(isArrow, isStruck && !isArrow && !hadMark);
    if (hadMark && !isKnown) since = Clock::Current().UnscaledTime();
    auto chosen = Chosen();
    if (!isStruck || !chosen) return;
    if (isArrow) {
        if (isKnown) Move(*chosen, way);
    } else if (!IsTooNew() && (IsMain(chosen) || (isEnter && isKnown))) {
        Press(*chosen);
    }
}

void RegisterKeyChoice(TypeRegistry& types) {
    AddComponent<KeyChoice>(types, "Veltrane.UI.KeyChoice");
    AddComponent<MainKey>(types, "Veltrane.UI.MainKey");
}

}  // namespace Veltrane::UI
