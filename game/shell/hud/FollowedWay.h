#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "game/world/city/DrivingWay.h"
#include "platform/core/Math.h"

namespace Game {

/// A way that the player follows more or less closely. Take() replaces it only by a clearly shorter one. So
/// the player isn't sent back and forth between two ways of about the same length.
class FollowedWay {
public:
    /// Replaces the way if the new one is clearly shorter, or if the player has left the old one. `corners`
    /// is the new way from `from` to the goal; an empty list changes nothing.
    void Take(const Vector3& from, std::vector<Vector3> corners);
    void Forget() { corners.clear(); }
    void GoOnTo(const Vector3& goal);  ///< extends the way to a goal that has moved
    bool HasStrayed() const { return !corners.empty() && aside > strayDistance; }
    bool IsLeft() const { return corners.empty() || HasStrayed(); }

    /// Call Follow() with the player's place first. Then Nearest() is the nearest point of the way, and
    /// Ahead() the point that lies so many metres further along the way, or its end.
    void Follow(const Vector3& place);
    const Vector3& Nearest() const { return at; }
    Vector3 Ahead(float metres) const;
    /// Metres from Nearest() to the end of the way. If the driver has to turn round first, `turningRound` is
    /// added.
    float Rest() const;

    float strayDistance = 15;  ///< metres; a player farther away from the way has left it
    Vector3 heading;           ///< direction of the player's car; zero on foot
    float turningRound = DrivingWays::TurningRound;  ///< cost of a U-turn, in metres of driving

    bool LeadsBack() const;  ///< whether the driver has to turn round to follow the way

private:
    std::vector<Vector3> corners;  ///< from the start to the goal
    size_t next = 1;               ///< index of the next corner
    Vector3 at;                    ///< the player's nearest point on the way
    float aside = 0;               ///< metres from the player to `at`
};

}  // namespace Game
