#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Lets its object fly in circles around its first position, like a gull that leans into the turn.
class Circling : public Component {
public:
    static void Describe(TypeBuilder<Circling>& type);

    float radius = 14, speed = 7;  ///< metres, m/s
    float rise = 2;                ///< metres that it climbs and sinks on its way round

    void OnStart() override;
    void OnFrame() override;

private:
    Vector3 middle;
    float turn = 0;  ///< position on the circle, in degrees
};

}  // namespace Game
