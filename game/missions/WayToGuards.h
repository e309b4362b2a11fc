#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class CombatZone;

/// Beside a MissionPath: leads to a combat zone, and within it to the nearest guard, who may hide.
class WayToGuards : public Component {
public:
    static void Describe(TypeBuilder<WayToGuards>& type);

    Ref<CombatZone> zone;

    void OnFrame() override;
};

}  // namespace Game
