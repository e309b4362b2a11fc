#include "game/world/controls/SwingClearStage.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "game/base/Smoothing.h"
#include "platform/cameras/CameraRig.h"
#include "platform/physics/Physics.h"

namespace Game {

constexpr float Between = 3.5f;  // degrees between the directions in which the room is measured
constexpr float Margin = 0.3f;   // metres between the camera and a wall behind it or a roof above it

/// Whether an obstacle hangs over the point `from` of the vehicle, as awnings and roofs do. A house on higher
/// ground doesn't, nor does the upper one of two containers: they stand on something.
static bool Hangs(const Collider& obstacle, const Vector3& from) {
    constexpr float Thin = 1;    // metres; thinner obstacles are awnings and roofs, not houses
    constexpr float Gap = 0.5f;  // metres; largest distance between an obstacle and what it stands on
    auto extent = obstacle.WorldExtent();
    if (extent.lower.y <= from.y) return false;
    auto middle = extent.Center();
    return extent.Size().y < Thin ||
           !Physics::Current().Cast({middle, {0, -1, 0}, middle.y - extent.lower.y + Gap},
                                    LayerMask(1) << Layers::Default);
}

/// Returns how many metres of `way` are free. `hanging` selects the obstacles: true for those that hang over
/// the point `seen` of the vehicle, for example awnings; false for all others.
float SwingClearStage::FreeLine(const Vector3& seen, const Vector3& from, const Vector3& way,
                                bool hanging) const {
    auto free = std::max(way.Length(), 1e-3f);
    for (auto& hit : Physics::Current().CastAll({from, way * (1 / free), free + Margin}, layers)) {
        if (IsObstacle(*hit.collider) && Hangs(*hit.collider, seen) == hanging)
            free = std::min(free, std::max(hit.distance - Margin, 0.0f));
    }
    return free;
}

/// Returns which share of `way` the camera can go without touching a wall, even with its side.
float SwingClearStage::FreeShare(const Vector3& from, const Vector3& way) const {
    auto length = std::max(way.Length(), 1e-3f);
    auto isWall = [&](const Collider& collider) { return IsObstacle(collider) && !Hangs(collider, from); };
    auto wall = Physics::Current().CastBall({from, way * (1 / length), length + Margin}, radius, layers,
                                            Movers::Skip, isWall);
    return wall ? std::clamp((wall->distance - Margin) / length, 0.0f, 1.0f) : 1;
}

void SwingClearStage::Measure(const Vector3& from, const Vector3& way) {
    // A wall also limits the room in the directions beside it, because the camera may soon turn to it: fully
    // up to `Beside` degrees, then less by the share `PerDegree` for each degree.
    constexpr float Beside = 7, PerDegree = 0.025f;
    auto length = std::max(way.Length(), 1e-3f);
    rooms.fill(1);
    for (int wall = -Sides; wall <= Sides; ++wall) {
        auto turned = TurnedBy(way, Between * static_cast<float>(wall));
        auto free = FreeLine(from, from, turned, false) / length;
        for (int i = -Sides; free < 1 && i <= Sides; ++i) {
            auto aside = Between * static_cast<float>(std::abs(i - wall));
            auto& room = rooms[static_cast<size_t>(i + Sides)];
            room = std::min(room, free + std::max(aside - Beside, 0.0f) * PerDegree);
        }
    }
}

/// The share of its distance that the camera may use if it has turned by `aside` degrees.
float SwingClearStage::RoomAt(float aside) const {
    auto place = std::clamp(aside / Between + Sides, 0.0f, 2 * Sides - 0.001f);
    auto left = static_cast<size_t>(place);
    return Mix(rooms[left], rooms[left + 1], place - static_cast<float>(left));
}

/// Returns which share of its distance the camera may use so that a fence, a low wall or the ground doesn't
/// hide the vehicle. The share shrinks before they do, for example when the vehicle backs towards a fence.
float SwingClearStage::RoomOver(const Vector3& from, const Vector3& way) const {
    // The lines end `lower` metres below the camera. They leave more room by this share for each metre.
    constexpr float PerMetre = 0.4f;
    auto room = 1.0f;
    for (auto lower : {0.3f, 0.6f, 0.9f}) {
        auto free = FreeLine(from, from, way - Vector3{0, lower, 0}, false);
        room = std::min(room, free / way.Length() + lower * PerMetre);
    }
    return room;
}

/// Like FreeShare(), but ignores walls that are lower than the camera at the end of `way`.
float SwingClearStage::FreeWall(const Vector3& from, const Vector3& way) const {
    auto free = FreeShare(from, way);
    return free < 1 ? std::max(free, FreeShare(from + Vector3{0, way.y, 0}, {way.x, 0, way.z})) : 1;
}

/// Returns by how many degrees the camera should turn to the side.
float SwingClearStage::FindTurn() const {
    // Each turn has a cost, and the cheapest is chosen: 1 per degree to the side, `Changing` per degree
    // between the last choice and this one, and `Tightness` times the missing share of the distance.
    constexpr float Changing = 0.4f, Tightness = 70;
    constexpr float Most = 42;  // degrees
    auto least = std::numeric_limits<float>::max(), best = 0.0f;
    for (auto aside = -Most; aside <= Most; aside += Between) {
        auto cost =
            std::abs(aside) + std::abs(aside - wantedTurn) * Changing + (1 - RoomAt(aside)) * Tightness;
        if (cost < least) least = cost, best = aside;
    }
    return best;
}

/// Returns the height of the lowest awning or roof over the way to the camera, in metres above `from`, or
/// `most` if there is none below that. Also looks a little behind the camera, so that it is low enough before
/// it backs under an awning. Roofs behind a wall or slope are ignored.
float SwingClearStage::FindCeiling(const Vector3& from, const Vector3& way, float most) const {
    constexpr float Behind = 0.25f;  // share of the way
    auto level = Vector3{way.x, 0, way.z} * (1 + Behind);
    level = Normalized(level) * FreeLine(from, from, level, false);
    for (auto share : {0.0f, 0.2f, 0.4f, 0.6f, 0.8f, 1.0f}) {
        if (most > 0) most = FreeLine(from, from + level * share, {0, most, 0}, true);
    }
    return most;
}

void SwingClearStage::Approach(Moving& moving, float target, float time, float seconds) const {
    if (isCut) moving = {target, 0};
    moving.value = Smooth(moving.value, target, moving.speed, time, seconds);
}

Vector3 SwingClearStage::FindPlace(const Vector3& from, const Vector3& wanted, float seconds) {
    // Seconds that the camera takes to turn aside, come closer, go lower, and go back to its wanted place.
    constexpr float Turning = 0.5f, Closer = 0.07f, Lower = 0.12f, Back = 0.8f;
    constexpr float Fastest = 15;  // m/s; the camera comes closer faster only if a wall is already in between
    constexpr float Lowest = 0.1f;  // metres above `from`, under awnings
    if (isCut) lowered = {}, wantedTurn = 0;
    auto under = [&](float height) { return std::min(height, std::max(height - lowered.value, Lowest)); };
    auto way = wanted - from;
    auto height = way.y;
    way.y = under(height);
    Measure(from, way);
    wantedTurn = FindTurn();
    Approach(turn, wantedTurn, Turning, seconds);
    auto turned = TurnedBy(way, turn.value);
    auto room = std::min(RoomAt(turn.value), RoomOver(from, turned));
    auto closer = std::max(Mix(room, distance, std::exp(-seconds / Closer)),
                           distance - Fastest * seconds / way.Length());
    distance = isCut ? room : room < distance ? closer : Mix(room, distance, std::exp(-seconds / Back));

    auto most = Mix(closeHeight, height, distance), low = most - FindCeiling(from, turned * distance, most);
    Approach(lowered, low, low > lowered.value ? Lower : Back, seconds);
    auto place = [&] {
        return Vector3{turned.x * distance, under(Mix(closeHeight, height, distance)), turned.z * distance};
    };
    auto to = place();
    if (auto free = FreeWall(from, to); free < 1) {
        // The camera would be behind or in a wall. It comes closer at once, and goes back gradually.
        distance *= free;
        to = place();
        to = to * FreeWall(from, to);
    }
    isCut = false;
    return from + to;
}

void SwingClearStage::Shape(CameraView& view, const CameraRig& rig, float seconds) {
    if (rig.target) view.place = FindPlace(rig.target->Position(), view.place, seconds);
}

}  // namespace Game
