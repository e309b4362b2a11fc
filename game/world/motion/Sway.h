#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Rocks its object around its first pose, like a boat on small waves.
class Sway : public Component {
public:
    static void Describe(TypeBuilder<Sway>& type);

    float lean = 3;      ///< largest tilt to each side, in degrees
    float rise = 0.05f;  ///< metres that the object rises above its first position, and sinks below it
    float seconds = 5;   ///< duration of one swing from side to side and back

    void OnStart() override;
    void OnFrame() override;

private:
    Vector3 place;
    Quaternion rotation;
};

}  // namespace Game
