#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/core/Routine.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Switches off what is far from the player. It looks at each of its objects once a second.
class DynamicActivator : public Component {
public:
    static void Describe(TypeBuilder<DynamicActivator>& type);

    std::vector<Ref<SceneObject>> objects;  ///< those that have left this one are let be
    float distance = 100;                   ///< metres
    bool getAllChildren = false;            ///< in place of those

    Routine CheckVicinityCoro();

    void OnEnable() override;
    void OnStart() override;

private:
    static Routine CheckVicinity(DynamicActivator& self);
    void Look(const Ref<SceneObject>& object) const;
};

}  // namespace Game
