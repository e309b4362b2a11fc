#include "game/world/city/DriveGround.h"

#include <algorithm>
#include <cmath>
#include <cstring>

#include "platform/core/Checksum.h"
#include "platform/navigation/WalkMap.h"

namespace Game {
namespace {

struct Step {
    int x, z;
    float metres;
};
constexpr float Aslant = 1.414f;
constexpr Step Steps[] = {{1, 0, 1},      {-1, 0, 1},      {0, 1, 1},       {0, -1, 1},
                          {1, 1, Aslant}, {1, -1, Aslant}, {-1, 1, Aslant}, {-1, -1, Aslant}};

bool IsInside(int x, int z) { return x >= 0 && z >= 0 && x < DriveGround::Side && z < DriveGround::Side; }

}  // namespace

/// The file consists of the squares and their checksum.
std::shared_ptr<DriveGround> DriveGround::Read(std::span<const std::byte> file) {
    auto ground = std::make_shared<DriveGround>();
    auto size = ground->squares.size();
    uint32_t checksum;
    if (file.size() != size + sizeof checksum) return nullptr;
    std::memcpy(&checksum, file.data() + size, sizeof checksum);
    if (checksum != Checksum(file.first(size))) return nullptr;
    std::memcpy(ground->squares.data(), file.data(), size);
    return ground;
}

std::vector<std::byte> DriveGround::Write() const {
    auto bytes = std::as_bytes(std::span(squares));
    std::vector<std::byte> file(bytes.begin(), bytes.end());
    auto checksum = Checksum(bytes);
    auto end = std::as_bytes(std::span(&checksum, 1));
    file.insert(file.end(), end.begin(), end.end());
    return file;
}

int DriveGround::SquareAt(float metres) { return static_cast<int>(std::floor(metres)) + Side / 2; }

Vector3 DriveGround::MiddleOf(int x, int z, float height) {
    constexpr float Middle = 0.5f - Side / 2;
    return {static_cast<float>(x) + Middle, height, static_cast<float>(z) + Middle};
}

DriveGround::Kind DriveGround::At(int x, int z) const {
    return IsInside(x, z) ? squares[static_cast<size_t>(z) * Side + static_cast<size_t>(x)] : Kind::Shut;
}

void DriveGround::Mark(const WalkMap& map, const Vector3& start, Kind kind) {
    auto first = map.Nearest(start);
    if (!first) return;
    struct Reached {
        int x, z;
        WalkPoint at;
    };
    std::vector<Reached> open{{SquareAt(first->place.x), SquareAt(first->place.z), *first}};
    std::vector<bool> known(squares.size());
    while (!open.empty()) {
        auto [x, z, at] = open.back();
        open.pop_back();
        for (auto step : std::span(Steps).first(4)) {
            auto nextX = x + step.x, nextZ = z + step.z;
            auto number = static_cast<size_t>(nextZ) * Side + static_cast<size_t>(nextX);
            auto middle = MiddleOf(nextX, nextZ, at.place.y);
            if (!IsInside(nextX, nextZ) || known[number] || !map.IsFree(at, middle)) continue;
            known[number] = true;
            squares[number] = std::max(squares[number], kind);
            open.push_back({nextX, nextZ, map.Walk(at, middle)});
        }
    }
}

bool DriveGround::IsStraight(const Vector3& from, const Vector3& to, Kind kind) const {
    constexpr float Step = 0.5f;
    auto way = to - from;
    for (float metres = 0; metres < way.Length(); metres += Step) {
        auto place = from + way * (metres / way.Length());
        if (At(SquareAt(place.x), SquareAt(place.z)) < kind) return false;
    }
    return true;
}

int WaysAround::NumberOf(const Vector3& place) const {
    auto x = DriveGround::SquareAt(place.x) - west, z = DriveGround::SquareAt(place.z) - south;
    return x < 0 || z < 0 || x >= Side || z >= Side ? -1 : x + z * Side;
}

Vector3 WaysAround::PlaceOf(int number) const {
    return DriveGround::MiddleOf(west + number % Side, south + number / Side, start.y);
}

/// Dijkstra's algorithm. Instead of a priority queue, it has a list of squares for each whole metre of cost.
/// Each step to a neighbouring square costs more than 1, so that square is always in a later list. The
/// order within a list therefore doesn't matter.
void WaysAround::Find(const DriveGround& over, const std::vector<Vector3>& roads, const Vector3& from,
                      const Vector3& heading) {
    constexpr float Unpaved = 1.75f, Tight = 15;  // cost per metre on Open and Tight squares; on roads 1
    // Within `Turning` metres of the start, each metre behind the car costs `Behind` more, since the car has
    // to turn round first.
    constexpr float Turning = 10, Behind = 6;
    // Squares within this many metres of the start count as Open, so that a car beside a wall can get away.
    constexpr float Beside = 3;
    // `Most` is the greatest cost of a way. `Further` is how much the cost may grow after the search has
    // reached the first road point.
    constexpr size_t Most = 300, Further = 100;
    ground = &over;
    start = from;
    west = DriveGround::SquareAt(from.x) - Reach;
    south = DriveGround::SquareAt(from.z) - Reach;
    metres.assign(Side * Side, Never);
    previous.assign(Side * Side, -1);
    isRoad.assign(Side * Side, false);
    for (auto& road : roads) {
        if (auto number = NumberOf(road); number >= 0) isRoad[static_cast<size_t>(number)] = true;
    }
    open.resize(Most + 1);
    auto first = NumberOf(from);
    metres[static_cast<size_t>(first)] = 0;
    open[0].push_back(first);
    auto last = Most;
    for (size_t away = 0; away <= Most; ++away) {
        for (size_t i = 0; i < open[away].size() && away <= last; ++i) {
            auto number = open[away][i];
            auto here = metres[static_cast<size_t>(number)];
            if (static_cast<size_t>(here) < away) continue;
            if (isRoad[static_cast<size_t>(number)]) last = std::min(last, away + Further);
            for (auto& step : Steps) {
                auto x = number % Side + step.x, z = number / Side + step.z;
                if (x < 0 || z < 0 || x >= Side || z >= Side) continue;
                Vector3 aside{static_cast<float>(x - Reach), 0, static_cast<float>(z - Reach)};
                auto kind = aside.Length() < Beside ? DriveGround::Kind::Open : over.At(west + x, south + z);
                if (kind == DriveGround::Kind::Shut) continue;
                auto each = kind == DriveGround::Kind::Open ? Unpaved : Tight;
                if (aside.Length() < Turning && Dot(aside, heading) < 0) each += Behind;
                auto there = here + step.metres * each;
                auto next = static_cast<size_t>(x + z * Side);
                if (there >= metres[next] || there > Most) continue;
                metres[next] = there;
                previous[next] = number;
                open[static_cast<size_t>(there)].push_back(static_cast<int>(next));
            }
        }
        open[away].clear();
    }
}

float WaysAround::MetresTo(const Vector3& place) const {
    auto number = IsEmpty() ? -1 : NumberOf(place);
    return number < 0 ? Never : metres[static_cast<size_t>(number)];
}

std::vector<Vector3> WaysAround::WayTo(const Vector3& place) const {
    std::vector<Vector3> squares, corners;
    for (auto number = NumberOf(place); number >= 0; number = previous[static_cast<size_t>(number)])
        squares.push_back(PlaceOf(number));
    std::ranges::reverse(squares);
    auto last = start;
    for (size_t i = 1; i + 1 < squares.size(); ++i) {
        if (!ground->IsStraight(last, squares[i + 1])) corners.push_back(last = squares[i]);
    }
    return corners;
}

}  // namespace Game
