#include "game/world/city/DrivingWay.h"

#include <algorithm>
#include <limits>
#include <queue>

namespace Game {
namespace {

constexpr float Never = std::numeric_limits<float>::infinity();

/// All lanes' points in one row, so that a search needs no more than an index.
struct Points {
    std::vector<Vector3> at;
    std::vector<size_t> laneOf, firstOf;

    explicit Points(const std::vector<CityLane>& lanes) {
        for (size_t lane = 0; lane < lanes.size(); ++lane) {
            firstOf.push_back(at.size());
            at.insert(at.end(), lanes[lane].points.begin(), lanes[lane].points.end());
            laneOf.resize(at.size(), lane);
        }
    }

    /// How far each is from a place; Never for those of roads further away than the nearest one.
    std::vector<float> Around(const Vector3& place) const {
        constexpr float RoadWidth = 10;
        std::vector<float> away;
        away.reserve(at.size());
        for (auto& point : at) away.push_back((point - place).Length());
        auto nearest = away.empty() ? 0 : *std::ranges::min_element(away);
        for (auto& each : away) each = each > nearest + RoadWidth ? Never : each;
        return away;
    }
};

}  // namespace

std::vector<Vector3> FindDrivingWay(const std::vector<CityLane>& lanes, const Vector3& from,
                                    const Vector3& to) {
    constexpr size_t None = -1;
    Points points(lanes);
    auto metres = points.Around(from), left = points.Around(to);
    if (points.at.empty()) return {};
    auto toAndFromRoads = *std::ranges::min_element(metres) + *std::ranges::min_element(left);
    if (toAndFromRoads > (to - from).Length()) return {};
    std::vector<size_t> before(metres.size(), None);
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
        auto goOn = [&](size_t next) {
            auto there = here + (points.at[next] - points.at[point]).Length();
            if (there >= metres[next]) return;
            metres[next] = there;
            before[next] = point;
            open.emplace(there, next);
        };
        auto lane = points.laneOf[point];
        if (point + 1 < points.at.size() && points.laneOf[point + 1] == lane) {
            goOn(point + 1);
            continue;
        }
        for (auto next : lanes[lane].next) {
            if (next >= 0 && next < std::ssize(lanes) && !lanes[static_cast<size_t>(next)].points.empty())
                goOn(points.firstOf[static_cast<size_t>(next)]);
        }
    }
    std::vector<Vector3> way;
    for (; last != None; last = before[last]) way.push_back(points.at[last]);
    std::ranges::reverse(way);
    return way;
}

}  // namespace Game
