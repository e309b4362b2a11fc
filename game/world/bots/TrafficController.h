#pragma once

#include <vector>

#include "game/base/Static.h"
#include "game/world/city/CityMap.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class TrafficCar;
class VehicleSync;

/// Keeps traffic on the streets around the player. Cars that are too far away go to a pool, and appear again
/// on another street near him.
class TrafficController : public Component {
public:
    static void Describe(TypeBuilder<TrafficController>& type);

    static inline Static<WeakRef<TrafficController>> Instance;

    std::vector<CityLane> lanes;             ///< if empty, the CityMap's lanes are used
    std::vector<Ref<SceneObject>> vehicles;  ///< templates, each with a TrafficCar
    int32_t count = 20;                      ///< number of cars on the streets
    int32_t poolSize = 60;                   ///< greatest `count` that DensityController's slider allows
    float nearest = 70, farthest = 170;      ///< metres from the player between which cars appear

    const std::vector<CityLane>& Lanes() const { return lanes.empty() ? CityMap::Current().lanes : lanes; }
    const CityLane& Lane(int32_t number) const { return Lanes()[static_cast<size_t>(number)]; }
    int32_t After(int32_t lane) const;  ///< a random lane that follows `lane`; -1 if the road ends there
    /// Whether `by` can drive along a junction's lane without meeting another car that crosses the junction.
    bool IsFreeToCross(int32_t lane, const TrafficCar& by) const;
    /// Whether a car on a junction's lane finds room behind the junction, so that it needn't stop inside, and
    /// meets no oncoming car there that overtakes.
    bool CanLeave(int32_t lane) const;
    /// Whether a car is coming through a junction into the street that joins the junction at `street`.
    bool IsEntered(const Vector3& street) const;
    int32_t CurrentDensity() const { return static_cast<int32_t>(driving.size()); }
    void Pool(TrafficCar& car);  ///< takes the car off the street until it is needed again
    void Stop();                 ///< removes all traffic at once; call it only through a TrafficHold
    void Resume();               ///< undoes one Stop(); traffic returns when each has been undone
    /// Registers a vehicle that the player may leave anywhere. When there are too many, the oldest one that
    /// is empty and far away is destroyed.
    void NoteTaken(VehicleSync& vehicle);

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;

private:
    Vector3 Center() const;
    /// Places all cars at once, even in the player's view. Called when he has just arrived somewhere.
    void Fill();
    void Collect(const Vector3& center);
    bool Place(const Vector3& center, float least);
    bool IsFree(const Vector3& place) const;
    TrafficCar* Take();

    void CollectTaken(const Vector3& center);
    void ChooseHeard();
    void RunEngines();

    /// The engine of a car near the player. Its sound fades in and out.
    struct Engine {
        WeakRef<TrafficCar> car;
        bool isWanted = true;
        float loudness = 0;  ///< 0 to 1
    };
    std::vector<WeakRef<TrafficCar>> driving, pool;
    std::vector<WeakRef<VehicleSync>> taken;
    std::vector<Engine> heard;
    int holders = 0;  ///< number of TrafficHolds that keep the streets empty now
    size_t made = 0;  ///< number of cars created so far; the templates are used in turn
    Vector3 lastCenter;
    float untilLook = 0;  ///< seconds until the next check of all cars
};

}  // namespace Game
