#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class CombatZone;

/// Beside a MissionPath: leads to where it stands, and within the combat zone to a guard who is near, but may
/// hide. Tells how many are left whenever one of the last is beaten.
class WayToGuards : public Component {
public:
    static void Describe(TypeBuilder<WayToGuards>& type);

    Ref<CombatZone> zone;

    void OnEnable() override { entrance = Owner().Position(); }
    void OnFrame() override;

private:
    void CountGuards();

    Vector3 entrance;  ///< where one comes in: its own place at first
    WeakRef<const SceneObject> shown;
    size_t left = 0;
};

}  // namespace Game
