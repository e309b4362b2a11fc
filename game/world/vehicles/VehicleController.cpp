#include "game/world/vehicles/VehicleController.h"

#include <algorithm>
#include <cmath>

#include "game/base/Show.h"
#include "game/world/vehicles/RollOut.h"

namespace Game {

void VehicleController::Describe(TypeBuilder<VehicleController>& type) {
    type.Field<&VehicleController::motor>()
        .Field<&VehicleController::brake>()
        .Field<&VehicleController::lock>()
        .Field<&VehicleController::topSpeed>()
        .Field<&VehicleController::reverseSpeed>()
        .Field<&VehicleController::freeSlowing>()
        .Field<&VehicleController::turnsOnTheSpot>()
        .Field<&VehicleController::brakeLights>()
        .Field<&VehicleController::driveBackwardsLights>();
}

void VehicleController::OnStart() {
    body = Find<Body>();
    for (auto wheel : Owner().FindAllBelow<Wheel>()) {
        auto name = "wheel" + wheel->Owner().Name().substr(3);
        wheels.push_back({wheel, Owner().FindChild(name)});
    }
    std::ranges::stable_sort(wheels, std::greater(),
                             [](auto& each) { return each.wheel->Owner().LocalPosition().z; });
}

float VehicleController::Speed() const {
    return body ? Dot(body->Velocity(), Owner().Rotation() * Vector3{0, 0, 1}) : 0;
}

void VehicleController::OnStep() {
    // A vehicle that is faster than `Rolling` (m/s) brakes before it changes its direction. `EngineBrake`
    // (Nm) slows each wheel down while no pedal is pressed.
    constexpr float Rolling = 1, EngineBrake = 60;
    if (!body || body->IsKinematic()) return;
    auto isIdle = input.throttle == 0 && input.brakes == 0 && !(turnsOnTheSpot && input.steering != 0);
    if (isIdle && body->IsAsleep()) return ShowLights(false, false);
    auto speed = Speed(), kmh = std::abs(speed) * 3.6f;
    auto isReversing = input.brakes > 0 && input.throttle == 0 && speed < Rolling && !isHolding;
    auto pedal = isReversing ? -input.brakes : input.throttle;
    auto braking = isReversing ? 0 : input.brakes;
    if (input.throttle > 0 && speed < -Rolling) {
        pedal = 0;
        braking = input.throttle;
    }
    ShowLights(braking > 0, isReversing);
    auto top = isReversing ? reverseSpeed : topSpeed;
    // Share of its top speed that a machine on tracks loses at full steering. Otherwise its curves would be
    // too wide.
    constexpr float HeldBack = 0.55f;
    if (turnsOnTheSpot) top *= 1 - HeldBack * std::abs(input.steering);
    auto tooFast = turnsOnTheSpot ? std::clamp((kmh - top) / 10, 0.0f, 1.0f) : 0;
    // The engine is strong at the start, and weaker at speed.
    auto force = motor * (2 - std::min(kmh / 25, 1.0f)) * std::clamp((top - kmh) / 10, 0.0f, 1.0f);
    std::erase_if(wheels, [](auto& each) { return !each.wheel; });
    for (auto& [wheel, shown] : wheels) {
        wheel->motor = pedal * force;
        wheel->brake = braking > 0 ? braking * brake : pedal == 0 ? EngineBrake : tooFast * brake;
    }
    if (pedal == 0 && braking == 0) RollOut(*body, Owner().Rotation(), freeSlowing);
    if (turnsOnTheSpot) {
        TurnOnTheSpot();
    } else {
        Steer(kmh);
    }
}

void VehicleController::ShowLights(bool isBraking, bool isReversing) {
    SetActive(brakeLights, isBraking);
    SetActive(driveBackwardsLights, isReversing);
}

void VehicleController::Steer(float kmh) {
    constexpr float HandSpeed = 3.5f;  // largest change of `steering` per second
    auto most = HandSpeed * Clock::FixedStep();
    steering += std::clamp(input.steering - steering, -most, most);
    auto share = std::min(kmh / 100, 1.0f);
    auto degrees = lock * steering * (1 - 0.6f * share * share * (3 - 2 * share));
    if (wheels.size() < 4) return;
    auto place = [&](size_t i) { return wheels[i].wheel->Owner().LocalPosition(); };
    auto curve = std::tan(degrees * DegreesToRadians) / (place(0).z - place(wheels.size() - 1).z);
    // The inner wheel runs on a smaller circle, so it is turned further.
    for (size_t i = 0; i < 2; ++i) {
        auto base = place(0).z - place(wheels.size() - 1).z;
        wheels[i].wheel->steering = std::atan(base * curve / (1 - place(i).x * curve)) / DegreesToRadians;
    }
}

/// Turns a machine on tracks: one track runs ahead, the other back.
void VehicleController::TurnOnTheSpot() {
    constexpr float Quickness = 1;  // radians per second
    auto turning = body->Turning();
    auto wanted = input.steering * Quickness * (Speed() < -0.5f ? -1.0f : 1.0f);
    auto isGrounded = std::ranges::any_of(wheels, [](auto& each) { return each.wheel->IsGrounded(); });
    if (!isGrounded || (input.throttle == 0 && input.brakes == 0 && input.steering == 0)) return;
    body->SetTurning({turning.x, turning.y + (wanted - turning.y) * 0.2f, turning.z});
}

void VehicleController::OnLateFrame() {
    if (body && body->IsAsleep()) return;
    for (auto& [wheel, shown] : wheels) {
        if (!wheel || !shown) continue;
        auto look = wheel->Look();
        shown->SetPosition(look.position);
        shown->SetRotation(look.rotation);
    }
}

void RegisterVehicleController(TypeRegistry& types) {
    AddComponent<VehicleController>(types, "Game.VehicleController");
}

}  // namespace Game
