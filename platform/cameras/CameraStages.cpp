#include "platform/cameras/CameraStages.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "platform/cameras/CameraRig.h"
#include "platform/core/TypeRegistry.h"
#include "platform/physics/Physics.h"

namespace platform {
namespace {

Quaternion Heading(const Quaternion& rotation) {
    auto ahead = rotation * Vector3{0, 0, 1};
    return Quaternion::AngleAxis(std::atan2(ahead.x, ahead.z) / DegreesToRadians, {0, 1, 0});
}

/// Whether an obstacle is too slim to hide the target, for example a post, trunk or lamp.
bool IsSlim(const Collider& collider) {
    constexpr float Slim = 1;  // metres; a slim obstacle is narrower than this
    auto size = collider.WorldExtent().Size();
    return std::max(size.x, size.z) < Slim;
}

constexpr float Steepest = 80;   // degrees above the target; FindRoom() raises the camera no further
constexpr float Closest = 1.2f;  // metres; a camera this far from a person shows him from outside

}  // namespace

void FollowStage::Describe(TypeBuilder<FollowStage>& type) {
    type.Field<&FollowStage::offset>().Field<&FollowStage::turnsAlong>().Field<&FollowStage::delay>();
}

void FollowStage::Shape(CameraView& view, const CameraRig& rig, float seconds) {
    if (!rig.target) return;
    auto turned = turnsAlong ? Heading(rig.target->Rotation()) * offset : offset;
    view.place = place.Follow(rig.target->Position() + turned, delay, seconds);
}

void OrbitStage::Describe(TypeBuilder<OrbitStage>& type) {
    type.Field<&OrbitStage::angle>().Field<&OrbitStage::distance>().Field<&OrbitStage::height>();
}

void OrbitStage::Shape(CameraView& view, const CameraRig& rig, float) {
    if (!rig.target) return;
    auto turn = Quaternion::AngleAxis(angle, {0, 1, 0});
    view.place = rig.target->Position() + turn * Vector3{0, height, -distance};
}

void ThirdPersonStage::Describe(TypeBuilder<ThirdPersonStage>& type) {
    type.Field<&ThirdPersonStage::shoulder>()
        .Field<&ThirdPersonStage::distance>()
        .Field<&ThirdPersonStage::tilt>()
        .Field<&ThirdPersonStage::delay>();
}

void ThirdPersonStage::Shape(CameraView& view, const CameraRig& rig, float seconds) {
    if (!rig.target) return;
    view.rotation = rig.target->Rotation() * Quaternion::FromEuler({-tilt, 0, 0});
    auto over = rig.target->Position() + view.rotation * shoulder;
    view.place = place.Follow(over, delay, seconds) - view.rotation * Vector3{0, 0, distance};
}

void LookAtStage::Describe(TypeBuilder<LookAtStage>& type) {
    type.Field<&LookAtStage::offset>().Field<&LookAtStage::delay>();
}

void LookAtStage::Shape(CameraView& view, const CameraRig& rig, float seconds) {
    auto seen = rig.lookAt ? rig.lookAt.Get() : rig.target.Get();
    if (!seen) return;
    auto way = place.Follow(seen->Position() + offset, delay, seconds) - view.place;
    if (way.Length() > 1e-3f) view.rotation = Quaternion::LookAlong(way);
}

void KeepClearStage::Describe(TypeBuilder<KeepClearStage>& type) {
    type.Field<&KeepClearStage::layers>()
        .Field<&KeepClearStage::parked>()
        .Field<&KeepClearStage::height>()
        .Field<&KeepClearStage::radius>()
        .Field<&KeepClearStage::delay>()
        .Field<&KeepClearStage::enough>()
        .Field<&KeepClearStage::patience>();
}

/// Returns `way`, which leads from the target to the camera, turned upwards and clockwise by `turn`.
Vector3 KeepClearStage::TurnedBy(const Vector3& way, const Turn& turn) {
    if (std::abs(turn.up) + std::abs(turn.aside) < 0.1f) return way;
    auto length = way.Length();
    auto heading = std::atan2(way.x, way.z) + turn.aside * DegreesToRadians;
    auto pitch = std::asin(way.y / length) + turn.up * DegreesToRadians;
    return Vector3{std::sin(heading) * std::cos(pitch), std::sin(pitch),
                   std::cos(heading) * std::cos(pitch)} *
           length;
}

/// Returns the first obstacle between the target and the camera, or nullopt.
std::optional<RayHit> KeepClearStage::Meet(const Vector3& from, const Vector3& way) const {
    auto counts = [&](const Collider& collider) {
        constexpr float Resting = 0.3f;  // m/s; a slower vehicle counts as parked
        auto body = collider.AttachedTo();
        if (!body) return !IsSlim(collider);
        auto isVehicle = (parked >> collider.Owner().Layer() & 1) != 0;
        return isVehicle && body->Velocity().Length() < Resting;
    };
    auto length = way.Length();
    auto movers = parked ? Movers::Count : Movers::Skip;
    return Physics::Current().CastBall({from, way * (1 / length), length}, radius, layers | parked, movers,
                                       counts);
}

/// Metres from the target to the first obstacle between the target and the camera. Without an obstacle, this
/// is the whole distance to the camera.
float KeepClearStage::FreeWay(const Vector3& from, const Vector3& way) const {
    auto hit = Meet(from, way);
    return hit ? hit->distance : way.Length();
}

/// Returns the smallest turn of the camera around the target that leaves `enough` metres free between them.
/// If there is none, returns the best compromise between a small turn and much room.
KeepClearStage::Turn KeepClearStage::FindRoom(const Vector3& from, const Vector3& way) const {
    // Each possible turn has a cost, and the cheapest is chosen. A turn costs 1 per degree to the side,
    // `Climbing` per degree upwards, `Changing` per degree between the present turn to the side and the new
    // one, and `Tightness` per missing metre of room.
    constexpr float Climbing = 1.2f, Changing = 0.5f, Tightness = 150;
    // A turned camera turns back only if there are this many metres of room more than `enough`. Otherwise it
    // would swing to and fro.
    constexpr float More = 0.3f;
    auto length = way.Length();
    auto steepest = Steepest - std::asin(way.y / length) / DegreesToRadians;
    auto least = std::numeric_limits<float>::max();
    Turn best;
    for (auto up : {0.0f, 15.0f, 30.0f, 45.0f, 60.0f}) {
        if (up > 0 && up > steepest) break;
        for (auto aside : {0.0f, 20.0f, -20.0f, 40.0f, -40.0f, 60.0f, -60.0f, 80.0f, -80.0f, 100.0f, -100.0f,
                           120.0f, -120.0f}) {
            auto cost = up * Climbing + std::abs(aside) + std::abs(aside - wantedTurn.aside) * Changing;
            if (cost >= least) continue;
            auto isStraight = up == 0 && aside == 0;
            auto hasTurned = wantedTurn.up != 0 || wantedTurn.aside != 0;
            auto free = FreeWay(from, TurnedBy(way, {up, aside}));
            auto wanted = std::min(isStraight && hasTurned ? enough + More : enough, length);
            if (isStraight && free >= wanted) return {};
            cost += std::max(0.0f, wanted - free) * Tightness;
            if (cost < least) least = cost, best = {up, aside};
        }
    }
    return best;
}

/// Like FindRoom(), but for a camera that has to stay behind the target, see FollowTurn(). It turns only to
/// the side, by at most `Most` degrees. If it is already further aside, it may stay there until the target
/// turns away from it. If no such turn gives enough room, the camera rises instead or, under a low
/// ceiling, turns as FindRoom() says.
KeepClearStage::Turn KeepClearStage::FindRoomBehind(const Vector3& from, const Vector3& way) const {
    constexpr float Most = 45, Step = 15;  // degrees; Step: from one try to the next
    auto side = wantedTurn.aside < 0 ? -1.0f : 1.0f;
    auto turnsAway = turned * wantedTurn.aside < 0;
    auto most = turnsAway ? Most : std::max(Most, std::abs(wantedTurn.aside));
    for (auto aside = 0.0f; aside <= most; aside += Step) {
        for (auto there : {side, -side}) {
            if (there != side && aside > Most) continue;
            if (FreeWay(from, TurnedBy(way, {0, there * aside})) >= std::min(Closest, way.Length()))
                return {0, there * aside};
        }
    }
    return FindRise(from, way) ? Turn{} : FindRoom(from, way);
}

void KeepClearStage::LookForRoom(const Vector3& from, const Vector3& way) {
    constexpr float BetweenLooks = 0.1f;  // seconds
    untilLook = BetweenLooks;
    wantedTurn = staysBehind ? FindRoomBehind(from, way) : FindRoom(from, way);
    wantedRise = staysBehind ? FindRise(from, TurnedBy(way, wantedTurn)).value_or(0) : 0;
    isCramped = FreeWay(from, TurnedBy(way, wantedTurn)) < Closest;
}

void KeepClearStage::Approach(float share) {
    turn.up += (wantedTurn.up - turn.up) * share;
    turn.aside += (wantedTurn.aside - turn.aside) * share;
}

/// Call this when the view may have turned. If it has turned further towards the wall that the camera avoids,
/// the camera stays where it is. Otherwise it would swing into the wall, and so come close to the target,
/// until it looks for room again.
void KeepClearStage::StayAside(const Vector3& way) {
    auto before = std::exchange(heading, std::atan2(way.x, way.z) / DegreesToRadians);
    turned = std::remainder(heading - before, 360.0f);
    if (!hasView || turned * wantedTurn.aside >= 0) return;
    wantedTurn.aside -= turned;
    turn.aside -= turned;
}

float KeepClearStage::TurnAlong() {
    heading += turn.aside;
    wantedTurn.aside = 0;
    untilLook = 0;
    isFollowing = false;
    return std::exchange(turn.aside, 0.0f);
}

/// Whether the camera may stay in its wanted place, because no obstacle has hidden the target for `patience`
/// seconds yet.
bool KeepClearStage::IgnoresObstacle(const Vector3& from, const Vector3& way, float seconds) {
    // The camera counts as being in its wanted place up to this distance (metres) and turn (degrees).
    constexpr float Near = 0.05f, Straight = 0.5f;
    constexpr float Ground = 0.5f;  // a surface is ground if the y of its normal is larger
    auto isBehind = missing < Near && std::abs(turn.up) + std::abs(turn.aside) < Straight;
    if (patience <= 0 || !hasView || !isBehind) return false;
    auto between = Meet(from, way);
    waited = between ? waited + seconds : 0;
    if (waited >= patience || (between && between->normal.y > Ground)) return false;
    turn = wantedTurn = {};
    missing = 0;
    return true;
}

/// Whether the camera may turn to find room. Not during a hold, see Hold().
bool KeepClearStage::LooksForRoom(const Vector3& from, const Vector3& way, float seconds) {
    if (enough <= 0) return false;
    if (held <= 0) return true;
    // A wall may have raised the camera. While the player turns the view, the camera sinks again, but slowly,
    // or the picture would jump. `Sinking` is the turn in degrees after which it is raised by a third as
    // much.
    constexpr float Sinking = 45;
    constexpr float Still = 5;      // degrees per second; a view that turns more slowly stands still
    constexpr float Aside = 0.02f;  // metres; a smaller step aside counts as none
    auto left = std::exp(-std::abs(turned) / Sinking);
    turn.up *= left;
    risen *= left;
    wantedTurn = turn;
    held -= seconds;
    auto isInPlace = std::abs(turned) < Still * seconds && std::abs(sidestep) < Aside;
    auto hasRoom = isInPlace && FreeWay(from, way) >= std::min(enough, way.Length());
    if (held > 0 && !hasRoom) return false;
    held = 0;
    staysBehind = true;
    return true;
}

/// If a wall would hide the target, turns the camera at once as far as necessary, instead of gradually.
/// Returns the free metres between the target and the camera.
float KeepClearStage::TurnAtOnce(const Vector3& from, const Vector3& way) {
    auto free = FreeWay(from, TurnedBy(way, turn));
    if (free < Closest && !isCramped) LookForRoom(from, way);
    for (int steps = 4; free < Closest && !isCramped && steps > 0; --steps) {
        Approach(1.0f / static_cast<float>(steps));
        free = FreeWay(from, TurnedBy(way, turn));
    }
    return free;
}

/// Returns the degrees by which the camera must rise so that a wall behind the target doesn't push it into
/// the target. Returns nullopt under a low ceiling, where there is no room above the target's head.
std::optional<float> KeepClearStage::FindRise(const Vector3& from, const Vector3& way) const {
    // Enough: metres of room that the camera needs. Step: degrees from one try to the next. Steepest: largest
    // angle of the camera above the target, in degrees.
    constexpr float Enough = 1.1f, Step = 7.5f, Steepest = 88;
    auto most = Steepest - std::asin(way.y / way.Length()) / DegreesToRadians;
    for (auto up = 0.0f; up < most + Step; up += Step) {
        auto tried = std::min(up, most);
        if (FreeWay(from, TurnedBy(way, {tried, 0})) >= Enough) return tried;
    }
    return {};
}

/// Raises the camera so that it looks over the head of a target with its back to a wall, and lowers it again
/// later. Returns the free metres between the target and the camera.
float KeepClearStage::Rise(const Vector3& from, const Vector3& way, float seconds) {
    // Delays of rising and sinking, in seconds: Quick while the target turns by itself (see FollowTurn()),
    // otherwise Calm.
    constexpr float Quick = 0.08f, Calm = 0.4f;
    constexpr float Straight = 1;  // degrees; a smaller turn counts as none
    // On its way around the target, the camera can pass a place where a wall leaves it too little room. It
    // rises there as well, so that the wall doesn't push it into the target.
    auto isTurning = std::abs(turn.up - wantedTurn.up) + std::abs(turn.aside - wantedTurn.aside) > Straight;
    auto passing = isTurning ? FindRise(from, TurnedBy(way, turn)).value_or(0) : 0;
    auto needed = std::max(wantedRise, passing);
    risen += (needed - risen) * (1 - std::exp(-seconds / (isFollowing ? Quick : Calm)));
    auto free = FreeWay(from, TurnedBy(way, {turn.up + risen, turn.aside}));
    if (std::abs(turn.up) + std::abs(turn.aside) + risen < Straight && free >= std::min(enough, way.Length()))
        StopFollowing();
    return free;
}

Vector3 KeepClearStage::FindPlace(const Vector3& from, const Vector3& wanted, float seconds) {
    // Delays of the camera's turn, in seconds: Calm while it stays behind the target, otherwise Delay.
    constexpr float Delay = 0.15f, Calm = 0.2f;
    auto way = wanted - from;
    auto length = way.Length();
    if (length < 1e-3f || IgnoresObstacle(from, way, seconds)) return wanted;
    auto looks = LooksForRoom(from, way, seconds);
    untilLook -= seconds;
    if (looks && untilLook <= 0) LookForRoom(from, way);
    Approach(hasView ? 1 - std::exp(-seconds / (staysBehind ? Calm : Delay)) : 1);
    hasView = true;
    auto free = staysBehind ? Rise(from, way, seconds)
                : looks     ? TurnAtOnce(from, way)
                            : FreeWay(from, TurnedBy(way, {turn.up + risen, turn.aside}));
    missing *= delay > 0 ? std::exp(-seconds / delay) : 0;
    missing = std::max(missing, length - free);
    return from + TurnedBy(way, {turn.up + risen, turn.aside}) * (std::max(length - missing, 0.0f) / length);
}

/// During a hold, the camera doesn't turn when a wall beside the target is in its way. It moves to the side
/// instead, for example behind the other shoulder, and looks in the same direction as before. Returns the
/// metres to the right by which it should move: 0 if it has enough room, or if moving doesn't help.
float KeepClearStage::FindSidestep(const Vector3& from, const CameraView& view) const {
    if (enough <= 0 || held <= 0) return 0;
    // Metres. Step: from one try to the next. Most: the target must stay in the picture. Worth: the room that
    // moving must gain.
    constexpr float Step = 0.6f, Most = 3, Worth = 0.5f;
    auto way = view.place - from, right = view.rotation * Vector3{1, 0, 0};
    auto wanted = std::min(enough, way.Length());
    auto best = 0.0f, room = FreeWay(from, way);
    for (auto aside = Step; aside <= Most && room < wanted; aside += Step) {
        for (auto there : {-aside, aside}) {
            auto free = FreeWay(from, way + right * there);
            if (free > room + Worth) best = there, room = free;
        }
    }
    return best;
}

void KeepClearStage::Shape(CameraView& view, const CameraRig& rig, float seconds) {
    if (!rig.target) return;
    constexpr float Delay = 0.15f;  // seconds, for a step to the side
    auto from = rig.target->Position() + Vector3{0, height, 0};
    StayAside(view.place - from);
    sidestep += (FindSidestep(from, view) - sidestep) * (1 - std::exp(-seconds / Delay));
    view.place = view.place + view.rotation * Vector3{sidestep, 0, 0};
    view.place = FindPlace(from, view.place, seconds);
    if (std::abs(turn.up) + std::abs(turn.aside) + risen < 0.1f) return;
    // The higher the camera has risen, the less the player sees of what lies ahead. So the camera looks down
    // by only a part of the degrees by which it has risen, and its field of view widens.
    constexpr float Lowered = 0.6f, Widened = 0.25f;  // shares of the degrees by which the camera has risen
    view.fieldOfView += risen * Widened;
    auto look = view.rotation.ToEuler();
    view.rotation = Quaternion::FromEuler(
        {std::remainder(look.x, 360.0f) + turn.up + risen * Lowered, look.y + turn.aside, look.z});
}

void PitchLockStage::Describe(TypeBuilder<PitchLockStage>& type) {
    type.Field<&PitchLockStage::lowest>().Field<&PitchLockStage::highest>();
}

void PitchLockStage::Shape(CameraView& view, const CameraRig&, float) {
    auto turn = view.rotation.ToEuler();
    auto pitch = std::remainder(turn.x, 360.0f);
    auto allowed = std::clamp(pitch, lowest, highest);
    if (allowed != pitch) view.rotation = Quaternion::FromEuler({allowed, turn.y, turn.z});
}

void RegisterCameraStages(TypeRegistry& types) {
    types.Add<CameraStage>("Platform.CameraStage");
    types.Add<FollowStage, CameraStage>("Platform.FollowStage");
    types.Add<OrbitStage, CameraStage>("Platform.OrbitStage");
    types.Add<ThirdPersonStage, CameraStage>("Platform.ThirdPersonStage");
    types.Add<LookAtStage, CameraStage>("Platform.LookAtStage");
    types.Add<KeepClearStage, CameraStage>("Platform.KeepClearStage");
    types.Add<PitchLockStage, CameraStage>("Platform.PitchLockStage");
}

}  // namespace platform
