#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/Static.h"
#include "game/world/bots/TrafficRoads.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class TrafficCar;

/// Fills the streets around the player: cars that he has left behind come again further on, out of a pool.
class TrafficController : public Component {
public:
    static void Describe(TypeBuilder<TrafficController>& type);

    static inline Static<Ref<TrafficController>> Instance;

    std::string roads;                       ///< the resource that holds the lanes
    std::vector<Ref<SceneObject>> vehicles;  ///< to make copies of
    int32_t count = 20;                      ///< cars at a time
    float nearest = 70, farthest = 170;      ///< metres from the player where they appear and go

    const TrafficRoads& Roads() const { return *lanes; }
    void Pool(TrafficCar& car);  ///< until it is needed again

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;

private:
    Vector3 Center() const;
    void Collect(const Vector3& center);
    bool Place(const Vector3& center, float least);
    bool IsFree(const Vector3& place) const;
    TrafficCar* Take();

    std::shared_ptr<TrafficRoads> lanes;
    std::vector<Ref<TrafficCar>> driving, pool;
    size_t made = 0;      ///< so that all kinds come
    float untilLook = 0;  ///< seconds
};

}  // namespace Game
