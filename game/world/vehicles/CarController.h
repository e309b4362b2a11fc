#pragma once

#include <vector>

#include "game/world/vehicles/Vehicle.h"
#include "platform/animation/Curve.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/AuthoredCalls.h"

namespace platform {
class Body;
class Clip;
class SoundSource;
class Wheel;
}  // namespace platform

namespace Game {

class CarAI;
class VehicleSync;

enum class EngineAudioOptions { Simple, FourChannel };
void DescribeType(TypeBuilder<EngineAudioOptions>& type);

/// Drives a kit vehicle on four wheels, as the player's controls or its CarAI say.
class CarController : public Vehicle, public TouchListener {
public:
    static void Describe(TypeBuilder<CarController>& type);

    AuthoredCalls OnVehicleCollision, OnStartDriving;
    bool stopOnCollisionWithPlayer = false;

    // Driving. Torques are Nm on each wheel, angles degrees.
    float motorForce = 500, brakingForce = 2000, maxSteerAngle = 30;
    Curve steeringVelocityCurve{{{0, 1}, {100, 0.4f}}};  ///< share of the steering over km/h
    std::vector<Ref<Wheel>> wheelsCollider;              ///< the front ones, then the rear ones
    std::vector<Ref<SceneObject>> wheelsTransform;       ///< that look like them
    float maxSpeedKMH = 70;
    bool clampSpeed = true;
    bool activateArcadeSteering = false;  ///< helps bots to steer, too
    float targetDriftAngle = 35;          ///< that the drift assist keeps
    float steerAngleContribution = 15;    ///< added to it at full steering
    float maxDriftAssistForce = 800;      ///< N for each degree

    // Looks and sounds
    Ref<SceneObject> brakeLights, driveBackwardsLights, policeLightBar;
    bool forceShowPoliceLights = false;
    Ref<SceneObject> hitEffect, bloodEffect;
    int32_t CarHornID = 0;
    Ref<SceneObject> CarHornSoundTemplate;
    EngineAudioOptions engineSoundStyle = EngineAudioOptions::FourChannel;
    std::shared_ptr<Clip> lowAccelClip, lowDecelClip, highAccelClip, highDecelClip;
    float pitchMultiplier = 1, lowPitchMin = 1, lowPitchMax = 6, highPitchMultiplier = 0.25f;
    bool useDoppler = true;
    float dopplerLevel = 1;
    float m_RevRangeBoundary = 1;

    // For the camera that follows it
    float Cameradistance = 6.4f, Cameraheight = 1.4f, CamerarotationDamping = 3, CameraheightDamping = 10;
    float CamerazoomRatio = 0.5f, CameradefaultFOV = 60;

    // The controls
    float horizontalInput = 0;    ///< -1 to 1
    float verticalInput = 0;      ///< throttle, below 0 backwards
    float brakingForceInput = 0;  ///< 0 to 1
    bool activeSlowdown = false;  ///< nobody holds the wheel: the engine brakes
    bool stopCar = false;         ///< stands, whatever the controls say

    // What comes of them
    float currentSpeed = 0;  ///< km/h
    float currentSteerAngle = 0, currentbreakForce = 0, calTorque = 0;
    bool areBrakeLightsOn = false, areReverseLightsOn = false;
    bool increaseCarDrag = true;  ///< parked
    int demageCount = 0;          ///< of the last collision; none below 10 m/s
    Vector3 lastPosition;
    float distanceTraveled = 0;
    Vector3 LocalVelocity;
    float LocalForwardVelocity = 0;
    float _prevDriftError = 0;
    float x = 0, z = 0, r = 0, a1 = 0, a2 = 0;  ///< track, wheelbase, turn radius, angles of the front wheels
    float intensityEsc = 0.1f, angleEsc = 0, additionalBrakeTorque = 0;

    static constexpr int NoOfGears = 5;
    int m_GearNum = 0;
    float m_GearFactor = 0;  ///< position within the gear, 0 to 1
    float Revs = 0;          ///< 0 to 1

    WeakRef<VehicleSync> vehicleSync;
    WeakRef<Vehicle> _vehicle;
    WeakRef<CarAI> carAI;
    WeakRef<Body> rigidbody;
    WeakRef<SoundSource> LowAccel, LowDecel, HighAccel, HighDecel;
    bool StartedSound = false;

    void ApplyInput(float horizontalInput, float verticalInput, float currentSteerAngle,
                    float currentbreakForce, float brakingForceInput);
    void StopCar(bool stopCar);
    void Hold();  ///< by the handbrake, until somebody drives
    void StartSound();
    void StopSound();
    SoundSource* SetUpEngineAudioSource(const std::shared_ptr<Clip>& clip);
    void CmdSetBrakeLights(bool value) { areBrakeLightsOn = value; }
    void CmdSetReverseLights(bool value) { areReverseLightsOn = value; }
    void CmdHorn(int hornID, const Vector3& position, const Quaternion& rotation,
                 const std::string& carServerObjectName);
    void EscModule();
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
    void CalculateRevs();
    void GearChanging();
    void FollowDriver();
    void SetDrag();
    void ClampSpeed();
    void ShowLights();
    void HandleMotor();
    void HandleSteering();
    void ArcadeSteeringModule();
    void TurnFree();
    void UpdateSound();
    void EnableSounds(bool value);
    float heldUp = 0;  ///< seconds for which something has been in its way
    bool HasDriver() const;
    bool IsIdle() const;
};

}  // namespace Game
