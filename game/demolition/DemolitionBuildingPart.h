#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/core/Routine.h"
#include "platform/physics/Body.h"

namespace Game {

class DemolitionBuildingChunk;
class DemolitionVehicleController;

/// A part of a house that can fall, for example a stone, a window or a roof tile. It stands while its body is
/// kinematic. Once it is loose, it stays so.
class DemolitionBuildingPart : public Component {
public:
    static void Describe(TypeBuilder<DemolitionBuildingPart>& type);

    bool destroyAfterActivation = false;  ///< disappears some seconds after it has come loose

    WeakRef<DemolitionBuildingChunk> demolitionChunk;
    /// Parts that this part holds up, as long as it is connected to the foundations itself.
    std::vector<WeakRef<DemolitionBuildingPart>> neighboringParts;
    bool rigidBodyActivated = false;
    float size = 1;  ///< amount of rubble it leaves, in the unit of DemolitionBuilding::totalRubbleSize
    /// Used only by DemolitionBuilding::FindFloatingParts(): true until its search has reached this part.
    bool isFloating = false;

    Body& Rigid();
    bool IsStanding() { return Rigid().IsKinematic(); }
    void InitializePart();
    void CalculateNeighbors();
    void ActivateRigidBody();
    void Hit(const DemolitionVehicleController* vehicle, float dmg);
    void Free();
    void DisablePart();  ///< lets the part sink into the ground after some seconds and disappear
    void Crumble();      ///< lets the part sink into the ground at once

private:
    static Routine Vanish(DemolitionBuildingPart& part, float lies, float sinks);
    void Sink();

    Ref<Body> rigid;
    Routine vanishing;
};

}  // namespace Game
