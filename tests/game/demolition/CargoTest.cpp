#include "game/demolition/ConstructionBuildingController.h"
#include "game/demolition/DestroyingMachineController.h"
#include "game/demolition/ProgressGoal.h"
#include "game/demolition/TransportingLoadingMaterialsTrigger.h"
#include "game/demolition/WarehouseController.h"
#include "game/world/vehicles/VehiclesController.h"
#include "platform/models/BlendShapes.h"
#include "tests/game/demolition/DemolitionTest.h"

namespace Game {
namespace {

class CargoTest : public DemolitionTest {
protected:
    static constexpr Vector3 Warehouse{50, 0, 0}, Shredder{0, 0, 50}, Site{50, 0, 50}, Nowhere{99, 0, 99};

    DemolitionBuilding& MakeRuin() {
        auto& house = MakeHouse();
        auto zone = house.Owner().Add<Collider>();
        zone->isZone = true;
        zone->size = {30, 6, 30};
        house.Owner().Add<TransportingLoadingMaterialsTrigger>()->materialName = "rubble";
        Start(house);
        house.DestroyAll();
        return house;
    }
    void Visit(TransportingVehicleController& truck, const Vector3& place,
               std::chrono::duration<double> time) {
        truck.Owner().SetPosition(place);
        app.Advance(time);
    }
    ConstructionBuildingController& MakeSite(float needed, int pieces = 4) {
        auto& site = MakeStation<ConstructionBuildingController>("Site", Site);
        site.materialNeededSize = needed;
        site.finalBuildings.emplace_back(World::Current().Create("Villa"));
        if (pieces == 0) return site;
        auto scaffold = Make("scaffold");
        site.buildStepsParents.emplace_back(scaffold);
        for (int i = 1; i < pieces; ++i) Make("piece", {}, scaffold);
        return site;
    }
    static bool IsBuilt(const ConstructionBuildingController& site) {
        return site.finalBuildings[0]->IsActive();
    }
};

TEST_F(CargoTest, ATruckTakesOneKindAndOnlyWhatFits) {
    auto& truck = MakeTruck();
    EXPECT_FALSE(truck.LoadCargo(CargoType::Rubble, 11));
    EXPECT_FALSE(truck.LoadCargo(CargoType::Rubble, 0));
    EXPECT_TRUE(truck.LoadCargo(CargoType::Rubble, 6));
    EXPECT_FALSE(truck.LoadCargo(CargoType::BuildingMaterials, 1));
    EXPECT_FALSE(truck.LoadCargo(CargoType::Rubble, 5));
    EXPECT_FLOAT_EQ(truck.CurrentFillNormalized(), 0.6f);
    truck.ClearCargo(CargoType::BuildingMaterials);
    EXPECT_EQ(truck.UnloadCargo(100), 6);
    EXPECT_TRUE(truck.LoadCargo(CargoType::BuildingMaterials, 1));
}

TEST_F(CargoTest, ATruckThatIsSwitchedOffLosesItsLoadBar) {
    auto& truck = MakeTruck();
    truck.loadoutAnimation = truck.loadoutContainer = Make("bar", {}, &truck.Owner());
    truck.LoadCargo(CargoType::Rubble, 6);
    app.Advance(200ms);
    EXPECT_TRUE(truck.loadoutContainer->IsActive());
    truck.Owner().SetActive(false);
    truck.Owner().SetActive(true);
    EXPECT_FALSE(truck.loadoutContainer->IsActive());
}

TEST_F(CargoTest, RubbleGoesFromTheRuinToTheShredder) {
    auto& house = MakeRuin();
    Start(MakeStation<DestroyingMachineController>("Shredder", Shredder));
    auto& truck = MakeTruck(Nowhere);
    truck.LoadCargo(CargoType::BuildingMaterials, 3);
    Visit(truck, {0, 0, 8}, 5200ms);
    EXPECT_TRUE(truck.IsFull());
    EXPECT_TRUE(truck.IsAnyCargo(CargoType::Rubble));
    EXPECT_EQ(truck.NextStop("transport_rubble"), Shredder);
    Visit(truck, Shredder, 5400ms);
    EXPECT_TRUE(truck.IsEmpty());
    EXPECT_TRUE(house.IsDemolishedAndRubblesTaken());
    EXPECT_EQ(house.GetMissionProgress("transport_rubble"), 1);
}

TEST_F(CargoTest, AHalfUnloadedTruckIsLedBackUntilItIsEmpty) {
    constexpr std::string_view Rubble = "transport_rubble", Materials = "transport_construction_materials";
    Start(MakeStation<DestroyingMachineController>("Shredder", Shredder));
    Start(MakeStation<WarehouseController>("Warehouse", Warehouse));
    Start(MakeSite(100));
    auto& truck = MakeTruck(Nowhere);
    truck.LoadCargo(CargoType::Rubble, 10);
    Visit(truck, Shredder, 1s);
    Visit(truck, Nowhere, 2s);
    EXPECT_EQ(truck.NextStop(Rubble), Shredder);
    Visit(truck, Shredder, 5s);
    EXPECT_EQ(truck.NextStop(Rubble), std::nullopt);
    truck.LoadCargo(CargoType::Rubble, 5);
    EXPECT_EQ(truck.NextStop(Rubble), std::nullopt) << "although there is more to load";
    truck.ClearCargo("");
    truck.LoadCargo(CargoType::BuildingMaterials, 10);
    Visit(truck, Site, 1s);
    Visit(truck, Nowhere, 2s);
    EXPECT_EQ(truck.NextStop(Materials), std::nullopt) << "although the site waits for the rest";
    Visit(truck, Site, 8s);
    Visit(truck, Nowhere, 2s);
    EXPECT_EQ(truck.NextStop(Materials), Warehouse);
}

TEST_F(CargoTest, TheShredderCountsOnlyRubble) {
    auto& house = MakeRuin();
    auto& shredder = MakeStation<DestroyingMachineController>("Shredder", Shredder);
    auto unloaded = Mark(shredder.OnVehicleUnloadedEvent);
    Start(shredder);
    auto& truck = MakeTruck(Nowhere);
    truck.rubbleSource = &house;
    truck.LoadCargo(CargoType::BuildingMaterials, 10);
    Visit(truck, Shredder, 5400ms);
    EXPECT_TRUE(truck.IsEmpty());
    EXPECT_TRUE(HasHappened(unloaded));
    EXPECT_EQ(house.LeftRubbleSize, 10);
}

/// The material stays in the truck, however long the truck stands there.
TEST_F(CargoTest, WhoDrivesPastTheShredderKeepsHisMaterials) {
    Start(MakeStation<DestroyingMachineController>("Shredder", Shredder));
    for (auto kind : {CargoType::BuildingMaterials, CargoType::Rubble}) {
        auto& truck = MakeTruck(Shredder - Vector3{4, 0, 0});
        auto& body = *truck.Find<Body>();
        body.hasWeight = false;
        body.SetKinematic(false);
        truck.LoadCargo(kind, 10);
        for (int i = 0; i < 100; ++i) {
            body.SetVelocity({4, 0, 0});
            app.Advance(20ms);
        }
        EXPECT_GT(truck.Owner().Position().x, 3.5f);
        EXPECT_EQ(truck.IsFull(), kind == CargoType::BuildingMaterials);
        truck.Owner().DestroyNow();
    }
}

TEST_F(CargoTest, ATruckThatCantBeServedHoldsUpNobody) {
    Start(MakeStation<DestroyingMachineController>("Shredder", Shredder));
    Start(MakeStation<WarehouseController>("Warehouse", Warehouse));
    auto &first = MakeTruck(Shredder), &second = MakeTruck(Shredder);
    second.LoadCargo(CargoType::Rubble, 3);
    app.Advance(1700ms);
    EXPECT_TRUE(second.IsEmpty());
    first.LoadCargo(CargoType::Rubble, 3);
    first.Owner().SetPosition(Warehouse);
    EXPECT_EQ(first.NextStop("transport_construction_materials"), Shredder);
    Visit(second, Warehouse, 1s);
    EXPECT_NEAR(second.cargoLoadedSize, 2, 0.3f);
}

TEST_F(CargoTest, ARuinWithoutRubbleLeavesATrucksMaterialsAlone) {
    auto& house = MakeRuin();
    while (house.GetRubble(2) > 0) {
    }
    auto& truck = MakeTruck(Nowhere);
    truck.LoadCargo(CargoType::BuildingMaterials, 3);
    Visit(truck, {0, 0, 8}, 1s);
    EXPECT_EQ(truck.cargoLoadedSize, 3);
}

TEST_F(CargoTest, TheWarehouseFillsTrucksWithoutRubble) {
    auto& warehouse = MakeStation<WarehouseController>("Warehouse", Warehouse);
    auto full = Mark(warehouse.OnVehicleLoadedEvent);
    Start(warehouse);
    auto& truck = MakeTruck(Nowhere);
    EXPECT_EQ(truck.NextStop("transport_construction_materials"), Warehouse);
    truck.LoadCargo(CargoType::Rubble, 1);
    Visit(truck, Warehouse, 1s);
    EXPECT_EQ(truck.cargoLoadedSize, 1);
    truck.ClearCargo("");
    app.Advance(4800ms);
    EXPECT_FALSE(HasHappened(full));
    app.Advance(400ms);
    EXPECT_TRUE(HasHappened(full));
    EXPECT_TRUE(truck.IsAnyCargo(CargoType::BuildingMaterials));
}

TEST_F(CargoTest, AHouseGrowsWithWhatIsDelivered) {
    auto& site = MakeSite(1.9f, 10);
    auto done = Mark(site.OnBuildingCompletedEvent);
    Start(site);
    EXPECT_FALSE(IsBuilt(site));
    auto& truck = MakeTruck(Nowhere);
    truck.LoadCargo(CargoType::BuildingMaterials, 0.8f);
    Visit(truck, Site, 4s);
    EXPECT_NEAR(site.GetMissionProgress("transport_construction_materials"), 0.421f, 0.001f);
    EXPECT_NEAR(site.GetMissionProgress("demolition"), 0.333f, 1e-5f);
    EXPECT_TRUE(site.buildSteps[4]->IsActive());
    EXPECT_FALSE(site.buildSteps[5]->IsActive());
    truck.LoadCargo(CargoType::BuildingMaterials, 9);
    app.Advance(8s);
    EXPECT_TRUE(truck.IsEmpty());  // the rest is unloaded, too
    EXPECT_TRUE(HasHappened(done));
    EXPECT_TRUE(IsBuilt(site));
    EXPECT_FALSE(site.buildSteps[0]->IsActive());
    truck.LoadCargo(CargoType::BuildingMaterials, 5);
    app.Advance(1s);
    EXPECT_EQ(truck.cargoLoadedSize, 5);
    app.Advance(12s);
    EXPECT_FALSE(site.Owner().IsActive());
    EXPECT_FALSE(HasHappened(done));
    EXPECT_EQ(site.GetMissionProgress("transport_construction_materials"), 1);
}

TEST_F(CargoTest, NothingIsLeftInATruckWhoseHouseIsDoneEarly) {
    auto& site = MakeSite(10, 2);
    Start(site);
    auto& truck = MakeTruck(Nowhere);
    truck.LoadCargo(CargoType::BuildingMaterials, 10);
    Visit(truck, Site, 12s);
    EXPECT_TRUE(IsBuilt(site));
    EXPECT_LT(site.materialDeliveredSize, 10);
    EXPECT_TRUE(truck.IsEmpty());
}

/// Two seconds each, when there is material for them.
TEST_F(CargoTest, AHouseMayAlsoSwell) {
    auto& site = MakeSite(1, 0);
    for (int i = 0; i < 2; ++i)
        site.skinnedMeshRenderersBuildingSteps.emplace_back(Make("mesh")->Add<BlendShapes>());
    Start(site);
    auto &first = site.skinnedMeshRenderersBuildingSteps[0]->Owner(),
         &second = site.skinnedMeshRenderersBuildingSteps[1]->Owner();
    site.materialDeliveredSize = 0.09f;
    app.Advance(12s);
    EXPECT_TRUE(first.IsActive());
    EXPECT_FALSE(second.IsActive());
    EXPECT_FALSE(IsBuilt(site));
    site.materialDeliveredSize = 1;
    app.Advance(4s);
    EXPECT_TRUE(IsBuilt(site));
    EXPECT_FALSE(first.IsActive());
}

TEST_F(CargoTest, NothingIsBuiltWhereAHouseStands) {
    auto& house = MakeHouse();
    Start(house);
    auto& site = MakeSite(1);
    site.preDemolitionBuildings.emplace_back(&house);
    Start(site);
    auto& truck = MakeTruck(Nowhere);
    truck.LoadCargo(CargoType::BuildingMaterials, 2);
    Visit(truck, Site, 12s);
    EXPECT_EQ(site.materialDeliveredSize, 1);
    EXPECT_TRUE(truck.IsEmpty()) << "with a load that nobody needs, the driver can't change machines";
    EXPECT_FALSE(IsBuilt(site) || site.buildSteps[0]->IsActive());
    EXPECT_TRUE(house.Owner().IsActive());
    house.DestroyAll();
    while (house.GetRubble(2) > 0) {
    }  // the material was loaded, but never shredded
    app.Advance(3s);
    EXPECT_TRUE(IsBuilt(site));
    EXPECT_EQ(house.DemolitionCurrentStep().Get(), "all_rubble_taken");
}

TEST_F(CargoTest, AHouseIsNotBuiltRoundAMachine) {
    const Vector3 start{30, 0, 0};
    auto machine = Make("Digger", start);
    machine->Add<Body>()->hasWeight = false;
    auto driver = machine->Add<VehicleDriver>();
    World::Current().Create("Machines")->Add<VehiclesController>()->vehiclesDrivers.emplace_back(driver);
    Start(*driver);
    auto& site = MakeSite(1);
    site.finalBuildings[0]->Add<Collider>();
    Start(site);
    machine->SetPosition({1, 0, 1});
    site.materialDeliveredSize = 1;
    app.Advance(5s);
    EXPECT_TRUE(IsBuilt(site));
    EXPECT_EQ(machine->Position(), start);
}

TEST_F(CargoTest, ASiteGoesOnAfterItWasSwitchedOff) {
    auto& site = MakeSite(1);
    Start(site);
    site.materialDeliveredSize = 1;
    site.Owner().SetActive(false);
    app.Advance(5s);
    EXPECT_FALSE(IsBuilt(site));
    site.Owner().SetActive(true);
    app.Advance(5s);
    EXPECT_TRUE(IsBuilt(site));
}

TEST_F(CargoTest, AFinishedHouseRemovesTheRuinThatALoadBroughtBack) {
    for (auto isSiteFirst : {true, false}) {
        auto& house = MakeHouse(2, 10, isSiteFirst ? "One" : "Other");
        house.DemolitionCurrentStep() = "demolished";
        auto& site = MakeSite(1);
        site.IsBuildingCompleted() = true;
        site.preDemolitionBuildings.emplace_back(&house);
        if (isSiteFirst) Start(site);
        Start(house);
        if (!isSiteFirst) Start(site);
        app.Advance(40ms);
        EXPECT_TRUE(IsBuilt(site));
        EXPECT_FALSE(house.Owner().IsActive());
        EXPECT_FALSE(World::Current().FindByName("stone"));
        site.Owner().DestroyNow();
    }
}

TEST_F(CargoTest, AMissionPartEndsWhenItsAimWasReachedBefore) {
    auto& site = MakeSite(1);
    site.IsBuildingCompleted() = true;
    Start(site);
    auto part = Make("Part");
    auto goal = part->Add<ProgressGoal>();
    goal->progressOf = &site.Owner();
    goal->missionType = "transport_construction_materials";
    auto reached = Mark(goal->OnReachedEvent);
    part->SetActive(true);
    app.Advance(500ms);
    EXPECT_TRUE(HasHappened(reached));
    app.Advance(500ms);
    EXPECT_FALSE(HasHappened(reached));
}

}  // namespace
}  // namespace Game
