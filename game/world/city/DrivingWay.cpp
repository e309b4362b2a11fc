#include "game/world/city/DrivingWay.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <queue>

#include "platform/navigation/WalkMap.h"
#include "platform/physics/Physics.h"

namespace Game {
namespace {

constexpr float OnRoad = 7;  // metres from the middle of a lane

float LengthOf(const Vector3& from, const std::vector<Vector3>& corners) {
    auto metres = 0.0f;
    for (auto last = from; auto& corner : corners) metres += (corner - std::exchange(last, corner)).Length();
    return metres;
}

/// Whether a car gets through between the walls to both sides.
bool IsWide(const Vector3& from, const std::vector<Vector3>& corners) {
    constexpr float Step = 2, Width = 2.3f, Above = 0.8f;  // metres
    for (auto last = from; auto& corner : corners) {
        auto way = corner - last;
        auto aside = Normalized(Cross({0, 1, 0}, way));
        auto room = [&](const Vector3& place, const Vector3& side) {
            auto hit = Physics::Current().Cast({place, side, Width}, LayerMask(1) << Layers::Default);
            return hit ? hit->distance : Width;
        };
        for (auto metres = std::min(Step, way.Length() / 2); metres < way.Length(); metres += Step) {
            auto place = last + way * (metres / way.Length()) + Vector3{0, Above, 0};
            if (room(place, aside) + room(place, -aside) < Width) return false;
        }
        last = corner;
    }
    return true;
}

}  // namespace

DrivingWays::DrivingWays(const std::vector<CityLane>& lanes) {
    constexpr float AgainstTraffic = 1.3f;
    std::vector<size_t> firstOf;
    for (auto& lane : lanes) {
        firstOf.push_back(points.size());
        points.insert(points.end(), lane.points.begin(), lane.points.end());
    }
    links.resize(points.size());
    auto link = [&](size_t from, size_t to) {
        auto metres = (points[to] - points[from]).Length();
        links[from].push_back({to, metres});
        links[to].push_back({from, metres * AgainstTraffic});
    };
    for (size_t i = 0; i < lanes.size(); ++i) {
        if (lanes[i].points.empty()) continue;
        auto last = firstOf[i] + lanes[i].points.size() - 1;
        for (auto point = firstOf[i]; point < last; ++point) link(point, point + 1);
        for (auto next : lanes[i].next) {
            if (next >= 0 && next < std::ssize(lanes) && !lanes[static_cast<size_t>(next)].points.empty())
                link(last, firstOf[static_cast<size_t>(next)]);
        }
    }
}

/// How far each point is from a place; Never for those of roads further away than the nearest one.
std::vector<float> DrivingWays::Around(const Vector3& place) const {
    constexpr float RoadWidth = 10;
    std::vector<float> away;
    away.reserve(points.size());
    for (auto& point : points) away.push_back((point - place).Length());
    auto nearest = away.empty() ? 0 : *std::ranges::min_element(away);
    for (auto& each : away) each = each > nearest + RoadWidth ? Never : each;
    return away;
}

/// The nearest road may lie behind a wall: it looks to all sides.
DrivingWays::Access DrivingWays::FindAccess(const Vector3& place, const WalkMap* ground) const {
    constexpr int Sides = 8;
    constexpr float Reach = 150, Narrow = 300;  // metres; what a way is worse by that no car fits through
    std::array<const Vector3*, Sides> goals{};
    std::vector<const Vector3*> near;
    auto away = [&](const Vector3* point) { return (*point - place).Length(); };
    for (auto& point : points) {
        if (away(&point) > Reach) continue;
        near.push_back(&point);
        auto angle = std::atan2(point.x - place.x, point.z - place.z) / DegreesToRadians;
        auto& goal = goals[static_cast<size_t>((angle + 360) / (360.0f / Sides)) % Sides];
        if (!goal || away(&point) < away(goal)) goal = &point;
    }
    auto nearest = std::ranges::min_element(near, {}, away);
    if (nearest == near.end()) return {};
    Access crow{{}, away(*nearest)};
    auto start = ground && crow.metres > OnRoad ? ground->Nearest(place) : std::nullopt;
    if (!start) return crow;

    auto isOnRoad = [&](const Vector3& at) {
        return std::ranges::any_of(near, [&](auto point) { return (*point - at).Length() < OnRoad; });
    };
    auto least = Never;
    Access best = crow;
    std::vector<Vector3> corners;
    for (auto goal : goals) {
        auto end = goal && away(goal) < least ? ground->Nearest(*goal) : std::nullopt;
        if (!end || !ground->FindWay(*start, *end, corners)) continue;
        // Up to where it first comes to any road.
        Access access;
        for (auto last = place; auto& corner : corners) {
            constexpr float Step = 4;
            auto way = corner - last;
            auto metres = 0.0f;
            while (metres < way.Length() && !isOnRoad(last + way * (metres / way.Length()))) metres += Step;
            auto hasCome = metres < way.Length();
            access.corners.push_back(hasCome ? last + way * (metres / way.Length()) : corner);
            if (hasCome) break;
            last = corner;
        }
        access.metres = LengthOf(place, access.corners);
        auto cost = access.metres;
        if (cost < least && !IsWide(place, access.corners)) cost += Narrow;
        if (cost < least) least = cost, best = access;
    }
    return best;
}

std::vector<Vector3> DrivingWays::Find(const Vector3& from, const Vector3& to, const WalkMap* ground,
                                       const Vector3& heading) {
    constexpr size_t None = -1;
    if (knownGoal != to || knownGround != ground) {
        knownEnd = FindAccess(to, ground);
        knownGoal = to;
        knownGround = ground;
    }
    auto start = FindAccess(from, ground);
    auto& end = knownEnd;
    if (points.empty() || start.metres + end.metres > (to - from).Length()) {
        auto first = ground ? ground->Nearest(from) : std::nullopt,
             last = ground ? ground->Nearest(to) : first;
        std::vector<Vector3> corners;
        auto leads = first && last && ground->FindWay(*first, *last, corners);
        if (points.empty() || (leads && LengthOf(from, corners) <= start.metres + end.metres) || !ground)
            return leads ? corners : std::vector{to};
    }
    auto metres = Around(start.corners.empty() ? from : start.corners.back());
    auto left = Around(end.corners.empty() ? to : end.corners.back());
    auto isBehind = [&](size_t point) {
        constexpr float Beside = 40;
        auto way = points[point] - from;
        return start.corners.empty() && Dot(way, heading) < 0 && way.Length() < Beside;
    };
    for (size_t i = 0; i < metres.size(); ++i) {
        if (metres[i] < Never && isBehind(i)) metres[i] += TurningRound;
    }
    std::vector<size_t> before(points.size(), None);
    using Step = std::pair<float, size_t>;
    std::priority_queue<Step, std::vector<Step>, std::greater<>> open;
    for (size_t i = 0; i < metres.size(); ++i) {
        if (metres[i] < Never) open.emplace(metres[i], i);
    }
    auto last = None;
    auto whole = Never;
    while (!open.empty() && open.top().first < whole) {
        auto [here, point] = open.top();
        open.pop();
        if (here > metres[point]) continue;
        if (here + left[point] < whole) {
            whole = here + left[point];
            last = point;
        }
        for (auto& [next, length] : links[point]) {
            auto there = here + length;
            if (there >= metres[next]) continue;
            if (isBehind(next) && !isBehind(point)) there += TurningRound;
            if (there >= metres[next]) continue;
            metres[next] = there;
            before[next] = point;
            open.emplace(there, next);
        }
    }
    std::vector<Vector3> way;
    for (; last != None; last = before[last]) way.push_back(points[last]);
    way.insert(way.end(), start.corners.rbegin(), start.corners.rend());
    std::ranges::reverse(way);
    way.insert(way.end(), end.corners.rbegin(), end.corners.rend());
    way.push_back(to);
    return way;
}

}  // namespace Game
