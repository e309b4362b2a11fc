#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/core/Routine.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class CarAI;

/// Makes a rival a match for good and bad drivers. He drives as well as the player has driven in this race so
/// far, but in his own car. So a crash costs the player time, and turbo gains him some. When the player has
/// given up, the rival drives at full speed, so that the race ends. Only a car that the player has to ram
/// waits for him.
class RivalPace : public Component {
public:
    static void Describe(TypeBuilder<RivalPace>& type) { type.Field<&RivalPace::strength>(); }

    float strength = 1;  ///< from 0 for the slowest car of the field to 1 for the fastest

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
    static constexpr float Interval = 0.5f;  ///< seconds between two decisions
    static Routine Pace(RivalPace& self);
    static float PlayersFullSpeed(const CarAI& driver);
    float RacingPace(float playersSpeed);
    float ChasedPace(float playersSpeed);
    float SafeSpeed() const;
    bool KnowsCourse() const;
    bool HasPlayerGivenUp();
    void FindCourse(const CarAI& driver);
    void Follow(Runner& runner, const Vector3& place) const;

    std::vector<Vector3> course;
    std::vector<float> left;  ///< metres to the finish from each waypoint in `course`
    Runner own, player;
    float finalLead = 0;  ///< intended lead at the finish in metres; differs from race to race
    /// The player's average speed, as a share of his car's full speed. For a car that he has to ram, a share
    /// of that car's full speed.
    float playersPace = 0;
    float seconds = 0;         ///< time that this average includes; only used in races
    float playersNearest = 0;  ///< the player's shortest distance to the finish so far, in metres
    float playersDelay = 0;    ///< seconds since the player came nearer to the finish
};

}  // namespace Game
