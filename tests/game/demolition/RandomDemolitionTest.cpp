#include <cmath>
#include <random>

#include "game/demolition/ConstructionBuildingController.h"
#include "game/demolition/DestroyingMachineController.h"
#include "game/demolition/TransportingLoadingMaterialsTrigger.h"
#include "game/demolition/WarehouseController.h"
#include "platform/core/TypeRegistry.h"
#include "platform/models/BlendShapes.h"
#include "tests/game/demolition/DemolitionTest.h"

namespace Game {
namespace {

class Tally : public Component {
public:
    static void Describe(TypeBuilder<Tally>& type) { type.Method("Count", &Tally::Count); }
    void Count() { ++count; }
    int count = 0;
};

/// A component that calls a function of the test.
class Vandal : public Component {
public:
    static void Describe(TypeBuilder<Vandal>& type) { type.Method("Act", &Vandal::Act); }
    void Act() {
        if (act) act();
    }
    std::function<void()> act;
};

/// Calls a house, a building site on its plot and two trucks in random order, and sometimes loads the
/// scene again. Nothing may be lost or reported twice, and in the end the new house can be built.
class RandomDemolitionTest : public DemolitionTest {
protected:
    static constexpr Vector3 Warehouse{60, 0, 0}, Shredder{0, 0, 60}, Street{60, 0, 60};

    RandomDemolitionTest() {
        AddComponent<Tally>(TypeRegistry::Instance(), "Test.Tally");
        AddComponent<Vandal>(TypeRegistry::Instance(), "Test.Vandal");
    }

    int Pick(int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); }
    float Share() { return static_cast<float>(Pick(1001)) / 1000; }
    void Note(const std::string& what) { trace += what + "; "; }

    Ref<Tally> Count(AuthoredCalls& event) {
        auto object = World::Current().Create("Tally", scene);
        auto tally = object->Add<Tally>();
        event.calls.push_back({object, tally, "Count", {}});
        return tally;
    }

    void LetIn(AuthoredCalls& event) {
        auto object = World::Current().Create("Vandal", scene);
        auto vandal = object->Add<Vandal>();
        vandal->act = [this] { Vandalise(); };
        event.calls.push_back({object, vandal, "Act", {}});
    }
    /// Does what an event handler may do while a house or a site is still busy.
    void Vandalise() {
        if (Pick(3) || depth > 3) return;
        ++depth;
        auto truck =
            trucks.empty() ? Ref<TransportingVehicleController>() : trucks[static_cast<size_t>(Pick(2))];
        auto what = Pick(13);
        Note("(" + std::to_string(what) + ")");
        if (what == 0 && house) house->Owner().DestroyNow();
        if (what == 1 && site) site->Owner().DestroyNow();
        if (what == 2 && truck) truck->Owner().DestroyNow();
        if (what == 3 && scene) scene->DestroyNow();
        if (what == 4 && house) house->DestroyAll();
        if (what == 5 && house) house->ClearAllRubble();
        if (what == 6 && house) house->DestroyingRubble(house->GetRubble(5));
        if (what == 7 && house) house->Owner().SetActive(!house->Owner().IsActive());
        if (what == 8 && site) site->Owner().SetActive(!site->Owner().IsActive());
        if (what == 9 && site) site->CompleteBuilding();
        if (what == 10 && truck) truck->ClearCargo("");
        if (what == 11 && house && !house->demolitionParts.empty() && house->demolitionParts[0])
            house->demolitionParts[0]->Owner().DestroyNow();
        if (what == 12 && house && house->demolitionChunks[0])
            house->demolitionChunks[0]->Owner().DestroyNow();
        --depth;
    }

