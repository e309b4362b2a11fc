#include "game/world/city/FlyingCamera.h"

#include <algorithm>

#include "platform/core/Clock.h"
#include "platform/input/Input.h"
#include "platform/scene/World.h"
#include "sdk/core/BackKeyHold.h"

namespace Game {

void FlyingCamera::Describe(TypeBuilder<FlyingCamera>& type) { type.Field<&FlyingCamera::speed>(); }

void FlyingCamera::OnFrame() {
    if (Veltrane::UI::IsGameCovered()) return;
    // `Turning` is in degrees per second, `Steepest` in degrees. `Faster` is the factor for the speed while
    // Shift is down.
    constexpr float Turning = 75, Steepest = 85, Faster = 5;
    auto& input = Input::Current();
    auto axis = [&](Key less, Key more) {
        return static_cast<float>(input.IsDown(more)) - static_cast<float>(input.IsDown(less));
    };
    auto delta = Clock::Current().UnscaledDelta();
    auto turn = Owner().LocalEuler();
    turn.y += axis(Key::Left, Key::Right) * Turning * delta;
    auto pitch = std::remainder(turn.x, 360.0f) + axis(Key::W, Key::S) * Turning * delta;
    turn.x = std::clamp(pitch, -Steepest, Steepest);
    Owner().SetLocalEuler(turn);

    auto way = Quaternion::FromEuler({0, turn.y, 0}) * Vector3{0, 0, axis(Key::Down, Key::Up)};
    way.y = axis(Key::PageDown, Key::PageUp);
    auto pace = speed * (input.IsDown(Key::Shift) ? Faster : 1) * delta;
    Owner().SetPosition(Owner().Position() + way * pace);
}

void RegisterFlyingCamera(TypeRegistry& types) { AddComponent<FlyingCamera>(types, "Game.FlyingCamera"); }

}  // namespace Game
