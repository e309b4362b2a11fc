#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/core/Routine.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class CarAI;

/// Keeps a rival near the player, so that the race stays exciting for good and bad drivers. The rival drives
/// as fast as the player, a little ahead of him at the start and behind him at the finish. When the player
/// has given up, the rival drives at full speed, so that the race ends. Only a car that the player has to ram
/// still waits for him.
class RivalPace : public Component {
public:
    static void Describe(TypeBuilder<RivalPace>&) {}

    bool IsRacing() const;  ///< false before the start, and if the rival has lost his car
    // Metres to the finish
    float Left() const { return own.left; }
    float PlayersLeft() const { return player.left; }

    void OnEnable() override;

private:
    /// How far the rival or the player has got on the course.
    struct Runner {
        size_t nearest = 0;  ///< index of the waypoint in `course` that is nearest to him
        float left = 0;      ///< metres to the finish
    };
    static Routine Pace(RivalPace& self);
    bool KnowsCourse() const;
    bool HasPlayerGivenUp(float seconds);
    void FindCourse(const CarAI& driver);
    void Follow(Runner& runner, const Vector3& place) const;

    std::vector<Vector3> course;
    std::vector<float> left;  ///< metres to the finish from each waypoint in `course`
    Runner own, player;
    float playersPace = 0;     ///< the player's average speed, as a share of the rival's full speed
    float playersNearest = 0;  ///< the player's shortest distance to the finish so far, in metres
    float playersDelay = 0;    ///< seconds since the player came nearer to the finish
};

}  // namespace Game
