#include "tests/game/town/Roads.h"

#include <algorithm>
#include <limits>
#include <queue>

#include "platform/navigation/Navigation.h"

namespace Game {
namespace {

struct Walk {
    std::vector<Vector3> corners;
    float metres = std::numeric_limits<float>::infinity();
};

/// Moves the corners of a way off the walls: people can brush past them, but a car needs room.
void KeepOffWalls(const Vector3& from, std::vector<Vector3>& corners) {
    constexpr float HalfWidth = 1.7f;
    auto last = from;
    for (size_t i = 0; i + 1 < corners.size(); ++i) {
        auto in = Normalized(corners[i] - last), out = Normalized(corners[i + 1] - corners[i]);
        last = corners[i];
        if ((out - in).Length() > 0.05f) corners[i] = corners[i] - Normalized(out - in) * HalfWidth;
    }
}

Walk FindWalk(const Vector3& from, const Vector3& to) {
    constexpr float Near = 6;
    auto straight = (to - from).Length();
    if (straight < Near) return {{}, straight};
    auto& map = Navigation::Current().map;
    auto start = map->Nearest(from), end = map->Nearest(to);
    Walk walk;
    if (!start || !end || !map->FindWay(*start, *end, walk.corners)) return {};
    walk.metres = 0;
    auto last = from;
    for (auto& corner : walk.corners) walk.metres += (corner - std::exchange(last, corner)).Length();
    KeepOffWalls(from, walk.corners);
    return walk;
}

}  // namespace

Roads::Roads() {
    auto& lanes = CityMap::Current().lanes;
    std::vector<int> first;
    for (auto& lane : lanes) {
        first.push_back(static_cast<int>(nodes.size()));
        for (size_t i = 0; i < lane.points.size(); ++i) {
            auto& from = lane.points[i + 1 < lane.points.size() ? i : i - 1];
            auto& to = lane.points[i + 1 < lane.points.size() ? i + 1 : i];
            nodes.push_back({lane.points[i], Normalized(to - from), {}});
            if (i > 0) nodes[nodes.size() - 2].next.push_back(static_cast<int>(nodes.size() - 1));
        }
    }
    for (size_t i = 0; i < lanes.size(); ++i) {
        auto last = static_cast<size_t>(first[i]) + lanes[i].points.size() - 1;
        for (auto next : lanes[i].next) nodes[last].next.push_back(first[static_cast<size_t>(next)]);
    }
}

std::vector<Vector3> Roads::FindWay(const Vector3& from, const Vector3& forward, const Vector3& to) const {
    constexpr float Turning = 25;  // metres of detour that are better than turning round
    // Metres; a goal may lie far from roads, for example on the promenade.
    constexpr float Beside = 60, Around = 150;
    using Entry = std::pair<float, int>;
    std::priority_queue<Entry, std::vector<Entry>, std::greater<>> open;
    std::vector<float> costs(nodes.size(), std::numeric_limits<float>::infinity());
    std::vector<int> before(nodes.size(), -1);
    auto reach = [&](int node, float cost, int from) {
        auto place = static_cast<size_t>(node);
        if (cost >= costs[place]) return;
        costs[place] = cost;
        before[place] = from;
        open.emplace(cost, node);
    };
    for (size_t i = 0; i < nodes.size(); ++i) {
        auto away = nodes[i].place - from;
        if (away.Length() > Beside) continue;
        auto isBack = away.Length() > 3 && Dot(away, forward) < 0;
        auto cost = 3 * FindWalk(from, nodes[i].place).metres +
                    Turning * (1 - Dot(nodes[i].direction, forward)) + (isBack ? Turning : 0);
        reach(static_cast<int>(i), cost, -1);
    }
    auto best = std::numeric_limits<float>::infinity();
    int goal = -1;
    while (!open.empty()) {
        auto [cost, node] = open.top();
        open.pop();
        auto& at = nodes[static_cast<size_t>(node)];
        if (cost > costs[static_cast<size_t>(node)]) continue;
        if (cost > best) break;
        auto straight = (at.place - to).Length();
        auto rest =
            straight < Around && cost + 4 * straight < best ? 4 * FindWalk(at.place, to).metres : best;
        if (cost + rest < best) {
            best = cost + rest;
            goal = node;
        }
        for (auto next : at.next)
            reach(next, cost + (nodes[static_cast<size_t>(next)].place - at.place).Length(), node);
    }
    std::vector<Vector3> way;
    for (auto node = goal; node >= 0; node = before[static_cast<size_t>(node)])
        way.push_back(nodes[static_cast<size_t>(node)].place);
    std::ranges::reverse(way);
    if (way.empty()) return FindWalk(from, to).corners;
    auto out = FindWalk(from, way.front()).corners, in = FindWalk(way.back(), to).corners;
    roadBegins = out.size();
    roadEnds = out.size() + way.size();
    way.insert(way.begin(), out.begin(), out.end());
    way.insert(way.end(), in.begin(), in.end());
    return way;
}

}  // namespace Game
