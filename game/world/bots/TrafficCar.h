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

/// A car of the city's traffic. It follows lanes, keeps its distance and waits at red lights. One of its
/// child objects is a vehicle that can be driven (VehicleSync). That vehicle is inactive until somebody gets
/// in. Then it takes the place of the traffic car.
class TrafficCar : public Component {
public:
    static void Describe(TypeBuilder<TrafficCar>& type);

    float hurry = 0.6f;     ///< the car drives at this share of CityLane::speed
    Ref<ModelView> figure;  ///< the visible person at the wheel: a model without behaviour
    std::shared_ptr<Clip> horn;
    /// Template of the bot who replaces the figure when somebody gets into the car. If null, the driver's
    /// seat is then empty.
    Ref<SceneObject> driver;

    /// Puts the car on a lane, at the point with the index `point`, and lets it drive.
    void Drive(TrafficController& among, int32_t lane, size_t point);
    void SeatDriver(VehicleSync& vehicle);  ///< seats a copy of `driver` in `vehicle`
    void StopDriving();
    void MoveToPool();
    Vector3 Velocity() const;
    bool IsDriving() const { return traffic; }
    bool IsLost() const;  ///< whether the car is off the road, overturned or stuck; call only while it drives
    bool IsOverturned() const;
    /// Whether oncoming cars must leave the other side of the road to this car: it is overtaking, or has
    /// waited long enough to squeeze past an obstacle.
    bool NeedsOtherSide() const;
    bool IsSeen() const;  ///< whether the car is in front of the camera
    /// Index of the lane that other cars must not cross: the car's own lane or, as soon as it may enter a
    /// junction, its lane through the junction. -1 while the car doesn't drive.
    int32_t Crossing() const;
    /// Updates the engine's sound. Call it in each frame in which the engine is heard. `loudness` is 0 to 1.
    void RunEngine(float loudness);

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
    bool IsFreeBehind() const;
    bool IsPassing() const;
    bool IsNearJunction() const;
    bool HasGreen() const;
    bool IsWaitingToCross() const;
    float ToLine() const;
    bool MayCross() const;
    float HalfLength() const;
    void Press(float wantedSpeed);
    void Dress();

    WeakRef<TrafficController> traffic;  ///< null while it doesn't drive
    WeakRef<VehicleController> controls;
    WeakRef<Body> body;
    WeakRef<CarController> kit;  ///< of the inactive vehicle; has the sounds of the engine
    CarEngine engine;
    int32_t lane = 0, nextLane = 0;
    size_t point = 0;       ///< index of the lane's point that it drives to
    float freeWay = 0;      ///< metres to the next obstacle
    float gap = 0;          ///< metres that it keeps from the obstacle
    float waiting = 0;      ///< seconds that it has waited for an obstacle
    int queued = 0;         ///< place in a queue that waits without a time limit: 1, 2 and so on; 0: none
    double quietUntil = 0;  ///< game time before which it doesn't honk again
    WeakRef<SceneObject> passed;  ///< the vehicle that it passes; it may stand, or come towards it
    float aside = 0;              ///< metres to the left of its lane at which it passes; negative: right
    float standing = 0;           ///< seconds for which the car has stayed near `stoodAt`
    double standsUntil = 0;       ///< game time until which it waits for the player to get in
    Vector3 stoodAt;
    bool mayCross = false;  ///< whether it may enter the next junction
    float stuckFor = 0;     ///< seconds without moving though no obstacle is in sight
    uint32_t looksIn = 0;   ///< physics steps until it looks for obstacles again
};

}  // namespace Game
