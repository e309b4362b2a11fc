#pragma once

#include <vector>

#include "platform/navigation/Navigation.h"
#include "platform/scene/SceneObject.h"

namespace platform {

/// Makes Navigators walk around its object, which may move or disappear: a parked car, a road block.
/// Permanent obstacles belong in the WalkMap.
class Obstacle : public Component {
public:
    static void Describe(TypeBuilder<Obstacle>& type);

    Vector3 center, size{1, 1, 1};  ///< the box to avoid, in the coordinates of the object

    void OnEnable() override;
    void OnStep() override;
    void OnDisable() override;

private:
    void Place();

    std::vector<InTheWay> parts;  ///< circles that cover the box, in a row along its longer side
    uint32_t placedAt = 0;        ///< the object's PoseVersion() at the last Place(), to notice when it moves
};

}  // namespace platform
