#include "game/world/city/DrivingWay.h"

#include <algorithm>
#include <queue>

namespace Game {

DrivingWays::DrivingWays(const std::vector<CityLane>& lanes) {
    constexpr float AgainstTraffic = 1.3f;  // a metre against the traffic counts as this many metres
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

void DrivingWays::Reach(End& end, const Vector3& place, const DriveGround* ground,
                        const Vector3& heading) const {
    // Both in metres. A place that is at most `OnRoad` away from the middle of a lane is on the road.
    // `RoadWidth` is the width of all lanes together.
    constexpr float OnRoad = 7, RoadWidth = 10;
    auto nearest = Never;
    for (auto& point : points) nearest = std::min(nearest, (point - place).Length());
    end.ways.Forget();
    end.metres.assign(points.size(), Never);
    if (ground && nearest > OnRoad) {
        end.ways.Find(*ground, points, place, heading);
        std::ranges::transform(points, end.metres.begin(), [&](auto& at) { return end.ways.MetresTo(at); });
        if (std::ranges::min(end.metres) < Never) return;
        end.ways.Forget();
    }
    for (size_t i = 0; i < points.size(); ++i) {
        auto away = (points[i] - place).Length();
        if (away <= nearest + RoadWidth) end.metres[i] = away;
    }
}

std::vector<Vector3> DrivingWays::Find(const Vector3& from, const Vector3& to, const DriveGround* ground,
                                       const Vector3& heading, float turningRound) {
    if (points.empty()) return {to};
    if (knownGoal != to || knownGround != ground) {
        Reach(goal, to, ground, {});
        knownGoal = to;
        knownGround = ground;
    }
    Reach(start, from, ground, heading);
    auto beside = std::ranges::min(start.metres) + std::ranges::min(goal.metres);
    if ((to - from).Length() < beside && (!ground || ground->IsStraight(from, to))) return {to};
    auto roads =
        FindRoads(from, heading, turningRound, std::min(start.ways.MetresTo(to), goal.ways.MetresTo(from)));
    auto way = roads.empty() ? WayOffRoads(from, to) : WayAlong(roads);
    way.push_back(to);
    return way;
}

std::vector<size_t> DrivingWays::FindRoads(const Vector3& from, const Vector3& heading, float turningRound,
                                           float limit) {
    constexpr size_t None = -1;
    auto isBehind = [&, isOnRoad = start.ways.IsEmpty()](size_t point) {
        // Metres. A way that begins at a road point behind the car is longer by `turningRound`, but only if
        // the point is closer than this.
        constexpr float Beside = 40;
        auto way = points[point] - from;
        return isOnRoad && Dot(way, heading) < 0 && way.Length() < Beside;
    };
    auto& metres = start.metres;
    std::vector<size_t> before(points.size(), None);
    using Step = std::pair<float, size_t>;
    std::priority_queue<Step, std::vector<Step>, std::greater<>> open;
    for (size_t i = 0; i < metres.size(); ++i) {
        if (metres[i] == Never) continue;
        if (isBehind(i)) metres[i] += turningRound;
        open.emplace(metres[i], i);
    }
    auto last = None;
    while (!open.empty() && open.top().first < limit) {
        auto [here, point] = open.top();
        open.pop();
        if (here > metres[point]) continue;
        if (here + goal.metres[point] < limit) {
            limit = here + goal.metres[point];
            last = point;
        }
        for (auto& [next, length] : links[point]) {
            auto there = here + length;
            if (there >= metres[next]) continue;
            if (isBehind(next) && !isBehind(point)) there += turningRound;
            if (there >= metres[next]) continue;
            metres[next] = there;
            before[next] = point;
            open.emplace(there, next);
        }
    }
    std::vector<size_t> roads;
    for (auto point = last; point != None; point = before[point]) roads.push_back(point);
    std::ranges::reverse(roads);
    return roads;
}

std::vector<Vector3> DrivingWays::WayOffRoads(const Vector3& from, const Vector3& to) const {
    auto fromStart = start.ways.MetresTo(to), fromGoal = goal.ways.MetresTo(from);
    if (fromStart < Never && fromStart <= fromGoal) return start.ways.WayTo(to);
    if (fromGoal == Never) return {};
    auto way = goal.ways.WayTo(from);
    std::ranges::reverse(way);
    return way;
}

std::vector<Vector3> DrivingWays::WayAlong(const std::vector<size_t>& roads) const {
    std::vector<Vector3> way;
    if (!start.ways.IsEmpty()) way = start.ways.WayTo(points[roads.front()]);
    for (auto point : roads) way.push_back(points[point]);
    if (!goal.ways.IsEmpty()) {
        auto rest = goal.ways.WayTo(points[roads.back()]);
        way.insert(way.end(), rest.rbegin(), rest.rend());
    }
    return way;
}

}  // namespace Game
