#pragma once

#include <vector>

#include "platform/navigation/Navigation.h"
#include "platform/scene/SceneObject.h"

namespace platform {

class Body;

/// Walks to a goal on the map of Navigation, and around obstacles. If its object has a Body that isn't
/// kinematic, it sets the velocity of the body, otherwise the position of the object. With `moves` off it
/// moves nothing, but still calculates Velocity(), so that other code can move the object.
class Navigator : public Component {
public:
    static void Describe(TypeBuilder<Navigator>& type);

    float speed = 3.5f;               ///< m/s
    float acceleration = 8;           ///< m/s²
    float turnSpeed = 360;            ///< degrees per second
    float stoppingDistance = 0;       ///< metres before the goal at which it stops
    float radius = 0.35f;             ///< metres; the room that it takes up when walkers avoid each other
    bool moves = true, turns = true;  ///< whether it moves and turns its object

    /// May be called in every frame: it costs nothing while the goal stays the same.
    void GoTo(const Vector3& goal);
    const Vector3& Goal() const { return goal; }
    void Halt(bool value) { isHalted = value; }  ///< true: it stops, but keeps its goal
    bool IsHalted() const { return isHalted; }
    /// Puts its object somewhere else at once, and stops it.
    void Warp(const Vector3& to);

    float RemainingDistance() const;  ///< metres along its way; 0 without a goal
    /// The velocity at which it walks or, with `moves` off, would walk; m/s.
    const Vector3& Velocity() const { return velocity; }
    /// Changes its velocity at once, but lets it walk along walls, not into them. Afterwards, it accelerates
    /// towards its goal again, or slows down to a stop if it has none.
    void SetVelocity(const Vector3& value);

    void OnEnable() override;
    void OnStep() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    static constexpr float Near = 0.1f;  ///< metres; closer than this to the goal, it has arrived

    /// The Body on its object, or null.
    Body* OwnBody() const;
    Body* DrivenBody() const;  ///< the body whose velocity it sets; null if it sets none
    bool IsIdle() const;
    void NoticePlace(const Body* body);
    void Stand(const Vector3& place);
    void FindWay();
    void PassCorners();
    Vector3 WantedVelocity() const;
    Vector3 AlongWalls(const Vector3& direction) const;
    void Move(Body* body);
    bool Guide(Body& body);
    bool FindGround(Body& body);
    void LetGo(Body* body);
    void Turn(Body* body, float seconds);

    Vector3 goal, wayTo;           ///< the current goal, and the goal of the way that FindWay() last found
    std::vector<Vector3> corners;  ///< where the way to `wayTo` turns, in order, and its end
    size_t corner = 0;             ///< index of the corner to which it walks now
    float rest = 0;                ///< length of the way from corners[corner] to its end, in metres
    float sinceWay = 0;            ///< seconds since FindWay() last searched or checked the way
    float remainedThen = 0;        ///< RemainingDistance() when `sinceWay` was 0, to notice when it is stuck
    float heldUp = 0;              ///< seconds for which the body has been much slower than `velocity`

    // State of Guide(), which keeps a walking body on the ground without collisions
    bool isGuiding = false;
    float onItsOwn = 0;   ///< seconds left until Guide() may move the body again instead of physics
    float ground = 0;     ///< height of the ground where the body will be when FindGround() is called next
    int stepsToLook = 0;  ///< number of steps until FindGround() is called next
    Vector3 given;  ///< velocity that Guide() gave the body; a different one means that something pushed it
    bool hasGoal = false, hasWay = false, isHalted = false;

    /// Cache for OwnBody(). It is renewed when the object's ComponentsVersion() differs from
    /// `seenComponents`.
    mutable Body* ownBody = nullptr;
    mutable uint32_t seenComponents = 0;

    Vector3 velocity;
    WalkPoint at;                  ///< place of its object on the map
    const WalkMap* map = nullptr;  ///< the map to which `at` belongs
    Vector3 before;                ///< position of its object one step earlier
    Vector3 shown;                 ///< position last given to its object, between `before` and `at`
    uint32_t seenPose = 0;  ///< PoseVersion() when `shown` was set; changes when other code moves the object
    InTheWay self;          ///< this navigator as an obstacle for others
};

}  // namespace platform
