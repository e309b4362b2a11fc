#pragma once

#include <array>
#include <memory>
#include <vector>

#include "game/world/city/CityMap.h"
#include "platform/core/Ref.h"
#include "platform/render/MeshView.h"
#include "platform/scene/Component.h"

namespace Game {

enum class TrafficLight { Green, Yellow, Red };

/// Lets the arms of each junction drive in turn, and shows it on the posts.
class TrafficLights : public Component {
public:
    static TrafficLight At(const CityLane& lane, double time);
    static TrafficLight Now(const CityLane& lane);  ///< green where there are no lights

    void Add(MeshView& post);  ///< of the model "traffic_light", which faces those who wait

    void OnFrame() override;

private:
    using Look = std::vector<std::shared_ptr<Material>>;
    struct Post {
        WeakRef<MeshView> view;
        const CityLane* lane;
        TrafficLight shown;
    };
    const Look& LookOf(TrafficLight light, const MeshView& post);

    std::vector<Post> posts;
    std::array<Look, 3> looks;
};

}  // namespace Game
