#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/core/Routine.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class CarAI;

/// Keeps a race open: a rival drives the more slowly, the further he is ahead of where he should be. That is
/// before the player at first and behind him at last, so that bumps can be made good, and who drives well has
/// somebody in his mirror. Out of the player's sight he nearly waits, until the player has given up: then he
/// drives at full pace, so that the race ends.
class RivalPace : public Component {
public:
    static void Describe(TypeBuilder<RivalPace>&) {}

    bool IsRacing() const;  ///< once he drives; whoever has lost his car doesn't
    // Metres to the finish
    float Left() const { return own.left; }
    float PlayersLeft() const { return player.left; }

    void OnEnable() override;

private:
    /// Somebody's place on the way to the finish.
    struct Runner {
        size_t next = 0;  ///< corner
        float left = 0;   ///< metres
    };
    static Routine Pace(RivalPace& self);
    bool KnowsCourse() const;
    bool HasPlayerGivenUp(float seconds);
    void FindCourse(const CarAI& driver);
    void Follow(Runner& runner, const Vector3& place) const;

    std::vector<Vector3> course;
    std::vector<float> left;  ///< metres to the finish from each corner
    Runner own, player;
    float playersNearest = 0;  ///< metres to the finish, the least that the player has reached
    float playersDelay = 0;    ///< seconds since he reached it
};

}  // namespace Game
