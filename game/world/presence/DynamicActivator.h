#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/core/Routine.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Activates those of its child objects that are near the player, and deactivates the others. Each is checked
/// about once a second.
class DynamicActivator : public Component {
public:
    static void Describe(TypeBuilder<DynamicActivator>& type);

    std::vector<Ref<SceneObject>> objects;  ///< those that aren't children of this object are ignored
    float distance = 100;                   ///< metres from the player within which they are active
    bool getAllChildren = false;            ///< uses all children instead of `objects`

    Routine CheckVicinityCoro();

    void OnEnable() override;
    void OnStart() override;

private:
    static Routine CheckVicinity(DynamicActivator& self);
    void Look(const Ref<SceneObject>& object) const;
};

}  // namespace Game
