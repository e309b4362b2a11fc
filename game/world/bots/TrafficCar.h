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

/// A car of the city's traffic. It follows lanes, keeps its distance and waits at red lights. Below its
/// object is an inactive vehicle (VehicleSync), which takes its place when somebody gets in.
class TrafficCar : public Component {
public:
    static void Describe(TypeBuilder<TrafficCar>& type);

    float hurry = 0.6f;     ///< share of CityLane::speed at which the car drives
    Ref<ModelView> figure;  ///< the person at the wheel: only a model
    std::shared_ptr<Clip> horn;
    Ref<SceneObject> driver;  ///< template of the bot who takes the figure's place; null: no driver

    void Drive(TrafficController& among, int32_t lane, size_t point);  ///< starts at this point of the lane
    void SeatDriver(VehicleSync& vehicle);  ///< puts a copy of `driver` into its vehicle
    void StopDriving();
    void MoveToPool();
    Vector3 Velocity() const;
    bool IsDriving() const { return traffic; }
    bool IsLost() const;  ///< whether the car is off the road, overturned or stuck; call only while it drives
    bool IsSeen() const;  ///< whether the car is in front of the camera
    int32_t Crossing() const;        ///< index of the lane that other cars must not cross; -1: none
    void RunEngine(float loudness);  ///< call in each frame in which the engine is heard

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

    WeakRef<TrafficController> traffic;  ///< null while it doesn't drive
    WeakRef<VehicleController> controls;
    WeakRef<Body> body;
    WeakRef<CarController> kit;  ///< its inactive vehicle, whose sounds it uses
    CarEngine engine;
    int32_t lane = 0, nextLane = 0;
    size_t point = 0;       ///< index of the lane's point that it drives to
    float freeWay = 0;      ///< metres to the next obstacle
    float gap = 0;          ///< metres that it keeps from the obstacle
    float waiting = 0;      ///< seconds that it has waited for an obstacle
    int queued = 0;         ///< place in the queue of cars that the player holds up: 1, 2 and so on; 0: none
    double quietUntil = 0;  ///< game time before which it doesn't honk again
    WeakRef<SceneObject> passed;  ///< the standing vehicle that it overtakes
    float standing = 0;           ///< seconds for which the car has stayed near `stoodAt`
    Vector3 stoodAt;
    bool mayCross = false;  ///< whether it may enter the next junction
    float stuckFor = 0;     ///< seconds without moving though no obstacle is in sight
    uint32_t looksIn = 0;   ///< physics steps until it looks for obstacles again
};

}  // namespace Game
