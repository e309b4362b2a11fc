#include "game/world/bots/TrafficCar.h"

#include <algorithm>
#include <cmath>

#include "game/base/LayerMasks.h"
#include "game/base/Smoothing.h"
#include "game/base/SoundAt.h"
#include "game/world/bots/CarHorn.h"
#include "game/world/bots/TrafficController.h"
#include "game/world/city/TrafficLights.h"
#include "game/world/controls/ButtonVehicle.h"
#include "game/world/people/Player.h"
#include "game/world/vehicles/CarController.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/vehicles/Seat.h"
#include "game/world/vehicles/VehicleController.h"
#include "game/world/vehicles/VehicleEnter.h"
#include "game/world/vehicles/VehicleSync.h"
#include "platform/animation/Animator.h"
#include "platform/audio/Audio.h"
#include "platform/core/Random.h"
#include "platform/models/ModelView.h"
#include "platform/physics/Physics.h"
#include "platform/render/Camera.h"
#include "platform/render/Scenery.h"
#include "platform/scene/World.h"

namespace Game {

namespace {

constexpr float ToKmh = 3.6f;
// How far a car sees, in metres: FarSight for moving obstacles, NearSight for fixed ones.
constexpr float FarSight = 30, NearSight = 15;
constexpr float Reached = 3;        // metres; the car has reached a point of its lane when it is this close
constexpr float StuckAfter = 3;     // seconds; a car that can't move for this long reverses
constexpr float Aside = 3.4f;       // metres; an overtaking car drives this far to the left of its lane
constexpr float Evading = 2;        // metres; a car that makes room drives this far to the right of its lane
constexpr float Patience = 20;      // seconds for which a car waits for an obstacle; longer than a red light
constexpr float FromJunction = 25;  // metres; a car is near a junction when the stop line is closer
constexpr float NearLine = 10;      // metres before a junction at which a car checks whether it may cross
constexpr uint32_t StepsBetweenLooks = 5;

Vector3 Flat(const Vector3& way) { return {way.x, 0, way.z}; }
Vector3 LeftOf(const Vector3& way) { return Normalized(Vector3{-way.z, 0, way.x}); }

/// All layers except those of loose things such as lamps. Cars push loose things aside, and needn't stop for
/// those beside a bend.
LayerMask HeavyThings() { return Layers::All & ~(MaskOf("Loose") | MaskOf("Fallen")); }

bool TurnsLeft(const CityLane& lane) {
    // The lane turns left if the angle between its first and its last part is larger than this. The value is
    // the sine of the angle.
    constexpr float Bend = 0.35f;
    auto& points = lane.points;
    if (points.size() < 3) return false;
    auto in = Normalized(Flat(points[1] - points[0]));
    auto out = Normalized(Flat(points.back() - points[points.size() - 2]));
    return in.x * out.z - in.z * out.x > Bend;
}

}  // namespace

void TrafficCar::Describe(TypeBuilder<TrafficCar>& type) {
    type.Field<&TrafficCar::hurry>()
        .Field<&TrafficCar::figure>()
        .Field<&TrafficCar::driver>()
        .Field<&TrafficCar::horn>();
}

void TrafficCar::OnCreate() {
    controls = Find<VehicleController>();
    body = Find<Body>();
    // The player gets in by zones and a button of this car, but then drives the inactive vehicle. So connect
    // them to that vehicle.
    auto hidden = Owner().FindBelow<VehicleSync>(true);
    if (!hidden) return;
    kit = hidden->Find<CarController>();
    for (auto zone : Owner().FindAllBelow<VehicleEnter>()) {
        if (!zone->VehicleSync) zone->VehicleSync = hidden;
    }
    auto button = Owner().FindBelow<ButtonVehicle>();
    if (!button) return;
    button->vehicleSync = hidden;
    hidden->buttonVehicle = button;
}

Vector3 TrafficCar::Velocity() const { return body ? body->Velocity() : Vector3{}; }

void TrafficCar::Drive(TrafficController& among, int32_t onLane, size_t from) {
    auto& points = among.Lane(onLane).points;
    lane = onLane;
    point = from + 1;
    freeWay = FarSight;
    waiting = standing = 0;
    standsUntil = 0;
    passed = nullptr;
    mayCross = false;
    auto way = Normalized(points[point] - points[from]);
    Owner().SetPosition(points[from]);
    Owner().SetRotation(Quaternion::LookAlong(way));
    Owner().SetActive(true);
    traffic = &among;
    Dress();
    nextLane = among.After(lane);
    if (body) body->SetVelocity(way * (among.Lane(lane).speed * hurry / ToKmh / 2));
}

/// Gives the driver a random shirt, so that he looks like a new person each time.
void TrafficCar::Dress() {
    if (!figure) return;
    auto& chance = Random::Current();
    figure->SetColor("top",
                     {chance.Range(0.2f, 0.95f), chance.Range(0.2f, 0.9f), chance.Range(0.2f, 0.9f), 1});
    FitToSeat(figure->Owner(), figure->Owner().Parent(), Owner());
    if (auto animator = figure->Find<Animator>()) animator->Play("Drive");
}

void TrafficCar::SeatDriver(VehicleSync& vehicle) {
    if (!driver) return;
    auto object = World().Copy(*driver);
    if (auto look = object->Find<ModelView>(); look && figure) look->colors = figure->colors;
    object->SetActive(true);
    if (auto person = object->Find<PlayerInteraction>()) vehicle.SeatAtOnce(*person);
}

void TrafficCar::StopDriving() {
    traffic = nullptr;
    engine.EnableSounds(false);
    if (controls) controls->input = {};
}

void TrafficCar::MoveToPool() {
    StopDriving();
    if (auto controller = TrafficController::Instance->Get()) controller->Pool(*this);
}

void TrafficCar::OnStep() {
    if (!traffic || !controls || !body) return;
    if (!PassPoints()) {
        MoveToPool();
        return;
    }
    auto speed = std::max(controls->Speed(), 0.0f);
    auto goal = PointAhead(4 + 0.5f * speed);
    auto aside = Owner().Rotation().Inverse() * (goal - Owner().Position());
    auto angle = std::atan2(aside.x, std::max(aside.z, 0.1f)) / DegreesToRadians;
    controls->input.steering = std::clamp(angle * 1.3f / controls->lock, -1.0f, 1.0f);
    if (looksIn-- == 0) {
        looksIn = StepsBetweenLooks;
        if (!IsPassing()) passed = nullptr;  // or it would change sides again when the vehicle comes by
        freeWay = FreeWay();
        mayCross = MayCross();
        auto hasMoved = (Owner().Position() - stoodAt).Length() > 5;
        standing = hasMoved ? 0 : standing + (StepsBetweenLooks + 1) * Clock::FixedStep();
        if (hasMoved) stoodAt = Owner().Position();
    }
    Press(AllowedSpeed(goal));
}

/// When the car has passed a point of its lane, lets it drive to the next point or lane. Returns false at the
/// end of the road.
bool TrafficCar::PassPoints() {
    while (true) {
        auto& points = traffic->Lane(lane).points;
        auto way = Flat(points[point] - Owner().Position());
        auto before = point > 0 ? Flat(points[point] - points[point - 1]) : way;
        if (way.Length() > Reached && Dot(way, before) > 0) return true;
        if (++point < points.size()) continue;
        if (nextLane < 0) return false;
        lane = nextLane;
        point = 0;
        nextLane = traffic->After(lane);
        return true;
    }
}

/// The point `metres` ahead of the car, on its lane or the next one. While the car overtakes, the point lies
/// to the left of the lane.
Vector3 TrafficCar::PointAhead(float metres) const {
    auto from = Owner().Position();
    auto isPassing = IsPassing();
    if (isPassing && point > 0) {  // the car is beside its lane: measure from the lane
        auto& points = traffic->Lane(lane).points;
        auto side = LeftOf(points[point] - points[point - 1]);
        from = from - side * Dot(from - points[point - 1], side);
    }
    for (auto on : {lane, nextLane}) {
        if (on < 0) break;
        auto& points = traffic->Lane(on).points;
        for (auto i = on == lane ? point : 0; i < points.size(); ++i) {
            auto way = points[i] - from;
            auto length = Flat(way).Length();
            if (length >= metres)
                return from + way * (metres / length) + (isPassing ? LeftOf(way) * aside : Vector3());
            metres -= length;
            from = points[i];
        }
    }
    return from;
}

/// The speed at which the car may drive, in m/s. It is lower in bends, before red lights and behind other
/// cars.
float TrafficCar::AllowedSpeed(const Vector3& goal) {
    constexpr float Braking = 3.5f;  // m/s²; how strongly the car brakes before an obstacle
    if (World().Time().Time() < standsUntil) return 0;
    auto& here = traffic->Lane(lane);
    auto speed = here.speed * hurry / ToKmh;
    auto further = PointAhead(18);
    auto bend = Dot(Normalized(Flat(further - goal)), Normalized(Owner().Rotation() * Vector3{0, 0, 1}));
    speed *= std::clamp(0.25f + 0.75f * bend, 0.3f, 1.0f);

    constexpr float Carefully = 5;
    if (IsPassing()) speed = std::min(speed, Carefully);
    auto way = freeWay - gap;
    if (nextLane >= 0 && (!mayCross || !HasGreen())) {
        auto toLine = ToLine();
        if (point + 2 >= here.points.size() || toLine < FarSight) way = std::min(way, toLine);
    }
    return way <= 0 ? 0 : std::min(speed, std::sqrt(2 * Braking * way));
}

bool TrafficCar::IsNearJunction() const {
    return nextLane >= 0 && traffic->Lane(nextLane).junction >= 0 && ToLine() < FromJunction;
}

/// Whether the traffic lights let the car enter the next lane. A car that has waited to turn left may still
/// go at yellow, when oncoming cars stop.
bool TrafficCar::HasGreen() const {
    constexpr float HasWaited = 5;  // seconds
    if (nextLane < 0) return true;
    auto& next = traffic->Lane(nextLane);
    auto light = TrafficLights::Now(next);
    if (light == TrafficLight::Yellow) return standing > HasWaited && TurnsLeft(next);
    return light == TrafficLight::Green;
}

/// Whether the car is near a junction that it may not enter yet. False if it is overturned or overtaking.
bool TrafficCar::IsWaitingToCross() const {
    return IsDriving() && !IsOverturned() && !IsPassing() && IsNearJunction() && !(mayCross && HasGreen());
}

/// Metres to the stop line, where the car waits before the junction.
float TrafficCar::ToLine() const {
    // Metres. Without this distance, the car would stop so close to the junction that PassPoints() already
    // changes to the next lane.
    constexpr float Before = 1.5f;
    auto end = traffic->Lane(lane).points.back();
    return Flat(end - Owner().Position()).Length() - std::max(HalfLength(), Reached) - Before;
}

/// Whether the other cars let this one enter the next junction. AllowedSpeed() checks the traffic lights.
///
///  - Without traffic lights, the first car goes, and the others wait until it has crossed.
///  - With traffic lights, only cars that turn left give way, to oncoming cars.
///  - No car enters a junction while there is no room for it behind the junction.
bool TrafficCar::MayCross() const {
    if (nextLane < 0) return true;
    auto& next = traffic->Lane(nextLane);
    if (next.junction < 0) return true;
    auto toLine = ToLine();
    if (toLine < NearLine && !traffic->CanLeave(nextLane)) return false;
    if (next.phase >= 0 && !TurnsLeft(next)) return true;
    return toLine < NearLine && freeWay > toLine && traffic->IsFreeToCross(nextLane, *this);
}

int32_t TrafficCar::Crossing() const {
    if (!traffic) return -1;
    if (traffic->Lane(lane).junction >= 0 || nextLane < 0 || !mayCross) return lane;
    auto& next = traffic->Lane(nextLane);
    if (next.phase < 0) return nextLane;
    constexpr float TurnTakes = 4;    // seconds that a waiting car needs for its left turn
    constexpr float Standing = 0.5f;  // m/s; a slower car counts as standing
    auto toLine = ToLine(), speed = Velocity().Length();
    // If something is in front of the car before the stop line, a standing car is blocked and isn't coming. A
    // moving one probably follows another car across the junction.
    auto isComing = toLine < NearLine + TurnTakes * speed && (freeWay > toLine || speed > Standing);
    return isComing && HasGreen() ? nextLane : lane;
}

bool TrafficCar::IsSeen() const {
    constexpr float Reach = 4;
    auto camera = Scenery::Current().CurrentCamera();
    return camera && camera->ToScreen(Owner().Position()).z > -Reach;
}

/// Metres from the car's bumper to the next obstacle for which it has to wait. FarSight if there is none.
float TrafficCar::FreeWay() {
    constexpr float Width = 0.8f, Height = 0.95f;
    auto ahead = Owner().Rotation() * Vector3{0, 0, 1};
    auto from = Owner().Position() + ahead * (HalfLength() + Width + 0.1f) + Vector3{0, Height, 0};
    auto to = PointAhead(HalfLength() + 8) + Vector3{0, Height, 0};
    // The ray follows the road's slope. A horizontal ray would hit the road where it leads uphill.
    Ray sight{from, Normalized(to - from), FarSight};
    auto heavy = HeavyThings();
    auto hit = Physics::Current().CastBall(sight, Width, heavy, Movers::Only);
    sight.length = hit ? hit->distance : NearSight;
    if (auto wall = Physics::Current().Cast(sight, heavy)) hit = wall;
    // After a crash, the car may stand askew to its lane. Then the ray hits the car itself.
    if (hit && hit->collider->AttachedTo() == body) hit = {};
    return WaitFor(hit ? &*hit : nullptr) ? hit->distance : FarSight;
}

/// Whether the car has to wait for the obstacle `ahead`, which is null if the way is free.
///
///  - The car overtakes a standing vehicle when the way past it is free. It overtakes other cars of the
///    traffic only if they are overturned.
///  - When another car of the traffic comes towards it in its lane, for example while overtaking, it makes
///    room: it passes the other car on the right, if necessary on the pavement.
///  - It waits without a time limit for the player, for cars that wait to cross a junction, and for cars
///    that stand behind any of these.
///  - After waiting for longer than a red light lasts, it squeezes past any other obstacle.
///  - Near a junction, it starts to overtake or squeeze past only while the light is green and nobody comes
///    towards it out of the junction.
bool TrafficCar::WaitFor(const RayHit* ahead) {
    // After waiting for `Short` seconds, the car honks and may overtake. After `Patience` seconds, it ignores
    // the obstacle for `Squeezing` seconds.
    constexpr float Squeezing = 3, Short = 3;
    constexpr float Room = 4.5f;      // metres that the car needs in front of it to start overtaking
    constexpr int LongestQueue = 20;  // a longer queue must be a circle of cars that wait for each other
    // Seconds for which the car still stands when the player, on foot, has stepped aside.
    constexpr double TimeToGetIn = 3;
    auto object = ahead ? &ahead->collider->Owner() : nullptr;
    auto vehicle = object ? object->FindUpward<VehicleSync>() : nullptr;
    auto other = object ? object->Find<TrafficCar>() : nullptr;
    auto isPlayer = object && Player::IsPlayer(*object);
    auto isFirst = isPlayer || (other && other->lane == lane && other->IsWaitingToCross());
    queued = isFirst ? 1 : other && other->queued > 0 ? (other->queued + 1) % LongestQueue : 0;
    auto isOverturned = other && other->IsOverturned();
    auto isOncoming = other && !isOverturned &&
                      (Owner().Rotation().Inverse() * (object->Rotation() * Vector3{0, 0, 1})).z < -0.7f;
    // The vehicle that it may pass. Null for a car of the traffic that stands in front of it in a queue: that
    // car will drive on by itself.
    auto passable = vehicle ? &vehicle->Owner() : isOverturned || isOncoming ? object : nullptr;
    gap = passable && !IsPassing() ? Room + 1.5f : 2.5f;
    auto isWaiting = ahead && ahead->distance < gap + 2 && Velocity().Length() < 0.5f;
    if (isWaiting && isPlayer && !vehicle) standsUntil = World().Time().Time() + TimeToGetIn;
    waiting = isWaiting || waiting > Patience ? waiting + (StepsBetweenLooks + 1) * Clock::FixedStep() : 0;
    if (queued > 0) waiting = std::min(waiting, Short + 1);
    // Reverse together with the car in front, which would otherwise have no room.
    auto isReversing = other && !isOverturned && other->stuckFor > StuckAfter;
    if (isReversing && other->lane == lane && ahead->distance < gap && IsFreeBehind())
        stuckFor = other->stuckFor;
    auto isNearJunction = IsNearJunction();
    auto isFree =
        !isNearJunction || (HasGreen() && !traffic->IsEntered(traffic->Lane(nextLane).points.front()));
    if (!isFree) waiting = std::min(waiting, Patience);
    if (waiting > Patience + Squeezing) waiting = 0;
    if ((vehicle || isPlayer) && waiting > Short) Honk();
    // Don't overtake the player near a junction: he may be waiting to cross it.
    auto mayOvertake = passable && waiting > Short && isFree && !(isPlayer && isNearJunction);
    if (mayOvertake && !IsPassing()) {
        // If the vehicle stands mostly on the other side of the road, pass it on the right, within the lane.
        // Measure its place from the lane, not from the car: in a bend to the left, a vehicle in the same
        // lane is to the left of the car, too.
        auto away = Flat(passable->Position() - Owner().Position()).Length();
        auto beside = PointAhead(away);
        auto toTheLeft = Dot(passable->Position() - beside, LeftOf(PointAhead(away + 1) - beside));
        aside = isOncoming ? -Evading : toTheLeft > 2 ? 0 : Aside;
        if (waiting <= Patience && !CanPass()) return true;
        if (ahead->distance < Room) {
            // Too near to overtake. With this value, Press() reverses the car first.
            stuckFor = StuckAfter + Clock::FixedStep();
        } else {
            passed = passable;
        }
    }
    return ahead && waiting <= Patience;
}

void TrafficCar::Honk() {
    constexpr double Rest = 10;  // seconds until the car may honk again
    auto now = World().Time().Time();
    if (now < quietUntil) return;
    quietUntil = now + Rest;
    MakeSoundAt("CarHornAudio", horn, Owner().Position(), 1, CarHorn::Near, CarHorn::Far);
}

void TrafficCar::RunEngine(float loudness) {
    if (!kit || !controls) return;
    engine.StartSound(*kit, Owner());
    engine.EnableSounds(loudness > 0);
    engine.Run(controls->Speed() * ToKmh, kit->m_RevRangeBoundary);
    // The engine is quieter than that of the player's car, even right beside him. `Idling` and `Driving` are
    // its volumes at 0 km/h and at `Fast` km/h, as shares of the volume of the player's engine.
    constexpr float Idling = 0.2f, Driving = 0.5f, Fast = 40;
    auto share = Mix(Idling, Driving, Share(std::abs(controls->Speed()) * ToKmh / Fast));
    engine.UpdateSound(*kit, loudness * share);
}

/// Whether the way that lies `aside` metres to the left of the lane is free, so that the car can pass a
/// vehicle there. Doesn't check traffic lights.
bool TrafficCar::CanPass() const {
    constexpr float Oncoming = 50, Height = 0.95f;
    auto isNearJunction = IsNearJunction();
    auto isAnother = [&](auto& each) { return each.AttachedTo() != body; };
    // Check the way in short pieces, because the road may bend. A single straight ray would then hit the
    // standing vehicle itself. Beyond the stop line, go straight on even if this car will turn: oncoming cars
    // come from there. Ignore walls there, because the straight line may leave the road.
    constexpr float Piece = 10;
    auto farthest = aside < 0 ? Piece : Oncoming;  // who makes room only has to get past a single car
    auto heavy = HeavyThings();
    auto road = Owner().Position();
    auto from = Vector3{}, straight = Vector3{};
    for (float metres = 0; metres < farthest; metres += Piece) {
        auto isBeyondLine = isNearJunction && metres > 0 && metres + Piece > ToLine();
        auto ahead = isBeyondLine ? road + straight * Piece : PointAhead(metres + Piece);
        straight = Normalized(ahead - road);
        auto beside = LeftOf(ahead - road) * aside + Vector3{0, Height, 0};
        if (metres == 0) from = road + beside;
        auto way = ahead + beside - from;
        Ray sight{from, Normalized(way), way.Length()};
        if (Physics::Current().CastBall(sight, Height, heavy, Movers::Only, isAnother)) return false;
        if (metres < FromJunction && !isBeyondLine && Physics::Current().Cast(sight, heavy)) return false;
        road = ahead;
        from = ahead + beside;
    }
    return true;
}

bool TrafficCar::NeedsOtherSide() const {
    return (IsPassing() && aside >= 0) || (waiting >= Patience && HasGreen());
}

/// Whether the car can reverse without hitting a person or a vehicle. Ignores other cars of the traffic.
bool TrafficCar::IsFreeBehind() const {
    constexpr float Width = 0.8f, Height = 0.95f, Reversed = 4;  // metres; Reversed: how far a car reverses
    auto isOther = [](auto& each) { return !each.Owner().template Find<TrafficCar>(); };
    auto back = Owner().Rotation() * Vector3{0, 0, -1};
    Ray sight{Owner().Position() + Vector3{0, Height, 0}, back, HalfLength() + Reversed};
    return !Physics::Current().CastBall(sight, Width, HeavyThings(), Movers::Only, isOther);
}

/// Whether the car is passing the vehicle `passed`: it hasn't left the vehicle behind yet, and the vehicle
/// hasn't driven away.
bool TrafficCar::IsPassing() const {
    constexpr float Behind = 5, Away = 25;  // metres
    if (!passed || !passed->IsActive()) return false;
    auto ahead = (Owner().Rotation().Inverse() * (passed->Position() - Owner().Position())).z;
    return ahead > -Behind && ahead < Away;
}

float TrafficCar::HalfLength() const {
    auto shape = Find<Collider>();
    return shape ? shape->center.z + shape->size.z / 2 : 0;
}

void TrafficCar::Press(float wantedSpeed) {
    // A car that ought to drive but is slower than `Slow` m/s is stuck. It then reverses for `Back` seconds.
    constexpr float Slow = 0.3f, Back = 1.5f;
    auto missing = wantedSpeed - controls->Speed();
    auto& input = controls->input;
    input.throttle = std::clamp(missing * 0.5f, 0.0f, 0.8f);
    input.brakes = wantedSpeed <= 0 ? 1 : std::clamp(-missing * 0.3f - 0.2f, 0.0f, 1.0f);
    controls->isHolding = wantedSpeed <= 0;

    // The car ought to drive but doesn't move: it is blocked by something that FreeWay() doesn't notice, for
    // example because it is too low. Reverse, with the opposite steering.
    auto isStuck = wantedSpeed > 1 && std::abs(controls->Speed()) < Slow;
    stuckFor = isStuck || stuckFor > StuckAfter ? stuckFor + Clock::FixedStep() : 0;
    if (stuckFor > StuckAfter + Back) stuckFor = 0;
    if (stuckFor <= StuckAfter) return;
    input = {0, 0.6f, -input.steering};
    controls->isHolding = false;
}

bool TrafficCar::IsOverturned() const {
    constexpr float Tilted = 0.5f;
    return (Owner().Rotation() * Vector3{0, 1, 0}).y < Tilted;
}

bool TrafficCar::IsLost() const {
    constexpr float LongerThanRed = 40;
    if (standing > LongerThanRed) return true;
    return IsOverturned() || Flat(traffic->Lane(lane).points[point] - Owner().Position()).Length() > 40;
}

void RegisterTrafficCar(TypeRegistry& types) { AddComponent<TrafficCar>(types, "Game.TrafficCar"); }

}  // namespace Game
