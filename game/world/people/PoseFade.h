#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Blends a person's current pose, for example that of a fallen body, into the animation that follows. The
/// component removes itself when that is done.
class PoseFade : public Component {
public:
    static void Describe(TypeBuilder<PoseFade>&) {}
    static void Begin(SceneObject& figure);  ///< starts from the current pose

    void OnLateFrame() override;

private:
    struct Part {
        WeakRef<SceneObject> object;
        Vector3 place;  ///< position in the world; used only for the first part, which carries the others
        Quaternion rotation;
    };
    std::vector<Part> parts;
    float age = 0;
};

}  // namespace Game
