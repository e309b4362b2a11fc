#include "game/shell/hud/FollowedWay.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace Game {

bool FollowedWay::LeadsBack() const {
    // Compares `heading` with the direction to the point that lies `Near` metres ahead on the way. The way
    // leads back if the angle between them is larger than 120 degrees. `Half` is the cosine of that angle.
    constexpr float Near = 15, Half = -0.5f;
    auto way = Ahead(Near) - at;
    return Dot(way, heading) < Half * way.Length() * heading.Length();
}

float FollowedWay::Rest() const {
    auto metres = LeadsBack() ? turningRound : 0;
    auto last = at;
    for (auto i = next; i < corners.size(); ++i)
        metres += (corners[i] - std::exchange(last, corners[i])).Length();
    return metres;
}

void FollowedWay::Take(const Vector3& from, std::vector<Vector3> found) {
    constexpr float Clearly = 0.8f;
    if (found.empty()) return;
    FollowedWay other;
    other.corners = std::move(found);
    other.corners.insert(other.corners.begin(), from);
    other.at = from;
    other.strayDistance = strayDistance;
    other.heading = heading;
    other.turningRound = turningRound;
    if (IsLeft() || other.Rest() < Clearly * (aside + Rest())) *this = std::move(other);
}

void FollowedWay::GoOnTo(const Vector3& goal) {
    if (!corners.empty()) corners.push_back(goal);
}

/// Searches only the next 40 metres of the way. If the way comes back along the same street later, the
/// nearest point would otherwise jump to that part. Small differences in height are ignored, because a driver
/// sits above the street.
void FollowedWay::Follow(const Vector3& place) {
    constexpr float Reach = 40, Above = 2.5f;  // metres; a bridge is higher than that above the water
    if (corners.size() < 2) return;
    auto first = next;
    auto ahead = -(at - corners[first - 1]).Length();
    aside = std::numeric_limits<float>::max();
    for (auto i = first; i < corners.size() && ahead < Reach; ++i) {
        auto &from = corners[i - 1], &to = corners[i];
        auto way = to - from;
        auto length = way.Length();
        auto share = length > 1e-3f ? std::clamp(Dot(place - from, way) / (length * length), 0.0f, 1.0f) : 1;
        auto nearest = from + way * share;
        auto off = nearest - place;
        if (std::abs(off.y) < Above) off.y = 0;
        ahead += length;
        if (off.Length() >= aside) continue;
        aside = off.Length();
        at = nearest;
        next = i;
    }
}

Vector3 FollowedWay::Ahead(float metres) const {
    auto last = at;
    for (auto i = next; i < corners.size(); ++i) {
        auto way = corners[i] - last;
        if (way.Length() >= metres) return last + way * (metres / way.Length());
        metres -= way.Length();
        last = corners[i];
    }
    return last;
}

}  // namespace Game
