#pragma once

#include <vector>

#include "platform/navigation/Navigation.h"
#include "platform/scene/SceneObject.h"

namespace platform {

/// Something that may move and that walkers go around: a parked car, a road block. What always stands is part
/// of the map.
class Obstacle : public Component {
public:
    static void Describe(TypeBuilder<Obstacle>& type);

    Vector3 center, size{1, 1, 1};

    void OnEnable() override;
    void OnStep() override;
    void OnDisable() override;

private:
    void Place();

    std::vector<InTheWay> parts;  ///< in a row along its longer side
    uint32_t placedAt = 0;        ///< version of its object's pose
};

}  // namespace platform
