#pragma once

#include <vector>

#include "game/base/Static.h"
#include "game/world/vehicles/Ride.h"
#include "platform/core/Routine.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/AuthoredCalls.h"

namespace platform {
class Animator;
}

namespace Game {

class ButtonVehicle;
class Health;
class Player;

/// Lets a character, the player or a bot, get into vehicles and out of them, drag others out of theirs, and
/// put them in handcuffs. VehicleSync manages the seats.
class PlayerInteraction : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<PlayerInteraction>& type);

    static inline StaticEvent<bool> PlayerInOutVehicleEvent;  ///< true: the player has got in; false: out
    static inline Static<bool> playerInVehicle{false};
    static bool PlayerInVehicle() { return playerInVehicle; }
    static void ChangeStatePlayerInOutVehicle(bool state);

    AuthoredCalls HandcuffedEvent, OnPlayerImmobilized;

    float stepOutDuration = 2.45f;  ///< seconds that it takes to leave a car that hardly moves

    WeakRef<Animator> _anim;
    WeakRef<Health> health;
    float currentVehicleVelocity = 0;  ///< km/h; the vehicle's speed when the player last asked to get out
    int currentVehicleType = 0;        ///< 1: car, 2: aeroplane, 0: he hasn't left any yet
    bool isPuttingHandcuff = false, isHandcuffed = false;

    Player* player() const;  ///< the Player component on the same object
    bool IsPlayer() const;   ///< false for a bot

    Ride ride;  ///< the vehicle that he uses; the next functions read it
    bool inVehicle() const { return ride.IsInside(); }
    VehicleSync* _myVehicle() const { return inVehicle() ? ride.car.Get() : nullptr; }
    VehicleDriver* _myVehicleDriver() const { return ride.machine.Get(); }
    SceneObject* _transformToStickTo() const;  ///< where he is held while he drags somebody out; else null
    bool Holds(const Seat& seat) const;

    // For the player only
    void GetInVehicle(VehicleSync* vehicleSync);
    void GetInVehicle(VehicleDriver* vehicleDriver);
    void GetOutVehicle();
    /// Call this in each physics step while the character stands beside a vehicle that he can enter. Of all
    /// such vehicles, only the nearest shows its button.
    void Offer(ButtonVehicle& button);

    // For every character
    void RequestEntering(VehicleSync& vehicleSync, int seatID, bool forcedEnter, bool driverKickedOut);
    void RequestExiting();
    void InstantExitVehicle();  ///< ends the ride at once; he stays where he is
    void StepOutAtOnce();       ///< ends the ride at once and puts him beside the vehicle
    void BlockPlayer(bool block, bool blockCamera);  ///< switches his colliders off or on

    // Called by VehicleSync
    void EnterVehicle(VehicleSync& vehicleToEnter, int animID);
    void ExitVehicle(Seat& seat, float animDuration, int animID, bool forcedExit);
    void KickOutOtherPlayer(SceneObject* pointToTeleport, float animDuration, VehicleSync& vehicle,
                            bool forcedEnter);
    /// Starts the routine that leads to the next stage of the ride, and ends the previous one.
    void Pass(Routine next);
    void Take(VehicleSync& vehicle, Seat& seat, Ride::Stage stage);

    bool IsOfferedVehicle() const { return !offers.empty(); }
    void FindAndHandcuff();
    void Handcuff(PlayerInteraction* enemy);  ///< null: does nothing
    void Handcuffed(SceneObject& policeman);

    void OnCreate() override;
    void OnFrame() override;
    void OnInside(Collider& other) override;
    void OnEnable() override;
    /// Resets `isPuttingHandcuff`: the routine that would do this ends when the component is disabled, for
    /// example when the player changes to another character.
    void OnDisable() override { isPuttingHandcuff = false; }
    void OnDestroy() override;

private:
    struct VehicleOffer {
        WeakRef<ButtonVehicle> button;
        double until;  ///< game time at which the offer expires
    };
    bool CanGetIn() const;
    bool HasVehicle() const;
    PlayerInteraction* FindWanted() const;
    PlayerInteraction* LetSitterRise(float reach) const;
    void Pin(bool isPinned);
    void Sit();
    void StandOutside();
    void EndRide();
    void GetOutOfDriverVehicle();
    void ShowOffer();
    void WithdrawOffers(double until);
    void HideHint(bool isHidden) const;
    SceneObject* Vehicle() const;
    void LookOn() const;
    static Routine Leave(PlayerInteraction& self, WeakRef<SceneObject> enterPoint, float duration,
                         bool isForced);
    static Routine KickOut(PlayerInteraction& self, float duration, bool forcedEnter, bool staysOutside);
    static Routine HandcuffRoutine(PlayerInteraction& self);

    Routine changing;  ///< leads to the next stage of the ride
    std::vector<VehicleOffer> offers;
};

}  // namespace Game
