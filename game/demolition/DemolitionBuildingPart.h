#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/core/Routine.h"
#include "platform/physics/Body.h"

namespace Game {

class DemolitionBuildingChunk;
class DemolitionVehicleController;

/// A stone, a window, a tile: it stands as long as its body is kinematic, then it is free for good.
class DemolitionBuildingPart : public Component {
public:
    static void Describe(TypeBuilder<DemolitionBuildingPart>& type);

    bool destroyAfterActivation = false;  ///< it goes some seconds after it came free

    WeakRef<DemolitionBuildingChunk> demolitionChunk;
    std::vector<WeakRef<DemolitionBuildingPart>> neighboringParts;  ///< that it holds while it is held
    bool rigidBodyActivated = false;
    float size = 1;           ///< its share of the rubble
    bool isFloating = false;  ///< while its house looks for what has lost the ground: not found yet

    Body& Rigid();
    bool IsStanding() { return Rigid().IsKinematic(); }
    void InitializePart();
    void CalculateNeighbors();
    void ActivateRigidBody();
    void Hit(const DemolitionVehicleController* vehicle, float dmg);
    void Free();
    void DisablePart();  ///< it goes, to make room for others
    void Crumble();      ///< the same, at once

private:
    static Routine Vanish(DemolitionBuildingPart& part, float lies, float sinks);
    void Sink();

    Ref<Body> rigid;
    Routine vanishing;
};

}  // namespace Game
