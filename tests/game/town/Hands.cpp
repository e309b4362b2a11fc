#include "tests/game/town/Hands.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "game/base/FindWindow.h"
#include "game/base/Smoothing.h"
#include "game/demolition/TriggerInGameButton.h"
#include "game/shell/hud/GameplayWindow.h"
#include "game/world/controls/ButtonVehicle.h"
#include "game/world/controls/CameraManager.h"
#include "game/world/controls/GameInput.h"
#include "game/world/controls/SteeringWheel.h"
#include "game/world/people/Health.h"
#include "game/world/people/MMAModule.h"
#include "game/world/vehicles/CarController.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/vehicles/VehicleDriver.h"
#include "game/world/vehicles/VehicleHealth.h"
#include "game/world/vehicles/VehicleSync.h"
#include "game/world/weapons/Weapon.h"
#include "game/world/weapons/WeaponsController.h"
#include "platform/core/Clock.h"
#include "platform/core/Random.h"
#include "platform/navigation/Navigation.h"
#include "platform/physics/Body.h"
#include "platform/physics/Physics.h"
#include "platform/render/Camera.h"

namespace Game {
namespace {

GameInput& Controls() { return *GameInput::Ins->Get(); }

float Flat(const Vector3& way) { return std::hypot(way.x, way.z); }

/// The direction to a place, in degrees to the right of where the object looks.
float Bearing(const SceneObject& from, const Vector3& to) {
    auto way = from.Rotation().Inverse() * (to - from.Position());
    return std::atan2(way.x, way.z) / DegreesToRadians;
}

float Heading(const Vector3& way) { return std::atan2(way.x, way.z) / DegreesToRadians; }
float Turned(float degrees) { return std::remainder(degrees, 360.0f); }

LayerMask Traffic() {
    return LayerMask(1) << Layers::ByName("Vehicle") | LayerMask(1) << Layers::ByName("Vehicles");
}

SteeringWheel* Wheel() {
    auto window = FindWindow<GameplayWindow>();
    auto hud = window ? window->steeringWheelHUD.Get() : nullptr;
    return hud && hud->IsActive() ? hud->Find<SteeringWheel>() : nullptr;
}

/// Steers by the wheel and its lever on the screen, or by the keys.
void Hold(float turned, int gear, bool brakes) {
    Controls().ChangeBrakingForceInput(brakes ? 1 : 0);
    if (auto onScreen = Wheel()) {
        if (gear != 0 && (onScreen->currentGear == 0) == (gear > 0)) onScreen->ChangeGearButton();
        PointerEvent finger;
        auto isHeld = gear != 0;
        if (isHeld != onScreen->wheelBeingHeld) isHeld ? onScreen->Press(finger) : onScreen->Release(finger);
        onScreen->wheelAngle = turned * onScreen->maximumSteeringAngle;
        return;
    }
    Controls().ChangeGearInput(gear);
    Controls().ChangeIsSteeringWheelHold(gear != 0);
    Controls().ChangeSteerValue(turned);
}

}  // namespace

float Hands::Reaction() {
    static auto given = std::getenv("AUTOPILOT_REACTION");
    return given ? std::strtof(given, nullptr) : 0;
}

void Hands::Do(std::function<void()> action) {
    constexpr double Rounding = 0.01;
    auto now = Clock::Current().Time();
    decisions.push_back({now + Reaction() - Rounding, std::move(action)});
    while (!decisions.empty() && decisions.front().time <= now) {
        auto next = std::move(decisions.front().action);
        decisions.pop_front();
        next();
    }
}

/// A random error of at most `most`, which changes slowly.
float Hands::Tremble(float most) {
    if (Reaction() <= 0) return 0;
    tremor = std::clamp(tremor + Random::Current().Range(-0.4f, 0.4f), -1.0f, 1.0f);
    return most * tremor;
}

VehicleSync* Hands::Car() { return Player::Instance->Get()->playerInteraction->_myVehicle(); }

VehicleDriver* Hands::Machine() { return Player::Instance->Get()->playerInteraction->_myVehicleDriver(); }

SceneObject* Hands::Vehicle() {
    auto car = Car();
    auto machine = Machine();
    return car ? &car->Owner() : machine ? &machine->Owner() : nullptr;
}

Vector3 Hands::Place() {
    auto vehicle = Vehicle();
    return vehicle ? vehicle->Position() : Player::Instance->Get()->Owner().Position();
}

void Hands::LetGo() {
    Pull({});
    Aim(false);
    Controls().ChangeBeatInput(false);
    if (Vehicle()) Steer(0, 0, true);
}

std::string Hands::Around() {
    std::string names;
    for (auto near :
         Physics::Current().Within(Place() + Vector3{0, 1, 0}, Vehicle() ? 3.5f : 1, Layers::All)) {
        auto named = &near->Owner();
        while (named->Parent() && named->Parent()->Parent()) named = named->Parent();
        if (!Player::IsPlayer(near->Owner())) names += named->Name() + "/" + near->Owner().Name() + " ";
    }
    return names;
}

/// Whether he has moved less than half a metre within `seconds`, though he wants to go on. The time then
/// starts anew.
bool Hands::IsStuck(bool wantsOn, float seconds) {
    constexpr float Least = 0.5f;  // metres that count as progress
    standing = wantsOn ? standing + Interval : 0;
    if (Flat(Place() - stoodAt) > Least) {
        standing = 0;
        stoodAt = Place();
    }
    if (standing < seconds) return false;
    standing = 0;
    stuckHere = Flat(Place() - lastStuck) < 4 ? stuckHere + 1 : 1;
    ++timesStuck;
    lastStuck = Place();
    obstacle = Around();
    return true;
}

// On foot

void Hands::Pull(Vector2 stick) {
    if (IsClumsy() && !Vehicle()) HoldKeys(0, 0, false);
    Do([stick] { Controls().ChangelMoveInput(stick); });
}

void Hands::WalkTo(const Vector3& goal) {
    Aim(false);
    Controls().ChangeBeatInput(false);
    auto& self = Player::Instance->Get()->Owner();
    auto next = goal;
    if (auto& map = Navigation::Current().map) {
        // The way never crosses a fence.
        auto from = stood ? map->Walk(*stood, self.Position()) : WalkPoint{};
        if (!stood || (from.place - self.Position()).Length() > 1.5f)
            from = map->Nearest(self.Position()).value_or(WalkPoint{});
        stood = from;
        auto to = map->Nearest(goal);
        std::vector<Vector3> corners;
        if (from.area && to) map->FindWay(from, *to, corners);
        for (auto& corner : corners) {
            next = corner;
            if (Flat(corner - self.Position()) > 0.3f) break;
        }
        if (Flat(next - self.Position()) < 0.3f) next = goal;
    }
    if (IsStuck(true, 1.5f + 4 * Reaction())) {
        if (std::getenv("AUTOPILOT_TRACE"))
            std::printf("   stuck at %.2f %.2f on the way to %.2f %.2f\n", Place().x, Place().z, next.x,
                        next.z);
        // Each attempt leads further round the obstacle.
        sidestep = 0.8f * static_cast<float>(std::min(stuckHere, 6));
        side = -side;
    }
    // A player with slow reactions turns gently.
    auto haste = std::min(1.5f, 0.45f / std::max(Reaction(), 0.1f));
    auto angle = std::clamp(haste * Bearing(self, next) + Tremble(20), -78.0f, 78.0f) * DegreesToRadians;
    if ((sidestep -= Interval) > 0)
        angle = static_cast<float>(side * (60 + 15 * std::min(stuckHere, 6))) * DegreesToRadians;
    // Near the goal he slows down, or he would run past it.
    constexpr float Running = 6;  // m/s
    auto strength =
        std::clamp(Flat(goal - self.Position()) / (Running * std::max(Reaction(), 0.01f)), 0.25f, 1.0f);
    Pull(Vector2{std::sin(angle), std::cos(angle)} * strength);
}

/// Taps the button if the vehicle offers to let him in. Returns whether it did.
bool Hands::TapGetIn(ButtonVehicle* button) {
    if (!button || button->buttonState != ButtonVehicle::ButtonState::GetIn) return false;
    Pull({});
    button->OnClick();
    return true;
}

void Hands::GetIn(VehicleSync& car) {
    if (!TapGetIn(car.buttonVehicle.Get())) WalkTo(car._seats[0].EnterPoint->Position());
}

/// Gets in by the machine's pad, on which he has to wait, or by its button if something stands on the
/// pad.
void Hands::GetIn(const VehicleDriver& machine) {
    constexpr float OnIt = 0.8f, Beside = 8;
    auto pad = machine.Owner().FindBelow<TriggerInGameButton>();
    if (!pad) return;
    auto isBlocked = stuckHere > 0 && Flat(lastStuck - machine.Owner().Position()) < Beside;
    if (isBlocked && TapGetIn(machine.Owner().FindBelow<ButtonVehicle>())) return;
    Flat(pad->Owner().Position() - Place()) < OnIt ? LetGo() : WalkTo(pad->Owner().Position());
}

void Hands::GetOut() {
    Steer(0, 0, true);
    if (Vehicle()->Find<Body>()->Velocity().Length() < 1.5f) Controls().ChangeGetOUTInput(true);
}

// Fights

void Hands::Box(const Health& enemy) {
    auto& player = *Player::Instance->Get();
    auto isNear =
        (enemy.Owner().Position() - player.Owner().Position()).Length() < 0.9f * player.mmaModule->fightDist;
    if (!isNear) return WalkTo(enemy.Owner().Position());
    Pull({});
    Controls().ChangeBeatInput(true);
    if (IsClumsy()) MissHalfOfTheBlows();
}

void Hands::MissHalfOfTheBlows() {
    auto& fists = *Player::Instance->Get()->mmaModule;
    if (!std::exchange(hasSwung, fists.isHitting) && hasSwung && Random::Current().Unit() < 0.5f)
        fists.enemyToHit = nullptr;
}

void Hands::Handcuff(const SceneObject& thief) {
    WalkTo(thief.Position());
    if (Flat(thief.Position() - Place()) < 2.3f) Do([] { Controls().ChangeHandcuffInput(true); });
}

void Hands::Aim(bool value) {
    Controls().ChangelAimInput(value);
    if (!value) Controls().ChangeFullScreenLookInput({});
}

void Hands::Shoot(const SceneObject& target, float height, float range) {
    constexpr float Facing = 30;
    auto& self = Player::Instance->Get()->Owner();
    auto goal = target.Position() + Vector3{0, height, 0};
    auto eye = self.Position() + Vector3{0, 1.5f, 0};
    auto way = goal - eye;
    auto solid = LayerMask(1) << Layers::ByName("Default") | Traffic();
    auto isSeen = !Physics::Current().Cast({eye, Normalized(way), way.Length() - 0.7f}, solid);
    if (way.Length() > range || !isSeen) return WalkTo(target.Position());
    if (!Controls().aim && std::abs(Bearing(self, goal)) > Facing) return WalkTo(target.Position());
    // Seconds that he aims from one place, and that he then walks nearer.
    constexpr float Patience = 8, Steps = 1.5f;
    aiming = std::exchange(aimedAt, &target) == &target && aiming < Patience + Steps ? aiming + Interval : 0;
    if (aiming > Patience) return WalkTo(target.Position());
    Controls().ChangeBeatInput(false);
    Pull({});
    Aim(true);
    Look(goal);
    if (IsClumsy()) MissHalfOfTheShots();
}

/// Turns half of the shots in random directions.
void Hands::MissHalfOfTheShots() {
    constexpr float Anywhere = 25;  // degrees by which a shot may miss
    auto gun = Player::Instance->Get()->weaponsController->currentWeapon.Get();
    if (!gun) return;
    if (std::exchange(held, gun) != gun) spread = gun->BulletSpread;
    gun->BulletSpread = Random::Current().Unit() < 0.5f ? Anywhere : spread;
}

/// Turns the camera towards a place.
void Hands::Look(const Vector3& at) {
    auto camera = CameraManager::Ins->Get()->GetActiveCamera();
    if (!camera) return;
    auto ahead = camera->Owner().Rotation() * Vector3{0, 0, 1}, way = at - camera->Owner().Position();
    auto pitch = [](const Vector3& v) { return -std::atan2(v.y, Flat(v)) / DegreesToRadians; };
    constexpr float Fastest = 4;
    // He turns more slowly if he reacts late, or he would turn too far.
    auto hurry = 0.035f * std::min(1.0f, 0.2f / std::max(Reaction(), 0.01f));
    auto aside = Turned(Heading(way) - Heading(ahead)), down = pitch(way) - pitch(ahead);
    constexpr float Error = 2;  // degrees by which he aims wrong
    Vector2 by{std::clamp(hurry * (aside + Tremble(Error)), -Fastest, Fastest),
               std::clamp(hurry * (down + Tremble(Error)), -Fastest, Fastest)};
    Do([by] { Controls().ChangeFullScreenLookInput(by); });
}

// At the wheel

void Hands::Steer(float wheel, int gear, bool brakes) {
    constexpr float HandSpeed = 5;                      // per second: from one side to the other in 0.4 s
    if (auto machine = Machine(); machine && brakes) {  // machines have no brake but the opposite gear
        constexpr float Standing = 2;                   // km/h
        auto speed = machine->CurrentSpeed();
        gear = speed > Standing ? -1 : speed < -Standing ? 1 : 0;
    }
    if (IsClumsy()) return Do([=, this] { HoldKeys(wheel, gear, brakes); });
    steered = MoveTowards(steered, wheel, HandSpeed * Interval);
    Do([turned = steered, gear, brakes] { Hold(turned, gear, brakes); });
}

/// Taps the keys until the wheel has turned roughly as far as he wanted.
void Hands::HoldKeys(float wheel, int gear, bool brakes) {
    constexpr float Tap = 0.3f, Memory = 0.6f;
    auto hold = [](Key key, bool value) {
        auto& keys = Input::Current();
        if (keys.IsDown(key) != value) value ? keys.Press(key) : keys.Release(key);
    };
    auto onScreen = Wheel();
    owed = onScreen ? std::clamp(owed + wheel - onScreen->GetClampedValue(), -Memory, Memory) : 0;
    hold(Key::D, owed > Tap);
    hold(Key::A, owed < -Tap);
    hold(Key::W, gear > 0 && !brakes);
    hold(Key::S, gear < 0 && !brakes);
    hold(Key::Space, brakes);
}

/// Whether he is losing time at an obstacle, for example a lamp post or a wall from which he has to
/// reverse.
bool Hands::IsHeldUpByObstacle() {
    // Seconds: the time lost at an obstacle, and the shortest and longest time between two of them,
    // about four a minute.
    constexpr float Lost = 3, Soonest = 8, Latest = 16;
    if (!IsClumsy()) return false;
    untilObstacle -= Interval;
    if (untilObstacle > 0) return false;
    if (untilObstacle > -Interval) Vehicle()->Find<Body>()->SetVelocity({});
    if (untilObstacle < -Lost) untilObstacle = Random::Current().Range(Soonest, Latest);
    Steer(0, 0, true);
    return true;
}

/// The speed that the bends ahead allow, in m/s.
float Hands::SafeSpeed() const {
    constexpr float Grip = 7, Braking = 5, Ahead = 70;
    float safe = 100, metres = Flat(way[passed] - Place());
    for (auto i = passed; i + 2 < way.size() && metres < Ahead; ++i) {
        auto in = way[i + 1] - way[i], out = way[i + 2] - way[i + 1];
        auto bend = std::abs(Turned(Heading(out) - Heading(in))) * DegreesToRadians;
        auto length = std::min((Flat(in) + Flat(out)) / 2, 12.0f);
        metres += Flat(in);
        if (bend < 0.02f) continue;
        auto here = Grip * std::max(length / bend, 5.0f);
        safe = std::min(safe, std::sqrt(here + 2 * Braking * std::max(metres - 5, 0.0f)));
    }
    return safe;
}

/// Metres without an obstacle ahead, measured `aside` metres beside the middle of the car.
float Hands::FreeAhead(float aside, float most) const {
    constexpr float Bumper = 3, HalfWidth = 0.9f;
    auto& car = *Vehicle();
    auto from = car.ToWorld().Apply({aside, 0.8f, Bumper - std::abs(aside)});
    auto to = car.ToWorld().Apply({aside, 0.8f, Bumper + most});
    auto hit = Physics::Current().CastBall({from, Normalized(to - from), most}, HalfWidth, Traffic());
    return hit ? hit->distance : most;
}

/// Distance in metres from the part of the way that ends at this corner. Such parts are long on open
/// ground.
static float FromLeg(const std::vector<Vector3>& way, size_t corner, const Vector3& place) {
    if (corner == 0) return Flat(way[0] - place);
    auto leg = way[corner] - way[corner - 1], along = place - way[corner - 1];
    auto share = Dot(along, leg) / std::max(Dot(leg, leg), 0.01f);
    return Flat(along - leg * std::clamp(share, 0.0f, 1.0f));
}

/// Puts the car onto the road ahead. These tests are about missions, not about how he gets out of a
/// corner: a player who plays for the first time needs this help.
void Hands::CallTowTruck() {
    auto last = way.size() - 1;
    auto on = std::min(std::max(passed, roads->roadBegins), last);
    if (on == last) return;
    auto& car = *Vehicle();
    car.SetPosition(way[on] + Vector3{0, 0.3f, 0});
    car.SetRotation(Quaternion::LookAlong(way[on + 1] - way[on]));
}

/// Whether he moves to and fro without getting anywhere.
bool Hands::IsWedged() {
    constexpr float Least = 8, Patience = 8;  // metres, seconds
    wedged += Interval;
    if (Flat(Place() - wedgedAt) > Least) {
        wedged = 0;
        wedgedAt = Place();
    }
    if (wedged < Patience) return false;
    wedged = 0;
    return true;
}

void Hands::PushTo(const Vector3& goal) {
    way = {goal};
    wayTo = goal;
    passed = 0;
    DriveTo(goal, false, true);
}

void Hands::DriveTo(const Vector3& goal, bool stops, bool isRamming) {
    if (!Vehicle() || IsHeldUpByObstacle()) return;  // he was thrown out or is just getting out
    auto& car = *Vehicle();
    auto& body = *car.Find<Body>();
    auto speed = body.Velocity().Length();
    auto place = car.Position(), forward = car.Rotation() * Vector3{0, 0, 1};
    if (!roads) roads.emplace();
    auto isStraight = way.size() == 1;
    auto isLost = way.empty() || (!isStraight && FromLeg(way, passed, place) > 30);
    if (isLost || Flat(goal - wayTo) > 8) {
        way = roads->FindWay(place, forward, goal);
        if (isRamming || way.empty() || Flat(way.back() - goal) > 7)
            way.push_back(goal);  // otherwise he would drive past the goal
        wayTo = goal;
        passed = 0;
    }
    auto isInYard = passed < roads->roadBegins || passed + 2 >= roads->roadEnds;
    isInYard = isInYard && roads->roadEnds < way.size() && !isRamming;
    auto lookAhead = isInYard ? (Machine() ? 7.0f : 4.0f) : std::clamp(4 + 0.5f * speed, 5.0f, 20.0f);
    while (passed + 1 < way.size() && Flat(way[passed] - place) < lookAhead) ++passed;

    if (!IsClumsy() && IsWedged() && !isRamming) CallTowTruck();
    if (IsStuck(backing <= 0, 2)) {
        // Reverses further with each attempt.
        backing = 1.6f * static_cast<float>(IsClumsy() ? std::min(stuckHere, 3) : 1);
        way.clear();
        return;
    }
    auto aim = way[passed];
    auto allowed = 100.0f;
    auto sight = 6 + 1.5f * speed, free = FreeAhead(0, sight);
    // Passes the obstacle, preferably on the left, but not where he was stuck before.
    if (free < sight && !isRamming) {
        auto lane = stuckHere % 2 == 0 ? 3.5f : -3.5f;
        auto aside = FreeAhead(-lane, sight) > free + 2  ? -lane
                     : FreeAhead(lane, sight) > free + 2 ? lane
                                                         : 0.0f;
        aim = aim + car.Rotation() * Vector3{aside, 0, 0};
        if (aside == 0) allowed = std::sqrt(2 * 6 * std::max(free - 3, 0.5f));
    }
    auto soon = body.Velocity() * Reaction();  // where the car will be when his hands have reacted
    auto angle = Bearing(car, aim - soon) - body.Turning().y * Reaction() / DegreesToRadians;
    auto wheel = std::clamp(angle / 28, -1.0f, 1.0f);
    if ((backing -= Interval) > 0) return Steer(-std::copysign(1.0f, wheel), -1, false);
    if (std::abs(angle) > 110 && speed < 6 && backing < -1.5f) backing = 0.8f;  // makes a three-point turn
    auto isInCircle = Machine() && !isStraight && std::abs(angle) > 45 && Flat(aim - place) < 11;
    if (isInCircle && backing < -2) backing = 1.5f;  // otherwise a lorry would circle round the goal for ever
    auto safe = isRamming ? 100 : std::min(SafeSpeed(), allowed);
    if (isInYard) safe = std::min(safe, 5.0f);
    if (auto health = car.Find<VehicleHealth>(); health && !health->shouldRegenerateHealth)
        safe = std::min(safe, 11.0f);  // drives carefully: the car carries glass
    if (std::abs(angle) > 40) safe = std::min(safe, 7.0f);
    if (stops) safe = std::min(safe, std::sqrt(2 * 4 * std::max(Flat(goal - place) - 3, 1.0f)));
    Steer(wheel, 1, speed > safe + 1);
}

void Hands::DriveStraight(const Vector3& from, const Vector3& to) {
    constexpr float LookAhead = 12;
    if (!Car() || IsHeldUpByObstacle()) return;
    auto& car = Car()->Owner();
    if (IsStuck(backing <= 0, 2)) backing = 1.6f;
    if ((backing -= Interval) > 0) return Steer(0, -1, false);
    auto line = Normalized(Vector3{to.x - from.x, 0, to.z - from.z});
    auto gone = Dot(car.Position() - from, line);
    Steer(std::clamp(Bearing(car, from + line * (gone + LookAhead)) / 28, -1.0f, 1.0f), 1, false);
    way.clear();
}

}  // namespace Game
