#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "game/world/city/DrivingWay.h"
#include "platform/core/Math.h"

namespace Game {

/// A way that somebody goes along, more or less. It only gives way to one that is clearly shorter, so that
/// who follows it isn't sent to and fro between two that are about as long.
class FollowedWay {
public:
    void Take(const Vector3& from,
              std::vector<Vector3> corners);  ///< if it is better, or the old one was left
    void Forget() { corners.clear(); }
    void GoOnTo(const Vector3& goal);  ///< for one that moves: after it
    bool HasStrayed() const { return !corners.empty() && aside > strays; }
    bool IsLeft() const { return corners.empty() || HasStrayed(); }

    /// Where he is on it now. Then, where he should head for: so many metres ahead, or the end.
    void Follow(const Vector3& place);
    const Vector3& Nearest() const { return at; }
    Vector3 Ahead(float metres) const;
    float Rest() const;  ///< metres from where he is on it

    float strays = 15;                               ///< metres aside after which he has left it
    Vector3 heading;                                 ///< of a driver, to whom a way back is longer
    float turningRound = DrivingWays::TurningRound;  ///< metres by which it is longer to him

    bool LeadsBack() const;

private:
    std::vector<Vector3> corners;  ///< its beginning first
    size_t next = 1;               ///< corner that he comes to
    Vector3 at;                    ///< the nearest place on it
    float aside = 0;
};

}  // namespace Game
