#include "game/world/vehicles/Bumper.h"

#include <algorithm>
#include <cmath>
#include <ranges>

#include "game/world/city/City.h"
#include "game/world/people/Health.h"
#include "game/world/vehicles/VehicleStats.h"
#include "platform/physics/Physics.h"
#include "platform/physics/Wheel.h"
#include "platform/scene/World.h"

namespace Game {
namespace {

/// Whether the vehicle hit the thing from above, as when it lands on the ground or scrapes over a kerb.
bool IsFloor(const Hit& hit) {
    constexpr float Flat = 0.7f;  // upward part of a surface's normal
    return std::ranges::all_of(hit.Points(), [](auto& point) { return point.normal.y > Flat; });
}

bool IsLong(const Collider& thing) {
    constexpr float Long = 1.5f;  // metres; vehicles would get stuck on longer things that lie on the ground
    return std::max({thing.size.x, thing.size.y, thing.size.z}) > Long;
}

constexpr float ToStraighten = 0.6f;  // seconds for returning to the old direction after glancing off
/// At full speed, a vehicle knocks things over as if it were heavier by this factor. It is small, because
/// even the fastest car must not hit as hard as an excavator.
constexpr float AtFullSpeed = 1.6f;
constexpr float Low = 0.25f;  // metres: vehicles get over anything lower

Vector3 Level(const Vector3& way) { return {way.x, 0, way.z}; }

}  // namespace

void Bumper::OnCreate() {
    body = Find<Body>();
    auto& physics = Physics::Current();
    auto fallen = Layers::ByName("Fallen"), own = Owner().Layer();
    if (physics.DoLayersTouch(fallen, own)) physics.SetLayersTouch(fallen, own, false);
}

/// The vehicle's mass in kilograms, increased by the speed of the impact.
float Bumper::Weight(const Hit& hit) const {
    constexpr float Slow = 6;  // m/s; a slower impact adds nothing
    auto speed = hit.pointCount > 0 ? std::abs(Dot(body->VelocityBefore(), hit.points[0].normal)) : 0;
    return body->Mass() * std::clamp(speed / Slow, 1.0f, AtFullSpeed);
}

void Bumper::OnHit(const Hit& hit) {
    // Shares of its speed that the vehicle keeps when it knocks something over: `KeptIfEasy` if its mass
    // alone is enough for that, `KeptIfHard` if it also needs its speed.
    constexpr float KeptIfEasy = 0.9f, KeptIfHard = 0.7f;
    if (!body || !hit.other) return;
    auto city = City::Ins->Get();
    auto isEasy = city && city->PushOver(hit.other->Owner(), body->Mass());
    if (isEasy || (city && city->PushOver(hit.other->Owner(), Weight(hit)))) {
        body->SetVelocity(body->VelocityBefore() * (isEasy ? KeptIfEasy : KeptIfHard));
        // Reduce the spin: the impact has turned the vehicle as if the thing were a wall.
        body->SetTurning(body->Turning() * 0.3f);
        StartRoutine(LetThrough(&hit.other->Owner()));
    } else if (hit.other->Owner().Layer() == Layers::ByName("Loose") && IsLong(*hit.other)) {
        StartRoutine(LetThrough(&hit.other->Owner()));
    } else if (!hit.other->AttachedTo() && !IsFloor(hit) && !hit.other->Owner().Find<Health>()) {
        GlanceOff(hit);
    }
}

/// Lets vehicles pass through a thing that broke off, after a moment. Otherwise a car would push it along the
/// whole street, or get stuck on it at the next kerb.
Routine Bumper::LetThrough(WeakRef<SceneObject> fallen) {
    co_yield Seconds(0.3f);  // wait until the impact has made the thing fly
    auto body = fallen ? fallen->FindUpward<Body>() : nullptr;
    if (!body) co_return;
    for (auto part : body->Owner().FindAllBelow<Collider>(true)) {
        if (part->Owner().Layer() == Layers::ByName("Loose"))
            part->Owner().SetLayer(Layers::ByName("Fallen"));
    }
}

/// Turns the vehicle's movement aside when only one of its corners has hit something. Otherwise the grip of
/// the tyres would hold it there.
void Bumper::GlanceOff(const Hit& hit) {
    // When and how the vehicle glances off:
    //
    //     Fast     m/s; a slower vehicle doesn't glance off
    //     Front    share of its width; it doesn't glance off if it was hit nearer to its middle
    //     Little   its movement turns aside if less than this share of its speed is left
    //     Aside    degrees by which its movement turns aside
    //     Kept     share of its old speed that it has after that
    //     Corner   metres after which it turns back to its old direction
    constexpr float Front = 0.25f, Little = 0.7f, Kept = 0.8f;
    constexpr float Aside = 34, Corner = 1, Fast = 3;
    auto middle = Front * hit.mine->size.x;
    auto toOwn = Owner().Rotation().Inverse();
    auto sideOf = [&](auto& point) { return (toOwn * (point.place - Owner().Position())).x; };
    auto [left, right] = std::ranges::minmax(hit.Points() | std::views::transform(sideOf));
    auto away = left > middle ? -1.0f : right < -middle ? 1.0f : 0.0f;
    auto before = toOwn * body->VelocityBefore(), now = toOwn * body->Velocity();
    if (away == 0 || std::abs(before.z) < Fast) return;
    body->SetTurning({});  // or the vehicle would spin
    if (now.z / before.z < Little) {
        auto turn = Quaternion::AngleAxis(std::copysign(Aside, before.z) * away, {0, 1, 0});
        body->SetVelocity(Owner().Rotation() * (turn * before) * Kept);
    }
    StopRoutine(passing);
    auto time = World().Time().Time();
    if (time < returnsUntil) return;  // a second hit so soon means a wall: drive along it
    directionBefore = Normalized(Level(body->VelocityBefore()));
    auto past = Corner / (std::abs(before.z) * Kept);
    returnsUntil = time + past + ToStraighten;
    passing = StartRoutine(GoOnAsBefore(*this, past));
}

/// Turns the vehicle back to its old direction once it has passed the thing that it glanced off, `after`
/// seconds later. Ends when the vehicle touches something again, as at a wall, or when its driver steers.
Routine Bumper::GoOnAsBefore(Bumper& self, float after) {
    constexpr float Quickness = 6;  // radians per second for each radian that is left to turn
    co_yield Seconds(after);
    auto now = [&self] { return self.World().Time().Time(); };
    for (auto since = now(); now() < self.returnsUntil && self.touchedAt <= since && self.Steered() == 0;) {
        auto velocity = Level(self.body->Velocity());
        auto ahead = Level(self.Owner().Rotation() * Vector3{0, 0, 1});
        if (Dot(ahead, self.directionBefore) < 0) ahead = ahead * -1;  // the vehicle reverses
        self.body->SetTurning(
            {0, Quickness * (ahead.z * self.directionBefore.x - ahead.x * self.directionBefore.z), 0});
        auto next = self.directionBefore * velocity.Length();
        self.body->SetVelocity({next.x, self.body->Velocity().y, next.z});
        co_yield NextFrame();
    }
}

/// The sum of all wheels' steering angles in degrees. 0 when the driver doesn't steer.
float Bumper::Steered() const {
    float steered = 0;
    for (auto wheel : body->Wheels()) steered += wheel->steering;
    return steered;
}

float Bumper::DrivingDirection() const {
    auto motor = body && !body->Wheels().empty() ? body->Wheels().front()->motor : 0;
    return motor == 0 ? 0 : std::copysign(1.0f, motor);
}

/// The direction in which the vehicle pushes against something that holds it: 1 ahead, -1 back. 0 while it
/// moves or brakes, or while its driver doesn't accelerate.
float Bumper::Push() const {
    constexpr float Slow = 1;  // m/s; nothing holds a vehicle that is faster
    auto direction = DrivingDirection();
    if (direction == 0 || body->Wheels().front()->brake > 0) return 0;
    return std::abs(Dot(body->Velocity(), Owner().Rotation() * Vector3{0, 0, 1})) > Slow ? 0 : direction;
}

void Bumper::OnTouching(Collider& other) {
    // How long the vehicle has to push, in seconds:
    //
    //     ForPeople   until a person falls over
    //     ToSlide     until the vehicle slides past an obstacle
    //     ForThings   until the vehicle can pass through a loose thing
    //
    // If it hasn't pushed for `Pause` seconds, this time starts again.
    constexpr double Pause = 0.1, ForPeople = 0.15, ToSlide = 0.25, ForThings = 0.5;
    // If the vehicle hasn't pushed for `Rest` seconds, or has moved by more than `Away` metres, it counts as
    // newly stuck: SlidePast() then tries again for a while before the vehicle backs off.
    constexpr double Rest = 2;
    constexpr float Away = 1;
    auto now = touchedAt = World().Time().Time();
    auto push = Push();
    if (push == 0) return;
    if (now > heldUntil) heldSince = now;
    heldUntil = now + Pause;
    auto place = Level(Owner().Position());
    if (now > stuckUntil || (place - stuckAt).Length() > Away) {
        stuckAt = place;
        stuckSince = now;
    }
    stuckUntil = now + Rest;
    auto held = now - heldSince;
    auto person = held > ForPeople ? other.Owner().Find<Health>() : nullptr;
    if (person) return person->GiveWay();
    if (held < ToSlide) return;
    auto city = City::Ins->Get();
    if (city && city->PushOver(other.Owner(), body->Mass() * AtFullSpeed)) {
        StartRoutine(LetThrough(&other.Owner()));
    } else if (!sliding.IsRunning() && !MeansToBreak(other)) {
        sliding = StartRoutine(SlidePast(*this));
    }
    if (held < ForThings) return;
    auto thing = other.AttachedTo();
    auto layer = other.Owner().Layer();
    if (!thing || thing->IsKinematic() ||
        (layer != Layers::ByName("Loose") && layer != Layers::ByName("Demolition")))
        return;
    for (auto own : body->Colliders()) Physics::Current().Ignore(*own, other);
}

/// Whether the driver pushes a demolition machine against a house to break it. If he steers, he wants to get
/// past the house instead.
bool Bumper::MeansToBreak(const Collider& other) const {
    auto machine = Find<VehicleStats>();
    return machine && machine->isDemolitionVehicle && Steered() == 0 &&
           other.Owner().Layer() == Layers::ByName("Demolition");
}

/// The car's width, and the distance from its middle to the end at which it pushes: the front if `push` is 1,
/// the rear if it is -1.
Bumper::Front Bumper::FrontOf(float push) const {
    Front front;
    for (auto part : body->Colliders()) {
        front.end = std::max(front.end, push * part->center.z + part->size.z / 2);
        front.width = std::max(front.width, part->size.x);
    }
    return front;
}

/// Whether a box in the car's own space is empty. Ignores the car itself, and broken-off things that it
/// passes through.
bool Bumper::IsFree(const Vector3& middle, const Vector3& size) const {
    auto there = Physics::Current().WithinBox(Owner().Position() + Owner().Rotation() * middle, size,
                                              Owner().Rotation());
    return std::ranges::all_of(there, [&](auto other) {
        return other->AttachedTo() == body.Get() || other->Owner().Layer() == Layers::ByName("Fallen");
    });
}

/// The direction in which the car can get past an obstacle, in the car's own space: to the left, to the
/// right, or up and over something low. Zero if there is no room, as at a wall. If there is room on both
/// sides, the steering decides, or else the wider side.
Vector3 Bumper::FindWayPast(float push) const {
    constexpr Vector3 Left{-1, 0, 0}, Right{1, 0, 0}, Over{0, 0.5f, 1};
    constexpr int Strips = 5;       // number of strips into which the car's front is divided
    constexpr float Depth = 0.4f;   // metres in front of the car that are checked for obstacles
    constexpr float Beside = 0.2f;  // metres of extra room, or the car would scrape along the corner
    auto own = Find<Collider>();    // the first one is the chassis, without cabin or blade
    if (!own) return {};
    auto front = FrontOf(push);
    Vector3 strip{(front.width + 2 * Beside) / Strips, own->size.y - Low, Depth};
    auto isFree = [&](int number) {
        auto aside = static_cast<float>(number - Strips / 2) * strip.x;
        return IsFree({aside, own->center.y + Low / 2, push * (front.end + Depth / 2)}, strip);
    };
    int left = 0, right = 0;
    while (left < Strips && isFree(left)) ++left;
    // Nothing is in front, so the obstacle is low or below the car: drive over it.
    if (left == Strips) return Over * Vector3{1, 1, push};
    while (isFree(Strips - 1 - right)) ++right;
    auto steered = Steered();
    if (left > 0 && right > 0 && steered != 0) return steered > 0 ? Right : Left;
    return left == 0 && right == 0 ? Vector3{} : left >= right ? Left : Right;
}

bool Bumper::HasRoom(float push, float metres) const {
    auto own = Find<Collider>();
    if (!own) return true;
    auto front = FrontOf(push);
    return IsFree({0, own->center.y + Low / 2, push * (front.end + metres / 2)},
                  {front.width, own->size.y - Low, metres});
}

/// Moves a stuck car past the obstacle while its driver accelerates. If he steers, this also turns the car,
/// because the wheels can't turn a car that stands still. If he doesn't steer, the car isn't turned: it could
/// then drive into the next house.
Routine Bumper::SlidePast(Bumper& self) {
    constexpr float Quickness = 0.9f, Speed = 3;  // radians per second for turning, m/s for sliding
    // If the driver steers, the car backs off when it has been stuck for `Patience` seconds. If it has moved
    // by more than `Moved` metres since it got stuck, it has `WhileMoving` seconds instead.
    constexpr double Patience = 0.6, WhileMoving = 1.5;
    constexpr float Moved = 0.15f;
    for (float push = self.Push(); push != 0; push = self.Push()) {
        auto way = self.FindWayPast(push);
        auto isSteered = self.Steered() != 0;
        auto isMoving = (Level(self.Owner().Position()) - self.stuckAt).Length() > Moved;
        auto patience = way == Vector3() ? 0 : isMoving ? WhileMoving : Patience;
        if (isSteered && self.World().Time().Time() - self.stuckSince > patience) {
            auto backing = self.StartRoutine(BackOff(self, push));
            co_yield backing;
            break;
        }
        if (way == Vector3()) break;
        auto turning = self.body->Turning();
        turning.y = isSteered ? Quickness * push * way.x : 0;
        self.body->SetTurning(turning);
        auto rotation = self.Owner().Rotation();
        auto velocity = rotation.Inverse() * self.body->Velocity();
        if (way.x != 0) velocity.x = Speed * way.x;
        if (way.z != 0) velocity = {velocity.x, Speed * way.y, Speed * way.z};
        self.body->SetVelocity(rotation * velocity);
        // Go on even if nothing touches the car now: its wheels may still steer into the corner.
        co_yield NextFrame();
    }
}

/// Backs off from what holds the car and turns it to where its driver steers, so that it can drive on. Where
/// there is no room to turn, as between two walls, the car goes straight back until there is room. If
/// something behind the car blocks that, it moves sideways.
Routine Bumper::BackOff(Bumper& self, float push) {
    // m/s; above 1 m/s, the car would brake, because it moves against the direction in which its driver
    // accelerates.
    constexpr float Speed = 0.9f;
    constexpr float Quickness = 2.2f;      // radians per second for turning
    constexpr float Near = 0.5f, Far = 3;  // shortest and longest way to back off, in metres
    constexpr float Turned = 0.9f;         // cosine of the angle by which the car turns before it drives on
    constexpr float ToDriveOn = 0.6f;      // metres of room that the car needs to drive on
    constexpr double ToTurn = 1, Look = 0.1;  // seconds for the turn, and between checks for obstacles
    // The car counts as blocked if it moves or turns by less than this share of what it should.
    constexpr float Blocked = 0.3f;
    // When a motion is blocked, the next one is tried. After one that works, the first is tried again.
    constexpr struct {
        float aside, back, turn;
    } Motions[] = {{0, 1, 1}, {0, 1, 0}, {1, 0, 0}, {-1, 0, 0}};
    constexpr size_t StraightBack = 1;
    auto now = [&] { return self.World().Time().Time(); };
    auto ahead = [&] { return self.Owner().Rotation() * Vector3{0, 0, 1}; };
    auto from = self.Owner().Position(), lastPlace = from;
    auto firstAhead = ahead(), lastAhead = firstAhead;
    auto until = now() + ToTurn, lastLook = now();
    size_t motion = 0;
    while (self.DrivingDirection() == push && self.Steered() != 0 && now() < until) {
        auto away = (self.Owner().Position() - from).Length();
        if (away > Near && Dot(firstAhead, ahead()) < Turned && self.HasRoom(push, ToDriveOn)) break;
        auto seconds = static_cast<float>(now() - lastLook);
        if (seconds > Look) {
            auto turned = (ahead() - lastAhead).Length() / Quickness;
            auto moved = (self.Owner().Position() - lastPlace).Length() / Speed;
            auto isBlocked = (Motions[motion].turn != 0 ? turned : moved) < Blocked * seconds;
            if (motion == StraightBack && !isBlocked && away < Far) until = now() + ToTurn;
            motion = isBlocked ? (motion + 1) % std::size(Motions) : 0;
            lastPlace = self.Owner().Position();
            lastAhead = ahead();
            lastLook = now();
        }
        auto& [aside, back, turn] = Motions[motion];
        auto side = std::copysign(1.0f, self.Steered());
        self.body->SetTurning({0, turn * Quickness * push * side, 0});
        auto rotation = self.Owner().Rotation();
        auto velocity = rotation.Inverse() * self.body->Velocity();
        self.body->SetVelocity(rotation * Vector3{Speed * aside * side, velocity.y, -Speed * back * push});
        co_yield NextFrame();
    }
}

void RegisterBumper(TypeRegistry& types) { AddComponent<Bumper>(types, "Game.Bumper"); }

}  // namespace Game
