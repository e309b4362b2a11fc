#pragma once

#include <optional>

#include "game/world/city/CityMap.h"
#include "platform/scene/SceneObject.h"

namespace Game {

enum class TrafficLight { Green, Yellow, Red };

/// The lights on a post, which apply to the traffic that comes towards them. The roads of a junction have
/// green in turn.
class TrafficLights : public Component {
public:
    static void Describe(TypeBuilder<TrafficLights>&) {}

    static TrafficLight At(const CityLane& lane, double time);
    static TrafficLight Now(const CityLane& lane);  ///< green for a lane without lights

    void OnCreate() override { lane = FindLane(); }
    void OnEnable() override { OnFrame(); }
    void OnFrame() override;

private:
    const CityLane* FindLane() const;

    const CityLane* lane = nullptr;  ///< to which these lights apply; null if none is near
    std::optional<TrafficLight> shown;
};

}  // namespace Game
