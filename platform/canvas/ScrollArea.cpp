#include "platform/canvas/ScrollArea.h"

#include <algorithm>
#include <cmath>

#include "platform/canvas/Stack.h"
#include "platform/core/Clock.h"
#include "platform/core/TypeRegistry.h"

namespace platform {

Rectangle* ScrollArea::Content() {
    auto children = Owner().Children();
    auto first = children.empty() ? nullptr : &Rectangle::Of(*children.front());
    if (content.Held() == first) return first;
    content = first;
    scrolled = speed = {};
    contentResizes = first ? first->Resized.Add(this, &ScrollArea::Keep) : Connection();
    return first;
}

Vector2 ScrollArea::Room() {
    auto shown = Content();
    if (!shown) return {};
    auto rest = shown->Size() - Rectangle::Of(Owner()).Size();
    return {std::max(rest.x, 0.0f), std::max(rest.y, 0.0f)};
}

Vector2 ScrollArea::Position() {
    auto room = Room();
    return {room.x > 0 ? scrolled.x / room.x : 0, room.y > 0 ? scrolled.y / room.y : 0};
}

void ScrollArea::SetPosition(Vector2 value) {
    StopRoutine(gliding);
    // Entries may have been added in this frame. Arrange them now, so that the content has its new size.
    if (auto stack = Content() ? Content()->Find<Stack>() : nullptr) stack->Arrange();
    ScrollTo(value * Room());
}

namespace {

/// Share of the visible area that one page scrolls. The rest stays visible, for orientation.
constexpr float Page = 0.8f;

/// How far to scroll until the range from `start` to `end` lies between `from` and `to`.
float Outside(float start, float end, float from, float to) {
    constexpr float Next = 36;  // units to scroll further, so that a part of the next entry is visible, too
    return end + Next > to ? end + Next - to : std::min(start - Next - from, 0.0f);
}

}  // namespace

void ScrollArea::Reveal(const SceneObject& part) {
    auto shown = Content();
    auto entry = shown ? &part : nullptr;
    while (entry && entry->Parent() != &shown->Owner()) entry = entry->Parent();
    auto place = entry ? entry->Find<Rectangle>() : nullptr;
    if (!place) return;
    auto& own = Rectangle::Of(Owner());
    auto corners = place->Corners();
    auto lower = own.FromScreen({corners[0].x, corners[0].y}),
         upper = own.FromScreen({corners[2].x, corners[2].y});
    if (!lower || !upper) return;
    auto view = own.Area();
    Vector2 most = view.Size() * Page;
    Follow({std::clamp(Outside(lower->x, upper->x, view.x, view.Right()), -most.x, most.x),
            std::clamp(Outside(lower->y, upper->y, view.y, view.Top()), -most.y, most.y)});
}

bool ScrollArea::Turn(Vector2 way) { return Follow(Rectangle::Of(Owner()).Size() * Page * way); }

/// Scrolls in a direction of the screen.
bool ScrollArea::Follow(Vector2 way) {
    StopRoutine(gliding);
    return ScrollBy({Rectangle::Of(Owner()).IsMirrored() ? -way.x : way.x, -way.y});
}

void ScrollArea::ScrollTo(Vector2 value) {
    auto shown = Content();
    if (!shown) return;
    auto room = Room(), before = scrolled, size = shown->Size();
    scrolled = {std::clamp(value.x, 0.0f, room.x), std::clamp(value.y, 0.0f, room.y)};
    // Along an axis on which the whole content is visible, don't move it: its own anchors place it there.
    if (room.x > 0 || before.x > 0) {
        shown->SetOffsets(Axis::Across, 0, -scrolled.x, size.x - scrolled.x);
    }
    if (room.y > 0 || before.y > 0) shown->SetOffsets(Axis::Up, 1, scrolled.y - size.y, scrolled.y);
}

bool ScrollArea::ScrollBy(Vector2 way) {
    auto before = scrolled;
    if (Content()) ScrollTo(scrolled + way);
    return scrolled != before;
}

Vector2 ScrollArea::InUnits(const PointerEvent& event) {
    auto& own = Rectangle::Of(Owner());
    auto now = own.FromScreen(event.position), before = own.FromScreen(event.position - event.moved);
    if (!now || !before) return {};
    auto way = *now - *before;
    return {own.IsMirrored() ? way.x : -way.x, way.y};
}

void ScrollArea::OnDragPrepare(PointerEvent& event) {
    StopRoutine(gliding);
    speed = {};
    // If there is nothing to scroll, decline the drag: a finger that slips a little then still clicks.
    if (Room() == Vector2{}) event.dragged = nullptr;
}

void ScrollArea::OnDrag(PointerEvent& event) {
    constexpr float Newest = 0.4f;  ///< weight of the last movement in the average speed
    auto way = InUnits(event);
    ScrollBy(way);
    auto& clock = Clock::Current();
    if (clock.UnscaledDelta() > 0) speed = speed * (1 - Newest) + way * (Newest / clock.UnscaledDelta());
    lastDrag = clock.UnscaledTime();
}

void ScrollArea::OnDragEnd(PointerEvent&) {
    // Seconds. If the finger has stood still for longer before it was lifted, the content doesn't glide on.
    constexpr double Rest = 0.08;
    if (Clock::Current().UnscaledTime() - lastDrag < Rest) gliding = StartRoutine(Glide(*this));
}

void ScrollArea::OnScroll(PointerEvent& event) {
    constexpr float Notch = 120;  ///< units to scroll per notch of the wheel
    StopRoutine(gliding);
    auto room = Room();
    // Turning the wheel also scrolls areas that can only move sideways.
    ScrollBy((room.y > 0 ? Vector2{0, event.scrolled.y} : Vector2{event.scrolled.y, 0}) * -Notch);
}

Routine ScrollArea::Glide(ScrollArea& area) {
    // Share of the speed that is left after one second, and the speed (units per second) at which gliding
    // ends.
    constexpr float KeptPerSecond = 0.1f, Slowest = 20;
    while (area.speed.Length() > Slowest) {
        co_yield NextFrame();
        auto delta = Clock::Current().UnscaledDelta();
        if (!area.Content()) co_return;
        if (!area.ScrollBy(area.speed * delta) && delta > 0) co_return;  // the end is reached
        area.speed = area.speed * std::pow(KeptPerSecond, delta);
    }
}

void ScrollArea::OnEnable() {
    resizes = Rectangle::Of(Owner()).Resized.Add(this, &ScrollArea::Keep);
    Keep();
}

void ScrollArea::OnDisable() {
    resizes.Disconnect();
    StopRoutine(gliding);
}

void RegisterScrollArea(TypeRegistry& types) { AddComponent<ScrollArea>(types, "Platform.ScrollArea"); }

}  // namespace platform
