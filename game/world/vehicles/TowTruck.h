#pragma once

#include "game/base/Namespaces.h"
#include "platform/core/Routine.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Puts its vehicle back on the nearest road of the city, or on free ground where there is none. It may be
/// the one that a mission needs. Who sits in it stays there, and looks where he has to go. It comes when the
/// vehicle
///
///     lies on its side                           for four seconds
///     gets nowhere in water                      likewise
///     is in deep water, even if it still drives  for a moment
///     hasn't moved while its driver pushed       five seconds long, both ways
class TowTruck : public Component {
public:
    static void Describe(TypeBuilder<TowTruck>&) {}

    bool isInDeepWater = false;  ///< since the last look

    void OnEnable() override { StartRoutine(Watch(*this)); }

private:
    /// How long he has tried to get away from a place, in seconds.
    struct Tries {
        Vector3 from;
        float ahead = 0, back = 0;
    };
    static Routine Watch(TowTruck& self);
    bool IsLost(const Vector3& before) const;
    bool IsHeld(Tries& tries, float seconds) const;
    void Tow();
};

/// A zone out of which no vehicle gets by itself.
class DeepWater : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<DeepWater>&) {}

    void OnInside(Collider& other) override;
};

}  // namespace Game
