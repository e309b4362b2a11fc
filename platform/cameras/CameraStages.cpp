#include "platform/cameras/CameraStages.h"

#include <algorithm>
#include <cmath>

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

void ObstacleStage::Describe(TypeBuilder<ObstacleStage>& type) {
    type.Field<&ObstacleStage::layers>()
        .Field<&ObstacleStage::parked>()
        .Field<&ObstacleStage::radius>()
        .Field<&ObstacleStage::delay>();
}

/// Turns `way`, which leads from the target to the camera, clockwise as seen from above.
Vector3 ObstacleStage::TurnedBy(const Vector3& way, float degrees) {
    return Quaternion::FromEuler({0, degrees, 0}) * way;
}

bool ObstacleStage::IsObstacle(const Collider& collider) const {
    constexpr float Resting = 0.3f;  // m/s; a slower vehicle counts as parked
    auto body = collider.AttachedTo();
    if (!body) return !IsSlim(collider);
    auto isVehicle = (parked >> collider.Owner().Layer() & 1) != 0;
    return isVehicle && body->Velocity().Length() < Resting;
}

/// Returns the first obstacle that a ball meets on its way, or nullopt.
std::optional<RayHit> ObstacleStage::Meet(const Vector3& from, const Vector3& way, float ballRadius) const {
    auto length = way.Length();
    if (length < 1e-3f) return {};
    auto movers = parked ? Movers::Count : Movers::Skip;
    return Physics::Current().CastBall({from, way * (1 / length), length}, ballRadius, layers | parked,
                                       movers,
                                       [this](const Collider& collider) { return IsObstacle(collider); });
}

/// Metres from the target to the first obstacle between the target and the camera. Without an obstacle, this
/// is the whole distance to the camera.
float ObstacleStage::FreeWay(const Vector3& from, const Vector3& way) const {
    auto hit = Meet(from, way, radius);
    return hit ? hit->distance : way.Length();
}

void KeepClearStage::Describe(TypeBuilder<KeepClearStage>& type) { type.Field<&KeepClearStage::height>(); }

void KeepClearStage::Shape(CameraView& view, const CameraRig& rig, float seconds) {
    if (!rig.target) return;
    auto from = rig.target->Position() + Vector3{0, height, 0};
    auto way = view.place - from;
    auto length = way.Length();
    if (length < 1e-3f) return;
    missing *= delay > 0 ? std::exp(-seconds / delay) : 0;
    missing = std::max(missing, length - FreeWay(from, way));
    view.place = from + way * (std::max(length - missing, 0.0f) / length);
}

/// How many metres a ball gets on a way on which a thinner ball or a line has hit something. `thicker` is the
/// difference of their radii, in metres. At a slanting wall, the thicker ball is stopped earlier.
static float FreeUntil(const RayHit& hit, const Vector3& direction, float thicker) {
    auto facing = std::max(-Dot(direction, hit.normal), 0.1f);
    return std::max(hit.distance - thicker * std::hypot(hit.normal.x, hit.normal.z) / facing, 0.0f);
}

/// Like FreeWay(), but much faster and less exact: casts two lines, along the upper and lower edge of the
/// way. They miss the walls of a house that the person stands in.
float StayBehindStage::FreeLines(const Vector3& from, const Vector3& way) const {
    auto length = way.Length(), free = length;
    if (length < 1e-3f) return length;
    auto direction = way * (1 / length);
    for (auto up : {radius, -radius}) {
        for (auto& hit :
             Physics::Current().CastAll({from + Vector3{0, up, 0}, direction, length}, layers | parked)) {
            if (IsObstacle(*hit.collider)) free = std::min(free, FreeUntil(hit, direction, radius));
        }
    }
    return free;
}

/// Like FreeWay(), but ignores corners close beside the person. They don't hide him, and the camera would
/// jump to his head as soon as he runs past one.
float StayBehindStage::FreeBehind(const Vector3& from, const Vector3& way) const {
    // Metres: how far behind him corners are ignored, and the radius of a ball that passes them.
    constexpr float Close = 1.5f, Thin = 0.02f;
    auto free = FreeWay(from, way), length = way.Length();
    if (free >= std::min(Close, length)) return free;
    // A corner beside him stops the camera, but not a thin ball.
    auto wall = Meet(from, way, Thin);
    auto behind = wall ? FreeUntil(*wall, way * (1 / length), radius - Thin) : length;
    if (behind < std::min(Close, length)) return std::max(free, behind);
    auto passed = way * std::min(Close / length, 1.0f);
    return passed.Length() + FreeWay(from + passed, way - passed);
}

