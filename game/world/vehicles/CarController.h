#pragma once

#include <vector>

#include "game/world/vehicles/CarEngine.h"
#include "game/world/vehicles/Vehicle.h"
#include "platform/animation/Curve.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/AuthoredCalls.h"

namespace platform {
class Body;
class Wheel;
}  // namespace platform

namespace Game {

class CarAI;
class VehicleSync;

enum class EngineAudioOptions { Simple, FourChannel };
void DescribeType(TypeBuilder<EngineAudioOptions>& type);

/// Drives a car with four wheels. Either the player or its CarAI controls it.
class CarController : public Vehicle, public TouchListener {
public:
    static void Describe(TypeBuilder<CarController>& type);

    AuthoredCalls OnVehicleCollision, OnStartDriving;
    bool stopOnCollisionWithPlayer = false;

    // Driving. Torques are in Nm on each wheel, angles in degrees.
    float motorForce = 500, brakingForce = 2000, maxSteerAngle = 30;
    Curve steeringVelocityCurve{{{0, 1}, {100, 0.4f}}};  ///< share of maxSteerAngle by speed in km/h
    std::vector<Ref<Wheel>> wheelsCollider;              ///< the front wheels, then the rear wheels
    std::vector<Ref<SceneObject>> wheelsTransform;       ///< the visible wheels, in the same order
    float maxSpeedKMH = 70;
    bool clampSpeed = true;
    bool activateArcadeSteering = false;  ///< gives bots the steering help that players always have
    float targetDriftAngle = 35;          ///< degrees between the car's nose and its movement in a drift
    /// Degrees that are added to targetDriftAngle at full steering to the right, and subtracted at full
    /// steering to the left.
    float steerAngleContribution = 15;
    /// Newtons for each degree by which the car drifts beyond its target angle.
    float maxDriftAssistForce = 800;
    float intensityEsc = 0.1f;  ///< strength of the brakes that keep the car from skidding

    // Looks and sounds
    Ref<SceneObject> brakeLights, driveBackwardsLights, policeLightBar;
    bool forceShowPoliceLights = false;
    Ref<SceneObject> hitEffect, bloodEffect, splashEffect;
    int32_t CarHornID = 0;
    Ref<SceneObject> CarHornSoundTemplate;
    EngineAudioOptions engineSoundStyle = EngineAudioOptions::FourChannel;
    std::shared_ptr<Clip> lowAccelClip, lowDecelClip, highAccelClip, highDecelClip;
    float pitchMultiplier = 1, lowPitchMin = 1, lowPitchMax = 6, highPitchMultiplier = 0.25f;
    bool useDoppler = true;
    float dopplerLevel = 1;
    float m_RevRangeBoundary = 1;

    // For the camera that follows the car
    float Cameradistance = 6.4f, Cameraheight = 1.4f, CamerarotationDamping = 3, CameraheightDamping = 10;
    float CamerazoomRatio = 0.5f, CameradefaultFOV = 60;

    // The controls
    float horizontalInput = 0;    ///< steering, -1 (left) to 1 (right)
    float verticalInput = 0;      ///< throttle; below 0, the car drives backwards
    float brakingForceInput = 0;  ///< 0 to 1
    bool activeSlowdown = false;  ///< brakes gently, while nobody touches the controls
    bool stopCar = false;         ///< keeps the car still, whatever the controls say

    // What results from the controls
    float currentSpeed = 0;  ///< km/h
    float currentSteerAngle = 0, currentbreakForce = 0, calTorque = 0;
    bool areBrakeLightsOn = false, areReverseLightsOn = false;
    bool increaseCarDrag = true;  ///< adds drag, so that the car comes to rest; set while nobody drives it
    int demageCount = 0;          ///< damage by the last collision; 0 if the impact was slower than 10 m/s
    CarEngine engine;

    WeakRef<VehicleSync> vehicleSync;
    WeakRef<CarAI> carAI;
    WeakRef<Body> rigidbody;

    void ApplyInput(float horizontalInput, float verticalInput, float currentSteerAngle,
                    float currentbreakForce, float brakingForceInput);
    void StopCar(bool stopCar);
    void SetRevs(float value) { engine.Revs = value; }
    void Hold();  ///< pulls the handbrake until somebody drives
    void StartSound() { engine.StartSound(*this, Owner()); }
    void StopSound() { engine.StopSound(*this); }
    void CmdSetBrakeLights(bool value) { areBrakeLightsOn = value; }
    void CmdSetReverseLights(bool value) { areReverseLightsOn = value; }
    void CmdHorn(int hornID, const Vector3& position, const Quaternion& rotation,
                 const std::string& carServerObjectName);
    void EscModule();  ///< brakes the wheels of one side when the car skids, to turn it back on course
    void SpawnHitEffect(const Vector3& position, const Quaternion& rotation);
    void SpawnBloodEffect(const Vector3& position, const Quaternion& rotation);

    void OnEnable() override { StartRoutine(CarControllerRoutine(*this)); }
    void OnStart() override;
    void OnStep() override;
    void OnFrame() override;
    void OnLateFrame() override;
    void OnHit(const Hit& hit) override;

private:
    static Routine CarControllerRoutine(CarController& car);
    void GetInput();
    void FollowDriver();
    void SetDrag();
    void ClampSpeed();
    void ShowLights();
    void Splash();
    void HandleMotor();
    void HandleSteering();
    void ArcadeSteeringModule();
    bool HasDriver() const;
    bool IsIdle() const;

    Vector3 lastPosition;
    float _prevDriftError = 0;
    WeakRef<SceneObject> crashedInto;
    bool isInWater = false;
    double crashEnds = 0;  ///< game time until which touches of `crashedInto` belong to the same crash
};

}  // namespace Game
