#pragma once

#include <vector>

#include "game/base/Static.h"
#include "game/world/city/CityMap.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class TrafficCar;
class VehicleSync;

/// Fills the streets around the player: cars that he has left behind come again further on, out of a pool.
class TrafficController : public Component {
public:
    static void Describe(TypeBuilder<TrafficController>& type);

    static inline Static<WeakRef<TrafficController>> Instance;

    std::vector<CityLane> lanes;             ///< without any, those of the city
    std::vector<Ref<SceneObject>> vehicles;  ///< to make copies of
    int32_t count = 20;                      ///< cars at a time
    int32_t poolSize = 60;                   ///< the most that one may ask for
    float nearest = 70, farthest = 170;      ///< metres from the player where they appear and go

    const std::vector<CityLane>& Lanes() const { return lanes.empty() ? CityMap::Current().lanes : lanes; }
    const CityLane& Lane(int32_t number) const { return Lanes()[static_cast<size_t>(number)]; }
    int32_t After(int32_t lane) const;  ///< one of those that go on from it, by chance; -1: its end is one
    bool IsFreeToCross(int32_t lane, const TrafficCar& by) const;  ///< a junction without lights
    int32_t CurrentDensity() const { return static_cast<int32_t>(driving.size()); }
    void Pool(TrafficCar& car);            ///< until it is needed again
    void Stop();                           ///< the streets are empty at once; by a TrafficHold
    void Resume();                         ///< as often as it was stopped
    void NoteTaken(VehicleSync& vehicle);  ///< of the many that are left somewhere, the oldest go

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;

private:
    Vector3 Center() const;
    void Fill();  ///< at once, before the player looks around
    void Collect(const Vector3& center);
    bool Place(const Vector3& center, float least);
    bool IsFree(const Vector3& place) const;
    TrafficCar* Take();

    void CollectTaken(const Vector3& center);
    void ChooseHeard();
    void RunEngines();

    struct Engine {
        WeakRef<TrafficCar> car;
        bool isWanted = true;
        float loudness = 0;
    };
    std::vector<WeakRef<TrafficCar>> driving, pool;
    std::vector<WeakRef<VehicleSync>> taken;
    std::vector<Engine> heard;
    int holders = 0;  ///< who want the streets empty
    size_t made = 0;  ///< so that all kinds come
    Vector3 lastCenter;
    float untilLook = 0;  ///< seconds
};

}  // namespace Game
