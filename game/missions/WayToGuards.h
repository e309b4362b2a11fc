#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class CombatZone;

/// Moves its object, which also has a MissionPath, so that the player finds the guards of a combat zone.
/// Outside the zone the path leads to the zone's entrance, inside to a guard nearby. If the nearest guard has
/// left the zone, it leads to him in both cases. Also tells the player how many guards are left when one of
/// the last is beaten.
class WayToGuards : public Component {
public:
    static void Describe(TypeBuilder<WayToGuards>& type);

    Ref<CombatZone> zone;

    void OnEnable() override { entrance = Owner().Position(); }
    void OnFrame() override;

private:
    void CountGuards();

    Vector3 entrance;                  ///< where the object was at first: the zone's entrance
    WeakRef<const SceneObject> shown;  ///< the guard to whom the path leads; null if it leads to the entrance
    size_t left = 0;                   ///< number of guards that were left in the last frame
};

}  // namespace Game
