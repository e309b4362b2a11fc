#pragma once

#include <vector>

#include "game/world/vehicles/Seat.h"
#include "platform/scene/AuthoredCalls.h"

namespace platform {
class Body;
class Clip;
}  // namespace platform

namespace Game {

class ButtonVehicle;
class CarAI;
class PlayerAI;
class PlayerInteraction;
class TrafficCar;
class Vehicle;
struct Ride;

/// The seats of a kit vehicle. Characters ask to get in and out; what doesn't fit a seat's state is ignored.
///
///     Free ── RequestEntering ──> Entering ── after the animation ──> Seated
///      ^                                                               │ │ │
///      ├────────────── ExitingInstant (from any state) ────────────────┘ │ │
///      ├── after the animation ── Exiting <────────── RequestExiting ────┘ │
///      └── after the animation ── Dragged out <── another wants to drive ──┘
///
/// The character's own part of all this is PlayerInteraction's.
class VehicleSync : public Component {
public:
    static void Describe(TypeBuilder<VehicleSync>& type);

    AuthoredCalls OnPlayerEntering, OnPlayerEntered, OnBotEntering, OnBotEntered, OnBotExit, OnPlayerExit;
    Ref<ButtonVehicle> buttonVehicle;  ///< found below this when it is not set
    float EnterAnimationDuration = 1;  ///< of leaving, too; the player's get-out changes it by speed
    float EnterAnimationShortenedDuration = 0.5f;
    float KickOutAnimationDuration = 4.9f;
    std::vector<Seat> _seats;
    std::shared_ptr<Clip> openDoorSound, closeDoorSound;
    Ref<SceneObject> cameraTargetPoint;     ///< none: the vehicle itself
    std::vector<Ref<PlayerAI>> _aiPlayers;  ///< who sits here from the start, seat by seat

    WeakRef<Body> _rigidBody;
    WeakRef<Vehicle> _vehicle;
    WeakRef<CarAI> _carAI;
    bool AI = false;            ///< a bot has asked for a seat, and none has left since
    bool isInitalized = false;  ///< stands on its own wheels, see InitializedAutonomousVehicle()
    bool isLockedNoBought = false, isLocked = false;
    bool wasUsed = false;
    WeakRef<SceneObject> radio;

    // Answered by the characters, each of whom knows where he is: see Ride
    bool isPlayerInside() const;               ///< the player has asked for one and hasn't left
    PlayerInteraction* _vehicleOwner() const;  ///< who has the driver's seat

    void RequestEntering(int seatID, PlayerInteraction& player, bool forcedEnter, bool driverKickedOut,
                         bool instant);
    void SeatAtOnce(PlayerInteraction& driver);  ///< somebody who has been driving all along
    void FrightenDriver();                       ///< he stops and runs away
    void RequestExiting(PlayerInteraction& player, bool forcedExit);
    void ExitingInstant(PlayerInteraction& player);  ///< in any state: the character is free at once
    void NoteGone(PlayerInteraction& player,
                  const Ride& ride);  ///< he has just ended his ride, not by exiting
    void Vacate(const Seat& seat);    ///< nobody there drives any further
    void RequesExitingAll();
    void LockVehicle() { isLocked = true; }
    void UnlockVehicle();
    bool HasOwnDriver() const { return !_aiPlayers.empty() && _aiPlayers[0]; }
    int GetSeatIDPlayer(const PlayerInteraction& player) const;  ///< -1 without one
    void EnableCarForDriver(bool canDrive);
    void PlayerEnters(PlayerInteraction& player, int seatID, bool forcedEnter);
    void RpcPlayerEnters(PlayerInteraction& player, int seatID, bool forcedEnter);
    void PlayerExits(PlayerInteraction& player, bool forcedExit);
    void PlayerKickOut(PlayerInteraction& player, int seatID);
    void PlayDoorAnimations(Seat& seat, float animationDuration, bool forcedEnter, bool forcedExit,
                            bool driverKickedOut, bool isExiting);
    void PlayClipAt(const std::shared_ptr<Clip>& clip, const Vector3& position, float volume,
                    float minDistance, float maxDistance);

    /// At the first request for a seat: a car of the traffic leaves the traffic and becomes one of its own.
    /// It leaves a copy behind for the next one who wants a car.
    void InitializedAutonomousVehicle();

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;

private:
    void BeginRide();
    void EndRide();
    void DragOut(Seat& seat, PlayerInteraction& player, int seatID);
    static Routine StopAndRun(VehicleSync& self, WeakRef<PlayerInteraction> driver);
    static Routine EnterProcedure(WeakRef<VehicleSync> vehicle, PlayerInteraction& player, float duration);
    static Routine MoveDoor(VehicleSync& self, Seat& seat, float duration, bool forcedEnter, bool forcedExit,
                            bool isExiting);
    VehicleSync* LeaveSuccessor(TrafficCar& traffic);
    void SwitchOn();
};

}  // namespace Game
