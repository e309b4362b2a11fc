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

/// The driver's seat of a machine that runs on a VehicleController. Nobody inside, it stands frozen.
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

    Player* playerDriver() const;  ///< none when it is empty
    bool isDriverInside() const { return playerDriver(); }
    Vector3 vehicleStartingPosition;
    Quaternion vehicleStartingRotation;

    float CurrentSpeed() const;  ///< km/h, below 0 backwards
    void DriverEnter(PlayerInteraction& driver);
    void DriverExit(PlayerInteraction& driver);  ///< he stands beside it, ready for the next one
    void NoteGone(PlayerInteraction& driver);    ///< he has just left it, in whatever way
    void SetStartingPosition();                  ///< back to where it first stood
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

    WeakRef<PlayerInteraction> lastDriver;  ///< whose Ride knows whether he is still there
};

}  // namespace Game
