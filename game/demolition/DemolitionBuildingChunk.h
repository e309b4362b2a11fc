#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "game/demolition/DemolitionBuildingPart.h"
#include "platform/scene/AuthoredCalls.h"

namespace Game {

class DemolitionBuilding;
class DemolitionVehicleController;

/// A slice of a house, from the ground to the roof. Hits reduce its durability, and parts fall to match: the
/// less durability is left, the fewer parts stand.
class DemolitionBuildingChunk : public Component {
public:
    static void Describe(TypeBuilder<DemolitionBuildingChunk>& type);

    AuthoredCalls OnBuildingChunkDemolishedEvent;

    WeakRef<DemolitionBuilding> building;
    std::vector<WeakRef<DemolitionBuildingPart>> demolitionParts;
    float maxDurability = 1, currentDurability = 1, currentVisualDurability = 1;
    bool isDemolished = false;
    std::vector<WeakRef<DemolitionBuildingPart>> listActivatedParts;

    void InitializeChunk(float durability);
    void Hit(DemolitionBuildingPart& demolitionPart, const DemolitionVehicleController* vehicle, float dmg);
    void ActivateRigidBody(DemolitionBuildingPart& part);
    void Free(DemolitionBuildingPart& demolitionPart);
    void FreeAll();
    float GetVisualDurability();  ///< maxDurability times the share of parts that stand
    void CheckIsDemolished();
    float NormalizedDurability() const { return maxDurability > 0 ? currentDurability / maxDurability : 0; }

    void OnFrame() override;

private:
    void FreeAround(const DemolitionBuildingPart& hit, float durability);

    float interval = 5;  ///< seconds until OnFrame() checks again whether it is demolished
};

}  // namespace Game
