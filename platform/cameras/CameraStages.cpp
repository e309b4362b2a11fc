#include "platform/cameras/CameraStages.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "platform/cameras/CameraRig.h"
#include "platform/core/TypeRegistry.h"
#include "platform/physics/Physics.h"

namespace platform {
namespace {

Quaternion Heading(const Quaternion& rotation) {
    auto ahead = rotation * Vector3{0, 0, 1};
    return Quaternion::AngleAxis(std::atan2(ahead.x, ahead.z) / DegreesToRadians, {0, 1, 0});
}

bool IsSlim(const RayHit& hit) {
    constexpr float Slim = 1;  // metres
    auto size = hit.collider->WorldExtent().Size();
    return std::max(size.x, size.z) < Slim;
}

/// Metres to the first wall, whatever slim stands before it.
float FreeWay(const Ray& ray, LayerMask layers) {
    auto free = ray.length;
    for (auto& hit : Physics::Current().CastAll(ray, layers)) {
        if (!hit.collider->AttachedTo() && !IsSlim(hit)) free = std::min(free, hit.distance);
    }
    return free;
}

constexpr float Steepest = 80;    // degrees
constexpr float Patience = 0.3f;  // seconds with something slim

/// A way from the target to the camera, turned up and clockwise about the target.
Vector3 Turned(const Vector3& way, float up, float aside) {
    auto length = way.Length();
    auto heading = std::atan2(way.x, way.z) + aside * DegreesToRadians;
    auto pitch = std::asin(way.y / length) + up * DegreesToRadians;
    return Vector3{std::sin(heading) * std::cos(pitch), std::sin(pitch),
                   std::cos(heading) * std::cos(pitch)} *
           length;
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

void KeepClearStage::Describe(TypeBuilder<KeepClearStage>& type) {
    type.Field<&KeepClearStage::layers>()
        .Field<&KeepClearStage::height>()
        .Field<&KeepClearStage::radius>()
        .Field<&KeepClearStage::delay>()
        .Field<&KeepClearStage::enough>();
}

/// The smallest turn after which there is enough room, else the one with the most.
KeepClearStage::Turn KeepClearStage::FindRoom(const Vector3& from, const Vector3& way) const {
    constexpr float Climbing = 1.2f, Changing = 0.5f, Tightness = 150;  // degrees aside that they are worth
    auto length = way.Length();
    auto steepest = Steepest - std::asin(way.y / length) / DegreesToRadians;
    auto least = std::numeric_limits<float>::max();
    Turn best;
    for (auto up : {0.0f, 15.0f, 30.0f, 45.0f, 60.0f}) {
        if (up > 0 && up > steepest) break;
        for (auto aside :
             {0.0f, 20.0f, -20.0f, 40.0f, -40.0f, 60.0f, -60.0f, 80.0f, -80.0f, 100.0f, -100.0f}) {
            auto cost = up * Climbing + std::abs(aside) + std::abs(aside - turn.aside) * Changing;
            if (cost >= least) continue;
            Ray ray{from, Turned(way, up, aside) * (1 / length), length};
            auto hit = Physics::Current().CastBall(ray, radius, layers, Movers::Skip);
            auto passes = hit && IsSlim(*hit) && hidden <= Patience;
            auto free = !hit ? length : passes ? FreeWay(ray, layers) : hit->distance;
            auto wanted = std::min(enough, length);
            if (up == 0 && aside == 0 && free >= wanted) return {0, 0, true};
            cost += std::max(0.0f, wanted - free) * Tightness;
            if (cost < least) least = cost, best = {up, aside, free >= wanted};
        }
    }
    return best;
}

void KeepClearStage::TurnAway(CameraView& view, const Vector3& from, float seconds) {
    constexpr float Delay = 0.15f;  // seconds
    auto way = view.place - from;
    auto wanted = FindRoom(from, way);
    auto share = isTurned ? 1 - std::exp(-seconds / Delay) : 1;
    isTurned = true;
    turn.up += (wanted.up - turn.up) * share;
    turn.aside += (wanted.aside - turn.aside) * share;
    turn.hasRoom = wanted.hasRoom;
    if (std::abs(turn.up) + std::abs(turn.aside) < 0.1f) return;
    view.place = from + Turned(way, turn.up, turn.aside);
    auto look = view.rotation.ToEuler();
    view.rotation =
        Quaternion::FromEuler({std::remainder(look.x, 360.0f) + turn.up, look.y + turn.aside, look.z});
}

void KeepClearStage::Shape(CameraView& view, const CameraRig& rig, float seconds) {
    if (!rig.target) return;
    auto from = rig.target->Position() + Vector3{0, height, 0};
    auto way = view.place - from;
    auto length = way.Length();
    if (length < 1e-3f) return;
    auto look = [&] {
        return Physics::Current().CastBall({from, way * (1 / length), length}, radius, layers, Movers::Skip);
    };
    auto hit = look();
    hidden = hit && IsSlim(*hit) ? hidden + seconds : 0;
    if (enough > 0) {
        TurnAway(view, from, seconds);
        way = view.place - from;
        hit = look();
    }
    auto needed = hit ? length - hit->distance : 0;
    missing *= delay > 0 ? std::exp(-seconds / delay) : 0;
    if (hit && IsSlim(*hit)) {
        constexpr float Pace = 8;  // m/s
        auto stays = hidden > Patience && !turn.hasRoom;
        auto gently = stays ? std::min(needed, missing + Pace * seconds) : 0;
        Ray ray{from, way * (1 / length), length};
        auto free = FreeWay(ray, layers);
        needed = std::max(gently, free < length ? length - free + radius : 0);
    }
    missing = std::max(missing, needed);
    view.place = from + way * (std::max(length - missing, 0.0f) / length);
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
