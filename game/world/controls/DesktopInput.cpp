#include "game/world/controls/DesktopInput.h"

#include <algorithm>

#include "sdk/core/BackKeyHold.h"

namespace Game {
namespace {

bool IsPlaying() { return !Veltrane::UI::IsGameCovered() && !Veltrane::UI::IsTyping(); }

float Axis(Key less, Key more) {
    return static_cast<float>(DesktopInput::IsDown(more)) - static_cast<float>(DesktopInput::IsDown(less));
}

}  // namespace

bool DesktopInput::IsDown(Key key) { return Input::Current().IsDown(key) && IsPlaying(); }

bool DesktopInput::WentDown(Key key) { return Input::Current().WentDown(key) && IsPlaying(); }

Vector2 DesktopInput::Letters() { return {Axis(Key::A, Key::D), Axis(Key::S, Key::W)}; }

Vector2 DesktopInput::Arrows() { return {Axis(Key::Left, Key::Right), Axis(Key::Down, Key::Up)}; }

Vector2 DesktopInput::Direction() {
    auto both = Letters() + Arrows();
    return {std::clamp(both.x, -1.0f, 1.0f), std::clamp(both.y, -1.0f, 1.0f)};
}

Vector2 DesktopInput::Pointer() {
    auto& pointers = Input::Current().Pointers();
    return pointers.empty() ? Input::Current().MousePosition() : pointers[0].position;
}

bool DesktopInput::FiredOne() {
    auto& input = Input::Current();
    auto began = [](auto& pointer) { return pointer.phase == platform::Pointer::Phase::Began; };
    return (input.WentDown(Key::Control) || std::ranges::any_of(input.Pointers(), began)) && IsPlaying();
}

}  // namespace Game