    void Load() {
        scene = Make("Scene");
        auto house = &MakeHouse(2, 5);
        house->totalRubbleSize = rubble;
        auto zone = house->Owner().Add<Collider>();
        zone->isZone = true;
        zone->size = {20, 6, 12};
        house->Owner().Add<TransportingLoadingMaterialsTrigger>()->materialName = "rubble";
        auto site = &MakeStation<ConstructionBuildingController>("Site", {});
        site->Find<Collider>()->size = {20, 6, 12};
        site->materialNeededSize = materials;
        site->showAnimationOnCompleted = hasCelebration;
        site->preDemolitionBuildings.emplace_back(house);
        site->finalBuildings.emplace_back(World::Current().Create("Villa", scene));
        if (hasPieces) site->buildStepsParents.emplace_back(Make("scaffold", {}, scene));
        for (int i = 0; i < meshes; ++i)
            site->skinnedMeshRenderersBuildingSteps.emplace_back(Make("mesh", {}, scene)->Add<BlendShapes>());
        auto shredder = &MakeStation<DestroyingMachineController>("Shredder", Shredder);
        auto warehouse = &MakeStation<WarehouseController>("Warehouse", Warehouse);
        demolished = Count(house->OnBuildingDemolishedEvent);
        destroyed = Count(house->OnAllRubbleDestroyedEvent);
        completed = Count(site->OnBuildingCompletedEvent);
        celebrated = Count(site->OnBuildingAnimationsFinishedEvent);
        if (hasVandals) {
            LetIn(house->OnBuildingDemolishedEvent), LetIn(house->OnAllRubbleTakenEvent);
            LetIn(house->OnAllRubbleDestroyedEvent), LetIn(site->OnBuildingCompletedEvent);
            LetIn(site->OnBuildingAnimationsFinishedEvent), LetIn(shredder->OnVehicleUnloadedEvent);
            LetIn(warehouse->OnVehicleLoadedEvent), LetIn(warehouse->OnVehicleEnteredEvent);
            for (auto& chunk : house->demolitionChunks) LetIn(chunk->OnBuildingChunkDemolishedEvent);
        }
        std::vector<Component*> all{house, site, shredder, warehouse};
        std::ranges::shuffle(all, random);
        for (auto one : all) {
            one->Owner().SetParent(scene);
            one->Owner().SetActive(true);
        }
        scene->SetActive(true);
        trucks = {&MakeTruck(Street), &MakeTruck(Street + Vector3{9, 0, 0})};
        this->house = house;
        this->site = site;
        app.Advance(20ms);
    }
    void DamageSaves() {
        Note("damage");
        auto& storage = Storage::Current();
        switch (Pick(4)) {
            case 0:
                return storage.SetString("DemolitionCurrentStep House", "?");
            case 1:
                return storage.SetInt("DemolitionCurrentStep House", 7);
            case 2:
                return storage.SetString("BuildingCompleted Site", "yes");
            case 3:
                return storage.Delete("BuildingCompleted Site");
        }
    }
    void Reload() {
        for (auto object : World::Current().ActiveScene()->Roots()) {
            if (object->Name() != "Ground") object->Destroy();
        }
        app.Advance(20ms);
        Load();
    }

    void Act() {
        auto& truck = *trucks[static_cast<size_t>(Pick(2))];
        switch (Pick(14)) {
            case 0:
            case 1: {
                constexpr std::array Places{Vector3{2, 0, 3}, Warehouse, Shredder, Street};
                auto to = Places[static_cast<size_t>(Pick(4))];
                Note("drive to " + std::to_string(to.x) + " " + std::to_string(to.z));
                truck.Owner().SetPosition(to);
                break;
            }
            case 2:
            case 3:
                Note("wait");
                app.Advance(std::chrono::milliseconds(Pick(4000)));
                break;
            case 4:
                Note("no time");
                app.Advance(0s);
                break;
            case 5:
            case 6:
            case 7: {
                if (house->demolitionParts.empty()) break;
                auto& part = house->demolitionParts[static_cast<size_t>(
                    Pick(static_cast<int>(house->demolitionParts.size())))];
                if (!part || !part->IsStanding()) break;
                Note("hit");
                part->Hit(nullptr, Share() * 0.5f);
                break;
            }
            case 8: {
                if (house->demolitionParts.empty() || Pick(4)) break;
                Note("lose a part");
                if (auto& part = house->demolitionParts.back()) part->Owner().DestroyNow();
                break;
            }
            case 9:
                if (Pick(6)) break;
                Note("demolish");
                house->DestroyAll();
                break;
            case 10:
                if (Pick(4) || site->isCompleted) break;
                Note("site off and on");
                site->Owner().SetActive(false);
                app.Advance(20ms);
                if (site) site->Owner().SetActive(true);
                break;
            case 11:
                if (Pick(6)) break;
                Note("reload");
                if (!Pick(3)) DamageSaves();
                Reload();
                break;
            case 12:
                if (Pick(4) || !house->Owner().IsActive()) break;
                Note("house off and on");
                house->Owner().SetActive(false);
                house->Owner().SetActive(true);
                break;
            case 13: {
                if (Pick(4) || site->skinnedMeshRenderersBuildingSteps.empty()) break;
                Note("lose a mesh");
                if (auto& mesh = site->skinnedMeshRenderersBuildingSteps.back()) mesh->Owner().DestroyNow();
                break;
            }
        }
    }

    static bool IsShare(float value) { return value >= 0 && value <= 1; }  // also false for NaN

    void Look() {
        for (auto type : {"demolition", "bulldozer", "transport_rubble"})
            EXPECT_TRUE(IsShare(house->GetMissionProgress(type))) << type;
        EXPECT_TRUE(IsShare(site->GetMissionProgress("transport_construction_materials")));
        float onTrucks = 0;
        for (auto truck : trucks) {
            EXPECT_TRUE(IsShare(truck->CurrentFillNormalized()));
            EXPECT_EQ(truck->hasCargo(), !truck->currentCargoType.empty());
            if (truck->IsAnyCargo(CargoType::Rubble)) onTrucks += truck->cargoLoadedSize;
        }
        if (house->LeftRubbleSize > 0) {
            EXPECT_NEAR(house->temporaryTakenRubble, onTrucks, 1e-3f);
        }
        for (auto tally : {&demolished, &destroyed, &completed, &celebrated}) EXPECT_LE((*tally)->count, 1);
        auto isBuilt = site->finalBuildings[0]->IsActive();
        EXPECT_EQ(isBuilt, site->isCompleted);
        EXPECT_FALSE(isBuilt && house->Owner().IsActive());
    }

