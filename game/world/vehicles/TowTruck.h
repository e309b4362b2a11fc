#pragma once

#include "game/base/Namespaces.h"
#include "platform/core/Routine.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Puts its vehicle back on the nearest road of the city when that has lain on its side, or been stuck in
/// water, for some seconds: it may be the one that a mission needs. Elsewhere it stands up where it lies. Who
/// sits in it stays there.
class TowTruck : public Component {
public:
    static void Describe(TypeBuilder<TowTruck>&) {}

    void OnEnable() override { StartRoutine(Watch(*this)); }

private:
    static Routine Watch(TowTruck& self);
    bool IsNeeded() const;
    void Tow();
};

}  // namespace Game
