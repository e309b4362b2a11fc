#pragma once

#include <optional>

#include "game/world/city/CityMap.h"
#include "platform/scene/SceneObject.h"

namespace Game {

enum class TrafficLight { Green, Yellow, Red };

/// The lights on a post, for those who drive towards its face: the arms of each junction go in turn.
class TrafficLights : public Component {
public:
    static void Describe(TypeBuilder<TrafficLights>&) {}

    static TrafficLight At(const CityLane& lane, double time);
    static TrafficLight Now(const CityLane& lane);  ///< green where there are no lights

    void OnCreate() override { lane = FindLane(); }
    void OnEnable() override { OnFrame(); }
    void OnFrame() override;

private:
    const CityLane* FindLane() const;

    const CityLane* lane = nullptr;  ///< that it is for
    std::optional<TrafficLight> shown;
};

}  // namespace Game
