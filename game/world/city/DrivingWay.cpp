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

/// Over the ground, without roads. None where it doesn't lead there.
std::vector<Vector3> Across(const Vector3& from, const Vector3& to, const WalkMap* ground) {
    auto start = ground ? ground->Nearest(from) : std::nullopt, end = start ? ground->Nearest(to) : start;
    std::vector<Vector3> corners;
    if (!end || !ground->FindWay(*start, *end, corners)) corners.clear();
    return corners;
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

/// From an access's end only to the nearest road's points: others lie across a street, or behind houses.
DrivingWays::Distances DrivingWays::Through(const Vector3& place, const std::vector<Access>& accesses) const {
    constexpr float RoadWidth = 10;
    Distances reach{std::vector<float>(points.size(), Never), std::vector<size_t>(points.size())};
    for (size_t by = 0; by < accesses.size(); ++by) {
        auto& access = accesses[by];
        auto& end = access.corners.empty() ? place : access.corners.back();
        auto nearest = Never;
        for (auto& point : points) nearest = std::min(nearest, (point - end).Length());
        for (size_t i = 0; i < points.size(); ++i) {
            auto away = (points[i] - end).Length();
            if (away > nearest + RoadWidth || access.cost + away >= reach.metres[i]) continue;
            reach.metres[i] = access.cost + away;
            reach.by[i] = by;
        }
    }
    return reach;
}

/// The nearest road may lie behind a wall, or back where he comes from: it looks to all sides.
std::vector<DrivingWays::Access> DrivingWays::FindAccesses(const Vector3& place,
                                                           const WalkMap* ground) const {
    constexpr int Sides = 8;
    constexpr float Reach = 150, Narrow = 300;  // metres; what a way is worse by that no car fits through
    constexpr float Same = 10;                  // metres: accesses to one place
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
    if (nearest == near.end()) return {Access{}};
    auto crow = away(*nearest);
    auto start = ground && crow > OnRoad ? ground->Nearest(place) : std::nullopt;
    if (!start) return {Access{{}, crow}};

    auto isOnRoad = [&](const Vector3& at) {
        return std::ranges::any_of(near, [&](auto point) { return (*point - at).Length() < OnRoad; });
    };
    std::vector<Access> found;
    std::vector<Vector3> corners;
    for (auto goal : goals) {
        auto end = goal ? ground->Nearest(*goal) : std::nullopt;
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
        auto isKnown = [&](auto& other) {
            return (other.corners.back() - access.corners.back()).Length() < Same;
        };
        if (std::ranges::any_of(found, isKnown)) continue;
        access.metres = LengthOf(place, access.corners);
        access.cost = access.metres + (IsWide(place, access.corners) ? 0 : Narrow);
        found.push_back(std::move(access));
    }
    if (found.empty()) found.push_back({{}, crow});
    return found;
}

std::vector<Vector3> DrivingWays::Find(const Vector3& from, const Vector3& to, const WalkMap* ground,
                                       const Vector3& heading) {
    constexpr size_t None = -1;
    if (knownGoal != to || knownGround != ground) {
        knownEnds = {std::ranges::min(FindAccesses(to, ground), {}, &Access::cost)};
        knownLeft = Through(to, knownEnds);
        knownGoal = to;
        knownGround = ground;
    }
    auto starts = FindAccesses(from, ground);
    auto nearest = std::ranges::min(starts, {}, &Access::cost);
    constexpr float Further = 60;  // metres: a long way over the ground may end at what the map doesn't know
    std::erase_if(starts, [&](auto& start) { return start.cost > nearest.cost + Further; });
    auto beside = nearest.metres + knownEnds.front().metres;
    if (points.empty() || beside > (to - from).Length()) {
        auto across = Across(from, to, ground);
        if (points.empty() || !ground || (!across.empty() && LengthOf(from, across) <= beside))
            return across.empty() ? std::vector{to} : across;
    }
    auto leadsBack = [&](const Vector3& place) { return Dot(place - from, heading) < 0; };
    auto isOnRoad = starts.front().corners.empty();
    for (auto& start : starts) {
        if (!isOnRoad && leadsBack(start.corners.front())) start.cost += TurningRound;
    }
    auto [metres, by] = Through(from, starts);
    auto isBehind = [&](size_t point) {
        constexpr float Beside = 40;
        return isOnRoad && leadsBack(points[point]) && (points[point] - from).Length() < Beside;
    };
    for (size_t i = 0; i < metres.size(); ++i) {
        if (metres[i] < Never && isBehind(i)) metres[i] += TurningRound;
    }
    auto& left = knownLeft.metres;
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
    if (last == None) return {to};
    std::vector<Vector3> way;
    auto& end = knownEnds[knownLeft.by[last]];
    auto first = last;
    for (auto point = last; point != None; point = before[point]) way.push_back(points[first = point]);
    auto& start = starts[by[first]];
    way.insert(way.end(), start.corners.rbegin(), start.corners.rend());
    std::ranges::reverse(way);
    way.insert(way.end(), end.corners.rbegin(), end.corners.rend());
    way.push_back(to);
    return way;
}

}  // namespace Game
