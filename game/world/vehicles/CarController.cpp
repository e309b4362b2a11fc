#include "game/world/vehicles/CarController.h"

#include <algorithm>
#include <cmath>

#include "game/base/AchievementTally.h"
#include "game/base/GameState.h"
#include "game/base/PlaceCopy.h"
#include "game/base/PlaySound.h"
#include "game/base/Show.h"
#include "game/base/Smoothing.h"
#include "game/money/UpgradeController.h"
#include "game/world/bots/CarAI.h"
#include "game/world/bots/CarHorn.h"
#include "game/world/city/City.h"
#include "game/world/controls/DesktopInput.h"
#include "game/world/controls/GameInput.h"
#include "game/world/people/Health.h"
#include "game/world/people/Player.h"
#include "game/world/vehicles/RollOut.h"
#include "game/world/vehicles/StartHold.h"
#include "game/world/vehicles/VehicleHealth.h"
#include "game/world/vehicles/VehicleSync.h"
#include "platform/audio/Audio.h"
#include "platform/physics/Wheel.h"
#include "platform/scene/World.h"

namespace Game {

namespace {

Static<AchievementTally> driven{{"driver", 10}};  // reports the driven distance every 10 metres

constexpr float ToKmh = 3.6f;
constexpr float EffectLength = 5;  // seconds until the effect of a splash or a hit is removed
constexpr Vector3 Up{0, 1, 0};

/// Degrees from one direction to another. Positive is clockwise for a viewer at whom the axis points.
float SignedAngle(const Vector3& from, const Vector3& to, const Vector3& axis) {
    auto lengths = from.Length() * to.Length();
    if (lengths < 1e-6f) return 0;
    auto angle = std::acos(std::clamp(Dot(from, to) / lengths, -1.0f, 1.0f)) / DegreesToRadians;
    return Dot(axis, Cross(from, to)) < 0 ? -angle : angle;
}

/// Turns a car in the air back onto its wheels. So it lands well, and doesn't stay on its roof.
void KeepUpright(Body& body, const Quaternion& rotation) {
    // `Quickness` is in radians per second. `Grasp` is the share by which the turning approaches that speed
    // in each physics step.
    constexpr float Quickness = 2.5f, Grasp = 0.15f;
    auto up = rotation * Up;
    auto axis = Cross(up, Up);
    if (up.y < 0) axis = axis.Length() > 0.1f ? Normalized(axis) : rotation * Vector3{0, 0, 1};
    auto turning = body.Turning();
    auto tumbling = Vector3{turning.x, 0, turning.z};
    body.SetTurning(turning + (axis * Quickness - tumbling) * Grasp);
}

}  // namespace

void DescribeType(TypeBuilder<EngineAudioOptions>& type) {
    type.Row("Simple", EngineAudioOptions::Simple).Row("FourChannel", EngineAudioOptions::FourChannel);
}

void CarController::Describe(TypeBuilder<CarController>& type) {
    using Car = CarController;
    type.Field<&Car::OnVehicleCollision>()
        .Field<&Car::OnStartDriving>()
        .Field<&Car::stopOnCollisionWithPlayer>()
        .Field<&Car::motorForce>()
        .Field<&Car::brakingForce>()
        .Field<&Car::maxSteerAngle>()
        .Field<&Car::steeringVelocityCurve>()
        .Field<&Car::wheelsCollider>()
        .Field<&Car::wheelsTransform>()
        .Field<&Car::maxSpeedKMH>()
        .Field<&Car::clampSpeed>()
        .Field<&Car::activateArcadeSteering>()
        .Field<&Car::targetDriftAngle>()
        .Field<&Car::steerAngleContribution>()
        .Field<&Car::maxDriftAssistForce>()
        .Field<&Car::intensityEsc>()
        .Field<&Car::brakeLights>()
        .Field<&Car::driveBackwardsLights>()
        .Field<&Car::policeLightBar>()
        .Field<&Car::forceShowPoliceLights>()
        .Field<&Car::hitEffect>()
        .Field<&Car::bloodEffect>()
        .Field<&Car::splashEffect>()
        .Field<&Car::CarHornID>()
        .Field<&Car::CarHornSoundTemplate>()
        .Field<&Car::engineSoundStyle>()
        .Field<&Car::lowAccelClip>()
        .Field<&Car::lowDecelClip>()
        .Field<&Car::highAccelClip>()
        .Field<&Car::highDecelClip>()
        .Field<&Car::pitchMultiplier>()
        .Field<&Car::lowPitchMin>()
        .Field<&Car::lowPitchMax>()
        .Field<&Car::highPitchMultiplier>()
        .Field<&Car::useDoppler>()
        .Field<&Car::dopplerLevel>()
        .Field<&Car::m_RevRangeBoundary>()
        .Field<&Car::Cameradistance>()
        .Field<&Car::Cameraheight>()
        .Field<&Car::CamerarotationDamping>()
        .Field<&Car::CameraheightDamping>()
        .Field<&Car::CamerazoomRatio>()
        .Field<&Car::CameradefaultFOV>()
        .Method("StopCar", &Car::StopCar)
        .Method("StartSound", &Car::StartSound)
        .Method("StopSound", &Car::StopSound)
        .Method("ApplyInput", &Car::ApplyInput)
        .Method("Revs", &Car::SetRevs)
        .Method("CmdSetBrakeLights", &Car::CmdSetBrakeLights)
        .Method("CmdSetReverseLights", &Car::CmdSetReverseLights)
        .Method("CmdHorn", &Car::CmdHorn)
        .Method("EscModule", &Car::EscModule);
}

void CarController::OnStart() {
    vehicleSync = Find<VehicleSync>();
    carAI = Find<CarAI>();
    rigidbody = Find<Body>();
    for (auto& wheel : wheelsCollider) {
        if (wheel) wheel->asideStiffness = 2;
    }
    lastPosition = Owner().Position();
    StartSound();
}

Routine CarController::CarControllerRoutine(CarController& car) {
    while (true) {
        co_yield Seconds(3);
        auto upgrades = UpgradeController::Instance->Get();
        auto level = upgrades ? upgrades->GetAvgUpgradeLevel(false) : 0;
        if (level > 10) car.maxSpeedKMH = std::max(car.maxSpeedKMH, 55 + 35 * std::min(level / 50, 1.0f));
    }
}

void CarController::ApplyInput(float horizontal, float vertical, float steerAngle, float breakForce,
                               float braking) {
    horizontalInput = horizontal;
    verticalInput = vertical;
    currentSteerAngle = steerAngle;
    currentbreakForce = breakForce;
    brakingForceInput = braking;
}

void CarController::Hold() {
    ApplyInput(0, 0, 0, brakingForce, 1);
    activeSlowdown = false;
}

void CarController::StopCar(bool value) {
    stopCar = increaseCarDrag = value;
    if (value) {
        StopSound();
    } else {
        StartSound();
    }
}

// Controls, lights and effects, updated in each frame

void CarController::OnFrame() {
    if (!rigidbody) return;
    ShowLights();
    if (IsIdle()) return;
    if (isControlledByCarAi) {
        increaseCarDrag = activeSlowdown = false;
        areBrakeLightsOn = brakingForceInput > 0 && !areReverseLightsOn;
        SetDrag();
        currentSpeed = rigidbody->Velocity().Length() * ToKmh;
        engine.EnableSounds(!GameState::IsGamePaused);
    } else {
        GetInput();
        engine.Run(currentSpeed, m_RevRangeBoundary);
        FollowDriver();
    }
    Splash();
    if (canDrive) {
        currentSpeed = rigidbody->Velocity().Length() * ToKmh;
        if (clampSpeed) ClampSpeed();
    }
    if (verticalInput > 0) OnStartDriving.Run();
    engine.UpdateSound(*this);
    if (vehicleSync && vehicleSync->isPlayerInside())
        driven->Add((Owner().Position() - lastPosition).Length());
    lastPosition = Owner().Position();
}

void CarController::GetInput() {
    auto input = GameInput::Ins->Get();
    if (!canDrive || !input) return;
    increaseCarDrag = false;
    horizontalInput = input->steerValue;
    verticalInput = input->gear > 0 ? 1 : -0.7f;
    activeSlowdown = false;
    if (!input->isSteeringWheelHold) {
        verticalInput = 0;
        activeSlowdown = input->brakingForceInput == 0 && input->steerValue == 0;
    }
    if (!activeSlowdown) {
        brakingForceInput = input->brakingForceInput;
        auto ahead = Dot(Owner().Rotation() * Vector3{0, 0, 1}, rigidbody->Velocity());
        auto isAgainst = (ahead > 0 && verticalInput < 0) || (ahead < 0 && verticalInput > 0);
        if (isAgainst && rigidbody->Velocity().Length() > 1) brakingForceInput = 1;
    }
    if (GameState::AreResultsShown) horizontalInput = 0;
    if (GameState::AreResultsShown || StartHold::IsAnyTaken()) {
        verticalInput = 0;
        brakingForceInput = 1;
        activeSlowdown = false;
    }
    auto isBraking = !activeSlowdown && brakingForceInput > 0;
    areBrakeLightsOn = (isBraking || DesktopInput::IsDown(Key::S)) && !areReverseLightsOn;
}

bool CarController::HasDriver() const {
    return vehicleSync && std::ranges::any_of(vehicleSync->_seats, [](const Seat& seat) {
               return seat.DriverSeat && seat.Player();
           });
}

/// Whether the car is parked with its engine off, and nothing moves it.
bool CarController::IsIdle() const {
    return rigidbody->IsAsleep() && !canDrive && !isControlledByCarAi && !engine.IsHeard() && !HasDriver();
}

void CarController::SetDrag() {
    rigidbody->drag = increaseCarDrag ? 0.5f : 0;
    rigidbody->turnDrag = increaseCarDrag ? 0.5f : 0.05f;
}

/// Parks the car when its driver's seat is empty. A car without a driver's seat is never parked.
void CarController::FollowDriver() {
    constexpr float Rolling = 3;  // m/s; below this speed, the handbrake stops a car without a driver
    SetDrag();
    if (!vehicleSync || std::ranges::none_of(vehicleSync->_seats, &Seat::DriverSeat)) return;
    auto hasDriver = HasDriver();
    if (!hasDriver) {
        verticalInput = currentSpeed = 0;
        areBrakeLightsOn = areReverseLightsOn = false;  // or they would still be on for the next driver
        increaseCarDrag = true;
        // A car that is left at speed rolls on and slows down gently. Then the handbrake holds it, also on
        // slopes.
        activeSlowdown = rigidbody->Velocity().Length() > Rolling;
        brakingForceInput = 1;
    }
    engine.EnableSounds(hasDriver && !GameState::IsPlayerAway);
}

void CarController::ClampSpeed() {
    // In water that is `Deep` metres deep, the car reaches `InWater` km/h at most. That is fast enough to
    // drive out of the water up a slipway.
    constexpr float Deep = 0.3f, InWater = 15;
    auto& map = CityMap::Current();
    auto depth = map.bed < map.water ? map.water - Owner().Position().y : 0;
    auto velocity = rigidbody->Velocity();
    auto most = Mix(maxSpeedKMH, std::min(InWater, maxSpeedKMH), Share(depth / Deep)) / ToKmh;
    if (velocity.Length() > most) rigidbody->SetVelocity(Normalized(velocity) * most);
}

/// Makes a splash when the car gets into water, but not while it drives on there.
void CarController::Splash() {
    // A splash needs water that is at least `Deep` metres deep. Its volume grows with the speed, from
    // `Softest` up to 1 at `Fast` (m/s).
    constexpr float Deep = 0.2f, Fast = 12, Softest = 0.3f;
    auto place = Owner().Position();
    auto surface = City::WaterAt(place);
    auto depth = CityMap::Current().bed < surface ? surface - place.y : 0;
    if (depth <= 0) isInWater = false;
    if (depth < Deep || std::exchange(isInWater, true)) return;
    PlaySound("splash", &Owner(), std::max(Softest, Share(rigidbody->Velocity().Length() / Fast)));
    PlaceCopy(splashEffect, {place.x, surface, place.z}, {}, EffectLength);
}

void CarController::ShowLights() {
    // m/s; a slower car counts as standing: even then, it trembles on its springs.
    constexpr float Standing = 0.3f;
    auto way = rigidbody->Velocity();
    auto ahead = way.Length() > Standing ? Dot(Owner().Rotation() * Vector3{0, 0, 1}, Normalized(way)) : 1;
    auto isDriven = canDrive || isControlledByCarAi;
    if (isDriven && ahead > 0.5f) areReverseLightsOn = false;
    if (isDriven && ahead < -0.5f) {
        areReverseLightsOn = true;
        areBrakeLightsOn = false;
    }
    SetActive(brakeLights, areBrakeLightsOn && HasDriver());
    SetActive(driveBackwardsLights, areReverseLightsOn && HasDriver());
    SetActive(policeLightBar, forceShowPoliceLights || (vehicleSync && vehicleSync->isPlayerInside()));
}

void CarController::OnLateFrame() {
    if (rigidbody && rigidbody->IsAsleep() && !canDrive) return;
    for (size_t i = 0; i < std::min(wheelsCollider.size(), wheelsTransform.size()); ++i) {
        if (!wheelsCollider[i] || !wheelsTransform[i]) continue;
        auto shown = wheelsCollider[i]->Look();
        wheelsTransform[i]->SetPosition(shown.position);
        wheelsTransform[i]->SetRotation(shown.rotation);
    }
}

// Motor and steering, updated in each physics step

void CarController::OnStep() {
    if (!rigidbody) return;
    auto hangs = [](auto& wheel) { return wheel && !wheel->IsGrounded(); };
    if (canDrive && std::ranges::count_if(wheelsCollider, hangs) > 2)
        KeepUpright(*rigidbody, Owner().Rotation());
    if (rigidbody->IsAsleep() && verticalInput == 0 && !canDrive) return;
    HandleMotor();
    HandleSteering();
}

void CarController::HandleMotor() {
    constexpr float FreeWheelSlowing = 5;  // m/s² by which the car slows down while no pedal is pressed
    auto boost = 2 - std::min(std::abs(currentSpeed) / 25, 1.0f);
    auto fade = currentSpeed >= 25 ? 1 - 0.5f * std::min((currentSpeed - 25) / 100, 1.0f) : 1;
    calTorque = stopCar ? 0 : verticalInput * motorForce * fade * boost;
    currentbreakForce = stopCar ? brakingForce : activeSlowdown ? 300 : brakingForce * brakingForceInput;
    for (auto& wheel : wheelsCollider) {
        if (!wheel) continue;
        wheel->motor = calTorque;
        wheel->brake = currentbreakForce;
    }
    auto isFree = canDrive && verticalInput == 0 && (activeSlowdown || brakingForceInput == 0);
    if (isFree) RollOut(*rigidbody, Owner().Rotation(), FreeWheelSlowing);
    if (!isControlledByCarAi || activateArcadeSteering) ArcadeSteeringModule();
}

/// Turns the car further than its tyres would, and keeps it in a drift that looks good.
void CarController::ArcadeSteeringModule() {
    constexpr float Gravity = -9.81f;
    auto LocalForwardVelocity = (Owner().Rotation().Inverse() * rigidbody->Velocity()).z;
    auto isGrounded = wheelsCollider.size() >= 4 && std::ranges::all_of(wheelsCollider, [](auto& wheel) {
                          return wheel && wheel->IsGrounded();
                      });
    if (!isGrounded || LocalForwardVelocity < 1) return;
    auto help =
        horizontalInput * rigidbody->Mass() * Gravity * -0.4f * std::min(LocalForwardVelocity / 5, 1.0f);
    rigidbody->Twist({0, help, 0}, PushKind::Force);

    auto rotation = Owner().Rotation();
    auto angle = SignedAngle(rigidbody->Velocity(), rotation * Vector3{0, 0, 1}, rotation * Up);
    angle = std::clamp(angle, -90.0f, 90.0f);
    auto error = std::abs(angle) - std::abs(targetDriftAngle + horizontalInput * steerAngleContribution);
    auto correction = std::clamp(error + (error - _prevDriftError) / Clock::FixedStep(), 0.0f, 90.0f);
    auto force = std::copysign(correction, angle) * maxDriftAssistForce * Share(LocalForwardVelocity / 3);
    auto rear = (wheelsCollider[2]->Owner().Position() + wheelsCollider[3]->Owner().Position()) * 0.5f;
    rigidbody->Push(rotation * Vector3{force, 0, 0}, PushKind::Force, rear);
    _prevDriftError = error;
}

void CarController::HandleSteering() {
    currentSteerAngle = maxSteerAngle * steeringVelocityCurve.At(currentSpeed) * horizontalInput;
    if (wheelsCollider.size() < 4 ||
        !std::ranges::all_of(wheelsCollider, [](auto& wheel) { return !!wheel; }))
        return;
    auto place = [&](size_t i) { return wheelsCollider[i]->Owner().LocalPosition(); };
    auto x = std::abs(place(0).x - place(1).x);
    auto z = std::abs(place(0).z - place(2).z);
    auto r = std::abs(z / std::tan(currentSteerAngle * DegreesToRadians));
    auto side = currentSteerAngle >= 0 ? 1.0f : -1.0f;
    auto a1 = side * std::atan(z / (r - x / 2)) / DegreesToRadians;
    auto a2 = side * std::atan(z / (r + x / 2)) / DegreesToRadians;
    auto inner = side > 0 ? 1u : 0u;  // the wheel on the smaller circle
    wheelsCollider[inner]->steering = a1;
    wheelsCollider[1 - inner]->steering = a2;
}

void CarController::EscModule() {
    if (!rigidbody) return;
    auto rotation = Owner().Rotation();
    auto aside = SignedAngle(rigidbody->Velocity(), rotation * Vector3{0, 0, 1}, rotation * Up);
    auto angleEsc = aside - 0.5f * currentSteerAngle;
    if (std::abs(angleEsc) < 4) return;
    for (auto& wheel : wheelsCollider) {
        if (!wheel) continue;
        auto isRight = wheel->Owner().LocalPosition().x >= 0;
        wheel->brake += intensityEsc * 50 * (isRight ? -angleEsc : angleEsc);
    }
}

// Crashes

void CarController::OnHit(const Hit& hit) {
    constexpr float Hard = 10, Loudest = 15;  // m/s from which a crash does damage, and is loudest
    constexpr int Fast = 11;                  // km/h from which it hurts somebody on foot
    if (!hit.other || hit.pointCount == 0) return;
    auto& other = hit.other->Owner();
    auto person = other.FindUpward<Health>();
    // Ignore the limbs of somebody who has already been run over.
    if (person && &person->Owner() != &other) return;
    if (other.Layer() == Layers::ByName("Loose")) return;  // this is no crash: the loose thing flies away
    auto now = World().Time().Time();
    // Ignore a second touch in the same crash: the car's front has two colliders.
    if (&other == crashedInto.Get() && now < crashEnds) return;
    auto& point = hit.points[0];
    if (stopOnCollisionWithPlayer && Player::IsPlayer(other)) stopCar = true;
    if (other.Layer() != Layers::ByName("Player")) {
        SpawnHitEffect(point.place, FromUpTo(point.normal));
        demageCount = hit.speed.Length() > Hard ? static_cast<int>(hit.speed.Length()) : 0;
        if (demageCount > 0) {
            constexpr double Crash = 0.1;  // seconds in which all touches belong to the same crash
            crashedInto = &other;
            crashEnds = now + Crash;
            OnVehicleCollision.Run();
        }
        if (other.Layer() == Layers::ByName("Bot")) demageCount = 1;
        auto health = other.Tag() == "Bullet" ? nullptr : Owner().FindUpward<VehicleHealth>();
        if (health) {
            health->TakeDamage(demageCount, vehicleSync && vehicleSync->isPlayerInside(), false,
                               Share(std::abs(Dot(hit.speed, point.normal)) / Loudest));
        }
    }
    if (other.Tag() != "Player") return;
    auto harm = static_cast<int>(currentSpeed);
    if (harm < Fast) return;
    OnVehicleCollision.Run();
    SpawnBloodEffect(point.place, FromUpTo(point.normal));
    auto victim = canDrive ? other.Find<Health>() : nullptr;
    if (victim)
        victim->TakeDamage(static_cast<float>(harm), AttackType::Car, {},
                           vehicleSync && vehicleSync->isPlayerInside());
}

void CarController::SpawnHitEffect(const Vector3& position, const Quaternion& rotation) {
    PlaceCopy(hitEffect, position, rotation, EffectLength);
}
void CarController::SpawnBloodEffect(const Vector3& position, const Quaternion& rotation) {
    PlaceCopy(bloodEffect, position, rotation, EffectLength);
}

void CarController::CmdHorn(int hornID, const Vector3& position, const Quaternion& rotation,
                            const std::string& carServerObjectName) {
    auto horn = PlaceCopy(CarHornSoundTemplate, position, rotation);
    auto sound = horn ? horn->Find<CarHorn>() : nullptr;
    if (sound) sound->PlayCarHorn(hornID, position, carServerObjectName);
}

void RegisterCarController(TypeRegistry& types) {
    AddComponent<Vehicle>(types, "Game.Vehicle");
    AddComponent<CarController, Vehicle>(types, "Game.CarController");
}

}  // namespace Game
