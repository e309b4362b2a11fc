#pragma once

#include <string>

#include "game/base/Cargo.h"
#include "game/base/UpgradeController.h"
#include "game/shell/missions/MissionProgressInterface.h"

namespace Game {

// What the shell and the city read of the demolition mode, by its names. Nothing here moves yet: the mode
// itself is to come and takes the place of these classes, one after the other.

/// A house to take down, and its rubble.
class DemolitionBuilding : public Component, public MissionProgressInterface {
public:
    static void Describe(TypeBuilder<DemolitionBuilding>&) {}
    float GetMissionProgress(std::string_view) const override { return 0; }

    bool AllRubbleTaken = false;  ///< or on its way
};

/// A truck's load.
class TransportingVehicleController : public Component, public Cargo {
public:
    static void Describe(TypeBuilder<TransportingVehicleController>& type);

    float baseCargoSize = 10;

    float cargoLoadedSize = 0;
    std::string currentCargoType;              ///< "rubble" or a building material
    WeakRef<DemolitionBuilding> rubbleSource;  ///< none for other loads

    float MaxCargoSize() const { return baseCargoSize + UpgradeController::loadoutValue; }
    float CurrentFillNormalized() const override { return cargoLoadedSize / MaxCargoSize(); }
    std::optional<Vector3> NextStop(std::string_view missionType) const override;

private:
    bool CanTakeNoMoreRubble() const;
};

/// A house that grows from what trucks bring.
class ConstructionBuildingController : public Component {
public:
    static void Describe(TypeBuilder<ConstructionBuildingController>&) {}
    static inline Static<bool> BuildingInProgress{false};  ///< something was unloaded within the last second
};

/// Where trucks bring rubble.
class DestroyingMachineController : public Component {
public:
    static void Describe(TypeBuilder<DestroyingMachineController>&) {}
    static inline Static<WeakRef<DestroyingMachineController>> Ins;
    Vector3 TargetPosition() const { return Owner().Position(); }
    void OnCreate() override { Ins = this; }
};

/// Where trucks fetch materials.
class WarehouseController : public Component {
public:
    static void Describe(TypeBuilder<WarehouseController>&) {}
    static inline Static<WeakRef<WarehouseController>> Ins;
    Vector3 TargetPosition() const { return Owner().Position(); }
    void OnCreate() override { Ins = this; }
};

/// Marks bodies that loosen what they touch.
class DemolitionRigidbodyActivator : public Component, public LoosensProps {
public:
    static void Describe(TypeBuilder<DemolitionRigidbodyActivator>&) {}
};

}  // namespace Game
