#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Lets a figure glide from how it lies into the animation that takes over. It goes when that is done.
class PoseFade : public Component {
public:
    static void Describe(TypeBuilder<PoseFade>&) {}
    static void Begin(SceneObject& figure);  ///< from the pose that it has now

    void OnLateFrame() override;

private:
    struct Part {
        WeakRef<SceneObject> object;
        Vector3 place;  ///< in the world, only of the one that carries the others
        Quaternion rotation;
    };
    std::vector<Part> parts;
    float age = 0;
};

}  // namespace Game