    /// Finishes the work as a player would.
    void PlayOn() {
        auto visit = [this](size_t truck, const Vector3& place, auto isOver) {
            trucks[truck]->Owner().SetPosition(place);
            for (int i = 0; i < 200 && !isOver(); ++i) app.Advance(100ms);
        };
        house->DestroyAll();
        trucks[1]->Owner().SetPosition(Street);
        auto& truck = *trucks[0];
        for (int i = 0; i < 3 && !site->isCompleted && !house->IsDemolishedAndRubblesTaken(); ++i) {
            visit(0, {2, 0, 3}, [&] { return truck.IsFull() || house->AllRubbleTaken(); });
            visit(0, Shredder, [&] { return truck.IsEmpty(); });
            visit(1, Shredder, [&] { return trucks[1]->IsEmpty(); });
        }
        visit(0, Shredder, [&] { return truck.IsEmpty(); });
        EXPECT_TRUE(site->isCompleted || house->IsDemolishedAndRubblesTaken());
        visit(1, Street, [] { return true; });
        for (int i = 0; i < 3 && !site->isCompleted; ++i) {
            visit(0, Warehouse, [&] { return truck.IsFull(); });
            visit(0, {2, 0, 3}, [&] { return site->isCompleted; });
        }
        EXPECT_TRUE(site->isCompleted);
        EXPECT_EQ(site->GetMissionProgress("transport_construction_materials"), 1);
    }

    float rubble = 0, materials = 0;
    bool hasPieces = false, hasCelebration = false, hasVandals = false;
    int depth = 0;
    int meshes = 0;
    std::mt19937 random;
    std::string trace;
    Ref<SceneObject> scene;
    Ref<Tally> demolished, destroyed, completed, celebrated;
    Ref<DemolitionBuilding> house;
    Ref<ConstructionBuildingController> site;
    std::vector<Ref<TransportingVehicleController>> trucks;
};

TEST_F(RandomDemolitionTest, NothingIsLostOrToldTwice) {
    auto errors = log.Count(LogLevel::Error);
    auto runs = std::getenv("DEMOLITION_RUNS");
    for (int seed = 1; seed <= (runs ? std::atoi(runs) : 3); ++seed) {
        random.seed(static_cast<unsigned>(seed));
        trace = "seed " + std::to_string(seed) + ": ";
        Storage::Current().DeleteAll();
        constexpr std::array Rubble{0.0f, 0.2f, 3.0f, 12.0f}, Materials{0.0f, 0.1f, 4.0f, 11.0f};
        rubble = Rubble[static_cast<size_t>(Pick(4))];
        materials = Materials[static_cast<size_t>(Pick(4))];
        hasPieces = Pick(2), hasCelebration = Pick(2);
        meshes = Pick(2) * Pick(12);
        Reload();
        for (int i = 0; i < 150 && !HasFailure(); ++i) {
            Act();
            Look();
        }
        if (!HasFailure()) PlayOn();
        Look();
        ASSERT_FALSE(HasFailure()) << trace;
    }
    EXPECT_EQ(log.Count(LogLevel::Error), errors) << ::testing::PrintToString(log.Texts(LogLevel::Error));
}

TEST_F(RandomDemolitionTest, ListenersMayTakeAwayWhatCallsThem) {
    auto errors = log.Count(LogLevel::Error);
    auto runs = std::getenv("DEMOLITION_RUNS");
    hasVandals = true;
    auto isWhole = [this] { return house && site && trucks[0] && trucks[1] && house->demolitionChunks[0]; };
    for (int seed = 1; seed <= (runs ? std::atoi(runs) : 3); ++seed) {
        random.seed(static_cast<unsigned>(seed));
        trace = "seed " + std::to_string(seed) + ": ";
        Storage::Current().DeleteAll();
        rubble = 3, materials = 1;
        hasPieces = Pick(2), hasCelebration = Pick(2);
        meshes = Pick(2) * Pick(12);
        Reload();
        for (int i = 0; i < 150; ++i) {
            if (!isWhole()) Reload();
            if (isWhole()) Act();
        }
        ASSERT_EQ(log.Count(LogLevel::Error), errors)
            << trace << ::testing::PrintToString(log.Texts(LogLevel::Error));
        EXPECT_NE(trace.find('('), std::string::npos) << "nobody listened";
    }
}

}  // namespace
}  // namespace Game
