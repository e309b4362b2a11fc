#pragma once

#include "game/base/Namespaces.h"
#include "platform/core/Routine.h"
#include "platform/physics/TouchListener.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class Bumper;

/// Puts its vehicle back on the nearest road of the city, or on free ground in a scene without roads, because
/// a mission may need the vehicle. The driver stays inside, and the vehicle faces the way to his mission.
/// This happens when the vehicle
///
///     lies on its side                           for four seconds
///     gets nowhere in water                      for four seconds
///     is in deep water, even if it still drives  for a moment
///     hasn't moved although its driver tried to  for five seconds, both ahead and back, unless it has
///                                                knocked parts off a house in the meantime. If it has room
///                                                and rolls to and fro, it takes three times as long.
class TowTruck : public Component {
public:
    static void Describe(TypeBuilder<TowTruck>&) {}

    bool isInDeepWater = false;  ///< set by DeepWater, reset by each check
    bool isDemolishing = false;  ///< set when the vehicle knocks a part off a house, reset by each check

    void OnCreate() override;
    void OnEnable() override { StartRoutine(Watch(*this)); }
    void OnFrame() override;

private:
    /// How long the driver has tried to get away from a place. All times are in seconds.
    struct Tries {
        Vector3 from;
        float ahead = 0, back = 0;  ///< for how long he has pressed the pedals in each direction
        float press = 0;            ///< for how long he has pressed the pedals without a pause
        float pause = 0;            ///< how long ago that press ended
        /// Whether the vehicle has really rolled. A wedged vehicle only trembles.
        bool hasRolledAhead = false, hasRolledBack = false;
    };
    static Routine Watch(TowTruck& self);
    bool IsLost(const Vector3& before) const;
    bool IsHeld();
    void Tow();

    WeakRef<Bumper> bumper;
    Tries tries;
};

/// A zone of water that no vehicle can leave by itself.
class DeepWater : public Component, public TouchListener {
public:
    static void Describe(TypeBuilder<DeepWater>&) {}

    void OnInside(Collider& other) override;
};

}  // namespace Game
