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

/// A player of middling skill: looks ten times a second, and has no more than what is on the screen: the
/// joystick, the wheel with its lever, the brake, and the buttons.
///
/// With AUTOPILOT_REACTION=0.3 he stands for people who play for the first time: he does everything by so
/// many seconds late, and not exactly; steers by taps on the keys; loses three seconds at an obstacle four
/// times a minute; and half of his blows and shots miss.
class Hands {
public:
    static constexpr float Interval = 0.1f;  ///< seconds between two looks

    void LetGo();  ///< of everything
    void WalkTo(const Vector3& goal);
    void DriveTo(const Vector3& goal, bool stops, bool isRamming = false);
    void PushTo(const Vector3& goal);                            ///< straight there, whatever stands there
    void DriveStraight(const Vector3& from, const Vector3& to);  ///< as fast as the car goes
    void GetIn(VehicleSync& car);
    void GetIn(const VehicleDriver& machine);
    void GetOut();
    void BackUp() { Steer(0, -1, false); }
    bool IsHeldUp() const { return stuckHere > 5 && (Place() - lastStuck).Length() < 4; }
    void Box(const Health& enemy);
    void Shoot(const SceneObject& target, float height, float range = 22);
    void Handcuff(const SceneObject& thief);

    static float Reaction();  ///< seconds
    static bool IsClumsy() { return Reaction() > 0; }

    static VehicleSync* Car();        ///< that the player drives
    static VehicleDriver* Machine();  ///< the same
    static SceneObject* Vehicle();    ///< either
    static Vector3 Place();
    static std::string Around();  ///< names of what is very near

    int timesStuck = 0;
    Vector3 lastStuck;
    std::string obstacle;  ///< what was there

private:
    void Do(std::function<void()> action);  ///< as soon as he has reacted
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
    float owed = 0;            ///< that the keys have turned the wheel too little
    float untilObstacle = 12;  ///< seconds; below 0 he stands before one
    bool hasSwung = false;
    const Weapon* held = nullptr;  ///< only compared
    float spread = 0;              ///< of that gun in steady hands
    float wedged = 0, standing = 0, backing = 0, sidestep = 0, steered = 0, aiming = 0;
    const SceneObject* aimedAt = nullptr;  ///< only compared
    int side = 1, stuckHere = 0;
};

}  // namespace Game
