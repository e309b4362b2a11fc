#include "platform/input/Input.h"

#include <algorithm>

namespace platform {

void Input::SetClipboardText(std::string text) {
    clipboard = std::move(text);
    ClipboardChanged.Raise(clipboard);
}

void Input::Press(Key key, bool isRepeat) {
    if (!isRepeat && !held[Index(key)]) keyMoves.push_back({key, true});
    held[Index(key)] = true;
    nextKeyEvents.push_back({key, "", held[Index(Key::Shift)], held[Index(Key::Control)], isRepeat});
}

void Input::Release(Key key) {
    if (held[Index(key)]) keyMoves.push_back({key, false});
    held[Index(key)] = false;
}

void Input::Type(std::string text) {
    nextKeyEvents.push_back(
        {Key::None, std::move(text), held[Index(Key::Shift)], held[Index(Key::Control)], false});
}

void Input::PointerDown(Vector2 position, int id) {
    movements.push_back({PointerMovement::Kind::Down, id, position});
}
void Input::PointerMove(Vector2 position, int id) {
    movements.push_back({PointerMovement::Kind::Move, id, position});
}
void Input::PointerUp(Vector2 position, int id) {
    movements.push_back({PointerMovement::Kind::Up, id, position});
}
void Input::PointerCancel(int id) { movements.push_back({PointerMovement::Kind::Cancel, id, {}}); }
void Input::Scroll(Vector2 amount) { nextScrolled = nextScrolled + amount; }

void Input::BeginFrame() {
    TakeKeys();
    TakePointers();
    keyEvents.swap(nextKeyEvents);
    nextKeyEvents.clear();
    scrolled = std::exchange(nextScrolled, {});
}

void Input::TakeKeys() {
    wentDown.reset();
    wentUp.reset();
    std::erase_if(keyMoves, [this](KeyMove move) {
        auto key = Index(move.key);
        if (wentDown[key] || wentUp[key]) return false;  // only one change per frame: keep it for the next
        down[key] = move.isDown;
        (move.isDown ? wentDown : wentUp)[key] = true;
        return true;
    });
}

void Input::TakePointers() {
    using Phase = Pointer::Phase;
    std::erase_if(pointers, [](auto& pointer) { return pointer.phase >= Phase::Ended; });
    for (auto& pointer : pointers) {
        pointer.phase = Phase::Resting;
        pointer.moved = {};
    }
    auto before = mouse;
    std::erase_if(movements, [this](auto& movement) { return Take(movement); });
    mouseMoved = mouse - before;
}

/// Returns false if the movement has to wait for the next frame.
bool Input::Take(const PointerMovement& movement) {
    using Kind = PointerMovement::Kind;
    using Phase = Pointer::Phase;
    auto pointer = FindPointer(movement.id);
    auto hasTurned = pointer && pointer->phase != Phase::Moved && pointer->phase != Phase::Resting;
    if (hasTurned) return false;

    if (movement.id == Pointer::MouseId && movement.kind != Kind::Cancel) mouse = movement.position;
    if (movement.kind == Kind::Down) {
        if (!pointer) {
            pointers.push_back({movement.id, movement.position, {}, Phase::Began});
            return true;
        }
        pointer->phase = Phase::Cancelled;  // pressed again without a release, so the release event got lost
        return false;
    }
    if (!pointer) return true;
    if (movement.kind == Kind::Cancel) {
        pointer->phase = Phase::Cancelled;
        return true;
    }
    pointer->moved = pointer->moved + (movement.position - pointer->position);
    pointer->position = movement.position;
    pointer->phase = movement.kind == Kind::Up ? Phase::Ended : Phase::Moved;
    return true;
}

Pointer* Input::FindPointer(int id) {
    auto found =
        std::find_if(pointers.begin(), pointers.end(), [&](auto& pointer) { return pointer.id == id; });
    return found == pointers.end() ? nullptr : &*found;
}

}  // namespace platform
