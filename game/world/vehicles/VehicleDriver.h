#pragma once

#include "game/base/Static.h"
#include "game/world/vehicles/CameraParameters.h"
#include "platform/scene/AuthoredCalls.h"

namespace platform {
class Body;
}

namespace Game {

class Player;
class PlayerInteraction;
class VehicleController;
class VehicleStats;

/// The only seat of a machine, for example of an excavator. Passes the player's controls on to its
/// VehicleController. The machine can't be moved while nobody sits in it.
class VehicleDriver : public Component {
public:
    using CameraParameters = Game::CameraParameters;
    static void Describe(TypeBuilder<VehicleDriver>& type);

    AuthoredCalls OnDriverEnterEvent, OnDriverExitEvent;
    Ref<VehicleController> vehicleController;
    Ref<Component> transportingVehicleController;
    Ref<SceneObject> driverSeat, indicatorHintParent, getInHint;
    Ref<Body> rigid;
    CameraParameters cameraParameters;
    Ref<VehicleStats> vehicleStats;

    Player* playerDriver() const;  ///< null when nobody is inside
    bool isDriverInside() const { return playerDriver(); }
    Vector3 vehicleStartingPosition;
    Quaternion vehicleStartingRotation;

    float CurrentSpeed() const;  ///< km/h, below 0 backwards
    void DriverEnter(PlayerInteraction& driver);
    void DriverExit(PlayerInteraction& driver);  ///< puts him beside the machine
    void NoteGone(PlayerInteraction& driver);    ///< called when he has left, in whatever way
    void SetStartingPosition();                  ///< moves the machine back to where it first stood
    void IncreaseDrag(float dragAmount, float duration);
    void ResetDrag();
    void EnableKinematic();
    void DisableKinematic();

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;

private:
    static Routine Begin(VehicleDriver& driver);
    static Routine PutBackAgain(VehicleDriver& driver);
    void StoreStartingPose();
    void PutBack();
    void ReadControls();

    WeakRef<PlayerInteraction> lastDriver;  ///< his Ride tells whether he is still inside
};

}  // namespace Game
