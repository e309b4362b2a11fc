#pragma once

#include <vector>

#include "platform/navigation/Navigation.h"
#include "platform/scene/SceneObject.h"

namespace platform {

class Body;

/// Walks the map to a goal at its own pace, a little aside of others. A Body beside it that others can push
/// is moved by its speed, any other object by its place; with `moves` off it only says where to.
class Navigator : public Component {
public:
    static void Describe(TypeBuilder<Navigator>& type);

    float speed = 3.5f;          ///< m/s
    float acceleration = 8;      ///< m/s²
    float turnSpeed = 360;       ///< degrees a second
    float stoppingDistance = 0;  ///< metres before the goal
    float radius = 0.35f;
    bool moves = true, turns = true;  ///< its object

    void GoTo(const Vector3& goal);  ///< costs nothing while the goal stays; may be called in every frame
    const Vector3& Goal() const { return goal; }
    void Halt(bool value) { isHalted = value; }  ///< stands, but keeps the goal
    bool IsHalted() const { return isHalted; }
    void Warp(const Vector3& to);

    float RemainingDistance() const;                      ///< along its way
    const Vector3& Velocity() const { return velocity; }  ///< at which it walks or would like to
    void SetVelocity(const Vector3& value) { velocity = value; }

    void OnEnable() override;
    void OnStep() override;
    void OnFrame() override;
    void OnDisable() override;

private:
    static constexpr float Near = 0.1f;  ///< metres that count as there

    Body* OwnBody() const;
    Body* Pushed() const;  ///< the body that it moves; none when it moves its object
    bool IsIdle() const;
    void NoticePlace(const Body* body);
    void Stand(const Vector3& place);
    void FindWay();
    void PassCorners();
    Vector3 WantedVelocity() const;
    void Move(Body* body);
    bool Guide(Body& body);
    bool FindGround(Body& body);
    void LetGo(Body* body);
    void Turn(Body* body, float seconds);

    Vector3 goal, wayTo;           ///< where it wants to be, and where its way leads
    std::vector<Vector3> corners;  ///< of the way
    size_t corner = 0;             ///< that it walks to
    float rest = 0;                ///< metres of the way after that
    float sinceWay = 0;            ///< seconds since the way was found or looked at
    float remainedThen = 0;        ///< metres
    float heldUp = 0;              ///< seconds for which its body has been slower than it wants to be

    // While it keeps its body on the ground itself
    bool isGuiding = false;
    float onItsOwn = 0;  ///< seconds for which its body is left to physics
    float ground = 0;    ///< height where it will be at the next look
    int stepsToLook = 0;
    Vector3 given;  ///< speed that its body should have
    bool hasGoal = false, hasWay = false, isHalted = false;

    mutable Body* ownBody = nullptr;
    mutable uint32_t seenComponents = 0;  ///< version of its object's, of which the body is one

    Vector3 velocity;
    WalkPoint at;
    const WalkMap* map = nullptr;  ///< that this is on
    Vector3 before;                ///< its place in the step before
    Vector3 shown;                 ///< between the two: where it has put its object
    uint32_t seenPose = 0;         ///< version of its object's
    InTheWay self;
};

}  // namespace platform
