#pragma once

#include <deque>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "game/world/people/Player.h"
#include "platform/navigation/WalkMap.h"
#include "tests/game/town/Roads.h"

namespace Game {

class ButtonVehicle;
class Health;
class VehicleDriver;
class VehicleSync;
class Weapon;

/// A player of average skill. He looks ten times a second and uses only what is on the screen: the
/// joystick, the steering wheel with its lever, the brake and the buttons.
///
/// AUTOPILOT_REACTION=0.3 makes him play like a beginner: he does everything that many seconds late and
/// inexactly, steers by taps on the keys, loses three seconds at an obstacle four times a minute, and
/// misses with half of his blows and shots.
class Hands {
public:
    static constexpr float Interval = 0.1f;  ///< seconds between two looks

    void LetGo();  ///< releases all controls
    void WalkTo(const Vector3& goal);
    void DriveTo(const Vector3& goal, bool stops, bool isRamming = false);
    void PushTo(const Vector3& goal);  ///< drives straight to the goal, into whatever stands there
    void DriveStraight(const Vector3& from, const Vector3& to);  ///< as fast as the car can go
    void GetIn(VehicleSync& car);
    void GetIn(const VehicleDriver& machine);
    void GetOut();
    void BackUp() { Steer(0, -1, false); }
    bool IsHeldUp() const { return stuckHere > 5 && (Place() - lastStuck).Length() < 4; }
    void Box(const Health& enemy);
    void Shoot(const SceneObject& target, float height, float range = 22);
    void Handcuff(const SceneObject& thief);

    static float Reaction();  ///< seconds by which he reacts late; 0 unless AUTOPILOT_REACTION is set
    static bool IsClumsy() { return Reaction() > 0; }

    static VehicleSync* Car();        ///< the car that the player drives, or null
    static VehicleDriver* Machine();  ///< the machine that the player drives, or null
    static SceneObject* Vehicle();    ///< the car or machine that the player drives, or null
    static Vector3 Place();
    static std::string Around();  ///< names of the objects close to the player

    int timesStuck = 0;
    Vector3 lastStuck;
    std::string obstacle;  ///< names of the objects where he was last stuck

private:
    void Do(std::function<void()> action);  ///< runs the action after his reaction time
    float Tremble(float most);
    void Steer(float wheel, int gear, bool brakes);
    void HoldKeys(float wheel, int gear, bool brakes);
    bool IsHeldUpByObstacle();
    void MissHalfOfTheBlows();
    void MissHalfOfTheShots();
    void Pull(Vector2 stick);
    bool TapGetIn(ButtonVehicle* button);
    void Aim(bool value);
    void Look(const Vector3& at);
    bool IsWedged();
    void CallTowTruck();
    bool IsStuck(bool wantsOn, float seconds);
    float SafeSpeed() const;
    float FreeAhead(float aside, float most) const;

    struct Decision {
        double time;
        std::function<void()> action;
    };
    std::deque<Decision> decisions;
    float tremor = 0;
    std::optional<WalkPoint> stood;
    std::optional<Roads> roads;
    std::vector<Vector3> way;
    Vector3 wayTo;
    size_t passed = 0;
    Vector3 stoodAt, wedgedAt;
    float owed = 0;            ///< how far the keys still have to turn the wheel
    float untilObstacle = 12;  ///< seconds until the next obstacle; negative while he stands at one
    bool hasSwung = false;
    const Weapon* held = nullptr;  ///< only compared, never dereferenced
    float spread = 0;              ///< how far this gun's shots spread in steady hands
    float wedged = 0, standing = 0, backing = 0, sidestep = 0, steered = 0, aiming = 0;
    const SceneObject* aimedAt = nullptr;  ///< only compared, never dereferenced
    int side = 1, stuckHere = 0;
};

}  // namespace Game
