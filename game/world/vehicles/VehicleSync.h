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

/// Manages the seats of a car or an aeroplane. A request to get in or out is ignored if it doesn't fit the
/// seat's state.
///
///     Free ── RequestEntering ──> Entering ── after the animation ──> Seated
///      ^                                                               │ │ │
///      ├────────────── ExitingInstant (from any state) ────────────────┘ │ │
///      ├── after the animation ── Exiting <────────── RequestExiting ────┘ │
///      └── after the animation ── Dragged out <── another wants to drive ──┘
///
/// PlayerInteraction does the character's part of this.
class VehicleSync : public Component {
public:
    static void Describe(TypeBuilder<VehicleSync>& type);

    AuthoredCalls OnPlayerEntering, OnPlayerEntered, OnBotEntering, OnBotEntered, OnBotExit, OnPlayerExit;
    Ref<ButtonVehicle> buttonVehicle;  ///< if null, it is found below this object
    /// Seconds for getting in or out. PlayerInteraction changes it when the player gets out: it depends on
    /// the vehicle's speed.
    float EnterAnimationDuration = 1;
    float EnterAnimationShortenedDuration = 0.5f;
    float KickOutAnimationDuration = 4.9f;
    std::vector<Seat> _seats;
    std::shared_ptr<Clip> openDoorSound, closeDoorSound;
    Ref<SceneObject> cameraTargetPoint;     ///< what the camera follows; null: the vehicle itself
    std::vector<Ref<PlayerAI>> _aiPlayers;  ///< bots who sit here from the start; same order as `_seats`

    WeakRef<Body> _rigidBody;
    WeakRef<Vehicle> _vehicle;
    WeakRef<CarAI> _carAI;
    /// Set when a bot gets in, reset when a bot gets out. While it is set, the player can't be a passenger.
    bool AI = false;
    bool isInitalized = false;  ///< whether InitializedAutonomousVehicle() has run
    bool isLockedNoBought = false, isLocked = false;
    bool wasUsed = false;
    WeakRef<SceneObject> radio;

    bool isPlayerInside() const;  ///< true from when the player starts to get in until he starts to get out
    PlayerInteraction* _vehicleOwner() const;  ///< the character in the driver's seat, or null

    void RequestEntering(int seatID, PlayerInteraction& player, bool forcedEnter, bool driverKickedOut,
                         bool instant);
    void SeatAtOnce(PlayerInteraction& driver);  ///< puts him into the driver's seat without an animation
    void FrightenDriver();                       ///< if a bot drives, he stops, gets out and runs away
    void RequestExiting(PlayerInteraction& player, bool forcedExit);
    void ExitingInstant(PlayerInteraction& player);  ///< without an animation, whatever the seat's state
    /// PlayerInteraction calls this when a character's ride has ended. `ride` is its last state.
    void NoteGone(PlayerInteraction& player, const Ride& ride);
    /// Call this when somebody has left the seat. If it is the driver's seat, the car brakes.
    void Vacate(const Seat& seat);
    void RequesExitingAll();
    void LockVehicle() { isLocked = true; }
    void UnlockVehicle();
    bool HasOwnDriver() const { return !_aiPlayers.empty() && _aiPlayers[0]; }
    int GetSeatIDPlayer(const PlayerInteraction& player) const;  ///< -1 if he has no seat here
    void EnableCarForDriver(bool canDrive);
    void PlayerEnters(PlayerInteraction& player, int seatID, bool forcedEnter);
    void RpcPlayerEnters(PlayerInteraction& player, int seatID, bool forcedEnter);
    void PlayerExits(PlayerInteraction& player, bool forcedExit);
    void PlayerKickOut(PlayerInteraction& player, int seatID);
    void PlayDoorAnimations(Seat& seat, float animationDuration, bool forcedEnter, bool forcedExit,
                            bool driverKickedOut, bool isExiting);
    void PlayClipAt(const std::shared_ptr<Clip>& clip, const Vector3& position, float volume,
                    float minDistance, float maxDistance);

    /// Called at the first request for a seat. Takes the vehicle out of its traffic car and makes it
    /// independent. An inactive copy stays in the traffic car, for the next time that somebody takes it.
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
