#pragma once

#include <memory>

#include "game/base/Namespaces.h"
#include "game/world/vehicles/CarEngine.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Body;
class Clip;
class ModelView;
struct RayHit;
}  // namespace platform

namespace Game {

class CarController;
class TrafficController;
class VehicleController;
class VehicleSync;

/// A car of the city's traffic: follows lanes, keeps its distance, waits at red lights. Switched off below it
/// is the kit vehicle that it becomes when somebody takes it.
class TrafficCar : public Component {
public:
    static void Describe(TypeBuilder<TrafficCar>& type);

    float hurry = 0.6f;     ///< share of the speed that lanes allow
    Ref<ModelView> figure;  ///< who is seen at the wheel
    std::shared_ptr<Clip> horn;
    Ref<SceneObject> driver;  ///< whom he becomes when somebody wants the car; none: it is free to take

    void Drive(TrafficController& among, int32_t lane, size_t point);  ///< from there on
    void SeatDriver(VehicleSync& vehicle);                             ///< in the one that leaves the traffic
    void StopDriving();
    void MoveToPool();
    Vector3 Velocity() const;
    bool IsDriving() const { return traffic; }
    bool IsLost() const;             ///< off the road, on its roof or in a jam, while it drives
    bool IsSeen() const;             ///< ahead of the camera
    int32_t Crossing() const;        ///< the lane that others must keep free; -1: none
    void RunEngine(float loudness);  ///< each frame in which it is heard

    void OnCreate() override;
    void OnStep() override;

private:
    bool PassPoints();
    Vector3 PointAhead(float metres) const;
    float AllowedSpeed(const Vector3& goal);
    float FreeWay();
    bool WaitFor(const RayHit* ahead);
    void Honk();
    bool CanPass() const;
    bool IsPassing() const;
    float ToLine() const;
    bool MayCross() const;
    float HalfLength() const;
    void Press(float wantedSpeed);
    void Dress();

    WeakRef<TrafficController> traffic;  ///< while it drives
    WeakRef<VehicleController> controls;
    WeakRef<Body> body;
    WeakRef<CarController> kit;  ///< as which it sounds
    CarEngine engine;
    int32_t lane = 0, nextLane = 0;
    size_t point = 0;   ///< of the lane, that it drives to
    float freeWay = 0;  ///< metres ahead
    float gap = 0;      ///< metres that it keeps from there
    float waiting = 0;  ///< seconds behind something
    int queued = 0;     ///< 1 right behind the player, and so on; 0: it waits for something else
    double quietUntil = 0;
    WeakRef<SceneObject> passed;  ///< what it goes round
    float standing = 0;           ///< seconds about the same place
    Vector3 stoodAt;
    bool mayCross = false;  ///< the next junction
    float caught = 0;       ///< seconds on something that it doesn't see
    uint32_t looksIn = 0;   ///< steps until it looks again
};

}  // namespace Game
