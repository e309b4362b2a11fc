#pragma once

#include "tests/game/town/Hands.h"

namespace Game {

class CombatZone;
class DemolitionBuilding;
class DroppedMoney;
class MissionGenericBase;
class MissionPart;
class ProgressGoal;

/// Knows what a mission wants, as its texts and the arrow tell the player, and plays it in steps of a
/// tenth of a second.
class Pilot {
public:
    void Play(const MissionPart& part);
    void Play(const MissionGenericBase& mission);  ///< for an endless mission or a bonus mission

    Hands hands;
    Vector3 enemy;
    std::ptrdiff_t standing = 0;  ///< number of enemies who still stand

private:
    void GoTo(const Vector3& goal, bool staysInside, bool isOnFoot);
    void Ram(const VehicleSync& car);
    void TakeCar(VehicleSync& car);
    void Jump(const Vector3& ramp, const Vector3& over);
    bool CrossLine(const SceneObject& line);
    void Work(const ProgressGoal& goal);
    void TakeMachine(VehicleDriver* machine);
    void TakeDown(const DemolitionBuilding& house);
    void Carry(const SceneObject& from, const SceneObject& to);
    void Roll(const SceneObject& road);
    void Fight(const CombatZone& zone);
    bool FightFromCover(const CombatZone& zone, const SceneObject& target);

    int stuckBefore = 0;
    float seeksCar = 0, clearsWay = 0;  ///< seconds
    std::ptrdiff_t stoodBefore = 0;
    float quiet = 0;  ///< seconds since somebody fell
    bool isBored = false, isJumping = false;
    bool isLoaded = false;           ///< his truck is full and on its way to unload
    bool isComingBack = false;       ///< rolls the road in the opposite direction
    std::optional<Vector3> walksTo;  ///< a place that no car can reach
};

}  // namespace Game