/// Finds the room behind `from`. Near a wall to either side of `way`, the camera should use less room than is
/// free. Otherwise it would jump when the player turns the view towards that wall or runs past its corner.
StayBehindStage::Room StayBehindStage::FindRoom(const Vector3& from, const Vector3& way) const {
    // Looks up to `Widest` degrees to each side. A wall that is further aside by a degree may be closer by
    // `PerDegree` metres.
    constexpr float Step = 4, Widest = 40, PerDegree = 0.06f;
    auto free = FreeBehind(from, way), wanted = free;
    for (auto aside = Step; aside <= Widest && aside * PerDegree < wanted; aside += Step) {
        for (auto there : {-aside, aside})
            wanted = std::min(wanted, FreeLines(from, TurnedBy(way, there)) + aside * PerDegree);
    }
    return {free, wanted};
}

constexpr float Lift = 0.75f;  // metres by which the camera rises to look over the person's head

/// Returns how far the camera should rise, from 0 to 1, see `risen`. `room` is the room behind the person.
float StayBehindStage::WantedRise(const Vector3& person, const Vector3& way, const Room& room) const {
    constexpr float Far = 2.5f, Near = 0.7f;  // metres of room with which the camera begins and ends to rise
    auto rise = std::clamp((Far - room.wanted) / (Far - Near), 0.0f, 1.0f);
    if (rise == 0) return 0;
    auto lift = FreeWay(person, {0, Lift, 0});
    // Under a low ceiling, a risen camera may be closer to him than one that stays below.
    auto above = FreeLines(person + Vector3{0, lift, 0}, way);
    if (std::hypot(lift, above) < room.free) return 0;
    return std::min(rise, lift / Lift);
}

/// Degrees by which the camera looks down to see `person`.
static float Down(const Vector3& camera, const Vector3& person) {
    auto way = person - camera;
    return std::atan2(-way.y, std::hypot(way.x, way.z)) / DegreesToRadians;
}

void StayBehindStage::Shape(CameraView& view, const CameraRig& rig, float seconds) {
    constexpr float Calm = 0.1f, Quick = 0.04f;  // seconds; Quick: for coming closer
    // Degrees. A camera that has risen sees more by `Wider`, and looks down by `MostDown` more at most.
    constexpr float Wider = 14, MostDown = 20;
    constexpr float Flat = 0.001f;  // a camera that has risen less is in its wanted place
    if (!rig.target) return;
    auto share = [&](float delay) { return isCut || delay <= 0 ? 1 : 1 - std::exp(-seconds / delay); };
    auto person = rig.target->Position();
    // Where a wall is close beside the person, the camera moves less far to that side.
    auto right = view.rotation * Vector3{1, 0, 0};
    auto aside = Dot(view.place - person, right);
    auto free = std::copysign(FreeLines(person, right * aside), aside);
    beside += (free - beside) * share(Calm);
    auto from = person, way = view.place - person + right * (beside - aside);
    if (way.Length() < 1e-3f) return;
    auto room = FindRoom(from, way);
    risen += (WantedRise(person, way, room) - risen) * share(Calm);
    if (risen > Flat) {
        from.y += Lift * risen;
        room = FindRoom(from, way);
    }
    auto length = way.Length();
    auto expected = length - room.wanted;
    missing += (expected - missing) * share(expected > missing ? Quick : delay);
    missing = std::max(missing, length - room.free);
    auto place = from + way * (1 - missing / length);
    // Look down to keep him at the same height in the picture, but not so far that the street ahead is lost.
    auto down = std::clamp(Down(place, person) - Down(view.place, person), 0.0f, MostDown);
    lowered += (down - lowered) * share(Calm);
    view.place = place;
    view.fieldOfView += Wider * risen;
    auto look = view.rotation.ToEuler();
    view.rotation = Quaternion::FromEuler({std::remainder(look.x, 360.0f) + lowered, look.y, look.z});
    isCut = false;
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
    types.Add<ObstacleStage, CameraStage>("Platform.ObstacleStage");
    types.Add<KeepClearStage, ObstacleStage>("Platform.KeepClearStage");
    types.Add<StayBehindStage, ObstacleStage>("Platform.StayBehindStage");
    types.Add<PitchLockStage, CameraStage>("Platform.PitchLockStage");
}

}  // namespace platform
