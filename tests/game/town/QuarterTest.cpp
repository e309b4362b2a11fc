#include "game/demolition/ConstructionBuildingController.h"
#include "game/demolition/TriggerInGameButton.h"
#include "game/shell/stores/StoreWindow.h"
#include "game/shell/windows/MainMenuWindow.h"
#include "game/shell/windows/SceneDoor.h"
#include "platform/desktop/Loudspeaker.h"
#include "tests/game/town/MachinesOfTownTest.h"

namespace Game {
namespace {

/// A player who drives on the quarter's streets, which lie around the plots and between them.
class QuarterTest : public MachinesOfTownTest {
protected:
    static constexpr float South = -26, North = 30;

    struct Plot {
        const char* house;
        float x;
        bool isNorth;
    };

    void Demolish(const Plot& plot, const std::string& machine) {
        ASSERT_NO_FATAL_FAILURE(GetInto(machine));
        Stay();
        GoBefore(plot);
        TakeDown(*World::Current().FindByName(plot.house)->Find<DemolitionBuilding>());
        Leave(plot);
        Tell("down");
    }
    void Clear(const Plot& plot) {
        auto& truck = TakeTruck();
        for (int i = 0; i < 8 && !IsOver(); ++i) {
            GoBefore(plot);
            Fill(truck);
            Leave(plot);
            DriveTo(-3, South - 1);
            DriveTo(12, -32.5f, false, 3);
            Empty(truck);
            GoAlong({{28, South - 2}, {36, South}});
        }
        Tell("cleared");
    }
    void Build(const Plot& plot) {
        auto& truck = TakeTruck();
        for (int i = 0; i < 8 && !IsOver(); ++i) {
            DriveTo(22, South);
            DriveTo(39, -9, false, 2);
            Fill(truck);
            DriveTo(37, -29, true);
            GoBefore(plot);
            Empty(truck);
            Leave(plot);
        }
        Tell("built");
    }
    /// Puts the plot into the state in which the earlier missions leave it.
    void Finish(const Plot& plot) {
        auto& world = World::Current();
        world.FindByName(plot.house)->Find<DemolitionBuilding>()->GiveWay();
        world.FindByName(std::string(plot.house) + " site")
            ->Find<ConstructionBuildingController>()
            ->SetFinalStage();
    }
    void Roll() {
        ASSERT_NO_FATAL_FAILURE(GetInto("Road Roller"));
        Stay();
        DriveTo(0, South, false, 5, 60);
        DriveTo(0, North, false, 5, 60);
        for (int i = 0; i < 8 && !IsOver(); ++i) DriveTo(i % 2 ? 12.0f : -30.0f, North, i % 2, 3, 60);
        Tell("rolled");
        // A machine that stays on the street blocks the truck, and a player who stops beside it
        // gets in again.
        Machine().Find<VehicleDriver>()->SetStartingPosition();
    }

private:
    void GoAlong(std::initializer_list<Vector2> way) {
        for (auto& place : way) DriveTo(place.x, place.y, false, 5);
    }
    void Stay() { seconds = World::Current().Time().Time(); }
    void Tell(const char* what) {
        std::printf("%s after %.0f s\n", what, World::Current().Time().Time() - seconds);
    }
    TransportingVehicleController& TakeTruck() {
        auto isInside = Player::Instance->Get()->playerInteraction->inVehicle();
        if (!isInside || !Machine().Find<TransportingVehicleController>()) GetInto("Truck");
        Stay();
        return *Machine().Find<TransportingVehicleController>();
    }
    void GoBefore(const Plot& plot) {
        if (!plot.isNorth) {
            DriveTo(plot.x + 1, South + 1);
            return DriveTo(plot.x, -19, false, 2);
        }
        GoAlong({{10, South - 1}, {2, -20}, {0, -8}, {0, 16}, {-5, 27}, {plot.x, North}});
        DriveTo(plot.x, 23, false, 2);
    }
    void Leave(const Plot& plot) {
        DriveTo(plot.x - 3, plot.isNorth ? North + 1 : South - 1, true);
        if (!plot.isNorth) return;
        GoAlong({{-11, North + 1}, {-2, 22}, {0, 8}, {0, -14}, {7, South + 2}});
    }
    void Fill(TransportingVehicleController& truck) {
        Stop();
        for (int i = 0; i < 80 && !truck.IsFull(); ++i) Pass(100ms);
    }
    void Empty(TransportingVehicleController& truck) {
        Stop();
        for (int i = 0; i < 100 && !truck.IsEmpty(); ++i) Pass(100ms);
    }

    double seconds = 0;
};

TEST_F(QuarterTest, FromTheFirstHouseToTheVilla) {
    constexpr Plot Cottage{"Cottage", -41, false};
    ASSERT_NO_FATAL_FAILURE(Enter("Quarter"));
    Begin(0);
    ASSERT_NO_FATAL_FAILURE(Demolish(Cottage, "Skid Steer"));
    ASSERT_TRUE(HasWon());
    Begin(1);
    Clear(Cottage);
    ASSERT_TRUE(HasWon());
    Begin(2);
    Build(Cottage);
    ASSERT_TRUE(HasWon());
    EXPECT_TRUE(World::Current().FindByName("Cottage site house"));
    EXPECT_EQ(MissionController::CurrentMission, 3);
    EXPECT_GT(Balances::MoneyAmount, 100);
    EXPECT_THAT(log.Texts(LogLevel::Error), testing::IsEmpty());
}

TEST_F(QuarterTest, OnlyTheHouseThatIsWantedTakesMaterials) {
    ASSERT_NO_FATAL_FAILURE(Enter("Quarter"));
    Finish({"Cottage", -41, false});
    Begin(6);
    ASSERT_NO_FATAL_FAILURE(GetInto("Truck"));
    auto& truck = *Machine().Find<TransportingVehicleController>();
    truck.LoadCargo(CargoType::BuildingMaterials, 10);
    for (Vector3 place : {Vector3{-42, 0.2f, 23}, Vector3{-16, 0.2f, -19}}) {
        EXPECT_TRUE(truck.IsFull());
        Machine().SetPosition(place);
        Pass(2s);
    }
    EXPECT_FALSE(truck.IsFull());
}

TEST_F(QuarterTest, NobodyDrivesBehindAWindow) {
    ASSERT_NO_FATAL_FAILURE(Enter("Quarter"));
    Begin(0);
    ASSERT_NO_FATAL_FAILURE(GetInto("Truck"));
    auto speed = [&] { return Machine().Find<Body>()->Velocity().Length(); };
    Hold(true, false, 0);
    Pass(1s);
    EXPECT_GT(speed(), 1);
    StoreWindow::Open();
    Pass(3s);
    EXPECT_LT(speed(), 0.5f);
    FindWindow<StoreWindow>()->Hide();
    Pass(2s);
    EXPECT_GT(speed(), 1);
}

/// The pad is 2.6 m wide.
TEST_F(QuarterTest, APadServesWhoeverStandsOnIt) {
    ASSERT_NO_FATAL_FAILURE(Enter("Quarter"));
    Begin(0);
    auto& player = *Player::Instance->Get();
    auto roller = VehiclesController::Instance->Get()->GetVehicleDriver("Road Roller");
    auto stand = [&](float aside) {
        player.Teleport(roller->Owner().ToWorld().Apply({aside, 0.1f, 5.6f}));
        Pass(4s);
        return roller->isDriverInside();
    };
    EXPECT_FALSE(stand(1.6f));
    EXPECT_TRUE(stand(0.9f));

    ASSERT_NO_FATAL_FAILURE(GetInto("Truck"));
    Balances::MoneyAmount = 400;
    auto excavator = VehiclesController::Instance->Get()->GetVehicleDriver("Excavator");
    auto pad = excavator->Find<VehicleStats>()->buyButton->Position();
    auto stop = [&](float overlap) {
        Machine().SetRotation({});
        Machine().SetPosition(pad - Vector3{1.3f + 1.25f - overlap, 0, 0});
        Pass(3s);
        return Balances::MoneyAmount < 400;
    };
    EXPECT_FALSE(stop(0.4f)) << "only its side";
    EXPECT_TRUE(stop(1.2f));
}

TEST_F(QuarterTest, APadLiesOnTheGround) {
    ASSERT_NO_FATAL_FAILURE(Enter("Quarter"));
    for (auto pad : World::Current().FindAll<TriggerInGameButton>()) {
        auto up = pad->container->Position().y;
        EXPECT_TRUE(up > 0.05f && up < 0.15f) << pad->vehicleDriver->Owner().Name() << ": " << up;
    }
}

TEST_F(QuarterTest, ADriverSitsAboveTheWheels) {
    ASSERT_NO_FATAL_FAILURE(Enter("Quarter"));
    for (auto& machine : VehiclesController::Instance->Get()->vehiclesDrivers) {
        auto up = machine->driverSeat->Position().y - machine->Owner().Position().y;
        EXPECT_GT(up, 0.7f) << machine->Owner().Name();
    }
}

TEST_F(QuarterTest, WhoGetsInWithoutAMissionIsLedToTheFirst) {
    for (auto hasMission : {false, true}) {
        Storage::Current().DeleteAll();
        ASSERT_NO_FATAL_FAILURE(Enter("Quarter"));
        if (hasMission) Begin(0);
        ASSERT_NO_FATAL_FAILURE(GetInto("Skid Steer"));
        Pass(4s);
        EXPECT_EQ(FindWindow<MainMenuWindow>()->IsVisible(), !hasMission);
    }
}

TEST_F(QuarterTest, AMachineStopsWhenItIsLetGo) {
    ASSERT_NO_FATAL_FAILURE(Enter("Quarter"));
    Begin(0);  // otherwise the menu opens, and nobody can drive behind it
    for (auto machine : {"Skid Steer", "Truck", "Road Roller"}) {
        SCOPED_TRACE(machine);
        ASSERT_NO_FATAL_FAILURE(GetInto(machine));
        auto& body = *Machine().Find<Body>();
        Hold(true, false, 0);
        Pass(2s);
        EXPECT_GT(body.Velocity().Length(), 2);
        Hold(false, false, 0);
        Pass(1s);
        EXPECT_LT(body.Velocity().Length(), 0.3f);
    }
}

TEST_F(QuarterTest, SandSlowsMachines) {
    ASSERT_NO_FATAL_FAILURE(Enter("Quarter"));
    Begin(0);
    ASSERT_NO_FATAL_FAILURE(GetInto("Truck"));
    auto fastest = [&](const Vector3& place) {
        Machine().SetRotation({});
        Machine().SetPosition(place);
        Hold(true, false, 0);
        Pass(1500ms);
        auto speed = Machine().Find<Body>()->Velocity().Length();
        Hold(false, false, 0);
        Pass(2s);
        return speed;
    };
    EXPECT_LT(fastest({70, 0.2f, -47}), 0.7f * fastest({58, 0.2f, -20}));
}

TEST_F(QuarterTest, AMachineOnItsRoofStandsUpWhereItLies) {
    ASSERT_NO_FATAL_FAILURE(Enter("Quarter"));
    Begin(0);
    ASSERT_NO_FATAL_FAILURE(GetInto("Truck"));
    Machine().SetPosition({0, 4, 0});
    Machine().SetRotation(Quaternion::FromEuler({0, 0, 180}));
    Pass(10s);
    EXPECT_GT((Machine().Rotation() * Vector3{0, 1, 0}).y, 0.9f);
    EXPECT_LT(Machine().Position().Length(), 8) << "where the city has a road";
}

/// A vehicle slides past the corner, unless the house is to be demolished.
TEST_F(QuarterTest, OnlyWhoMeansToBreakACornerStaysThere) {
    ASSERT_NO_FATAL_FAILURE(Enter("Quarter"));
    Begin(0);
    for (auto [machine, layer, stays] :
         {std::tuple{"Truck", "Default", false}, {"Skid Steer", "Demolition", true}}) {
        SCOPED_TRACE(machine);
        ASSERT_NO_FATAL_FAILURE(GetInto(machine));
        Machine().SetRotation({});
        Machine().SetPosition({58, 0.2f, -20});
        auto corner = World::Current().CreateInactive("Corner");
        corner->SetPosition({63.5f, 2, -5});
        corner->SetLayer(Layers::ByName(layer));
        corner->Add<Collider>()->size = {10, 4, 10};
        corner->SetActive(true);
        Hold(true, false, 0);
        Pass(6s);
        Hold(false, false, 0);
        EXPECT_EQ(Machine().Position().z < -10, stays);
        corner->Destroy();
    }
}

/// Plays all other missions of the quarter, for people who change it. QUARTER=3 begins with the third.
TEST_F(QuarterTest, ToTheLastKitchen) {
    auto first = std::getenv("QUARTER");
    if (!first) GTEST_SKIP() << "set QUARTER to a mission's number";
    constexpr Plot Bakery{"Bakery", -16, false}, Row{"Row House", -42, true}, Tall{"Apartments", -16, true};
    ASSERT_NO_FATAL_FAILURE(Enter("Quarter"));
    constexpr Plot Cottage{"Cottage", -41, false};
    constexpr std::pair<int, Plot> Built[] = {{2, Cottage}, {6, Bakery}, {9, Row}};
    for (auto& [mission, plot] : Built) {
        if (mission < std::atoi(first)) Finish(plot);
    }
    for (auto mission = std::atoi(first); mission < 13; ++mission) {
        SCOPED_TRACE(mission);
        MissionController::CurrentMission = mission;
        Balances::MoneyAmount = 3000;
        Begin(mission);
        switch (mission) {
            case 3:
                Demolish(Bakery, "Bulldozer Caterpillar");
                break;
            case 4:
                Clear(Bakery);
                break;
            case 5:
                Roll();
                break;
            case 6:
                Build(Bakery);
                break;
            case 7:
                Demolish(Row, "Bulldozer Caterpillar");
                break;
            case 8:
                Clear(Row);
                break;
            case 9:
                Build(Row);
                break;
            case 10:
                Demolish(Tall, "Excavator");
                break;
            case 11:
                Clear(Tall);
                break;
            case 12:
                Build(Tall);
                break;
        }
        ASSERT_TRUE(HasWon());
    }
    EXPECT_THAT(log.Texts(LogLevel::Error), testing::IsEmpty());
}

TEST_F(QuarterTest, WhoseMachineFillsTheOnlyGapOfARuinStepsOutWhereHeCanWalkAway) {
    ASSERT_NO_FATAL_FAILURE(Enter("Quarter"));
    ASSERT_NO_FATAL_FAILURE(GetInto("Road Roller"));
    auto& house = *World::Current().FindByName("Cottage")->Find<DemolitionBuilding>();
    auto inHouse = house.Owner().ToWorld().Inverse();
    for (auto& part : house.demolitionParts) {
        auto at = inHouse.Apply(part->Owner().Position());
        if (at.y < 3 && at.z > 2.5f && std::abs(at.x) < 2.6f) part->Free();
    }
    Machine().SetPosition(house.Owner().ToWorld().Apply({0, 0.3f, 0.5f}));
    Machine().SetRotation(house.Owner().Rotation());
    Pass(1s);
    auto& player = *Player::Instance->Get();
    player.playerInteraction->GetOutVehicle();
    Pass(1s);
    auto start = player.Owner().Position();
    float farthest = 0;
    for (float turn : {0, 90, 180, 270}) {
        player.Teleport(start);
        player.Owner().SetRotation(Quaternion::AngleAxis(turn, {0, 1, 0}));
        Hold(true, false, 0);
        Pass(3s);
        Hold(false, false, 0);
        farthest = std::max(farthest, (player.Owner().Position() - house.Owner().Position()).Length());
    }
    EXPECT_GT(farthest, 10);
}

TEST_F(QuarterTest, RoofsFallWithTheWallThatHeldThem) {
    ASSERT_NO_FATAL_FAILURE(Enter("Quarter"));
    for (auto name : {"Cottage", "Bakery", "Row House", "Apartments"}) {
        auto& house = *World::Current().FindByName(name)->Find<DemolitionBuilding>();
        house.FindFloatingParts();
        EXPECT_THAT(house.floatingParts, testing::IsEmpty()) << name;
    }
    auto& cottage = *World::Current().FindByName("Cottage")->Find<DemolitionBuilding>();
    auto place = [&](auto& part) {
        return cottage.Owner().ToWorld().Inverse().Apply(part->Owner().Position());
    };
    constexpr float Eaves = 3, Wall = 2.5f, Middle = 2;
    for (auto& part : cottage.demolitionParts) {
        if (place(part).y < Eaves && place(part).z > Wall) part->ActivateRigidBody();
    }
    cottage.FindFloatingParts();
    for (auto& part : cottage.demolitionParts) {
        auto at = place(part);
        if (at.y < Eaves || std::abs(at.x) > Middle || std::abs(at.z) < 1) continue;
        EXPECT_EQ(part->IsStanding(), at.z < 0) << part->Owner().Name();
    }
}

/// QUARTER_SOUND=FILE saves the sound as 32-bit floats: left and right alternate, 22050 pairs per
/// second.
TEST_F(QuarterTest, AHouseThatFallsIsHeardBesideTheTown) {
    constexpr int Rate = 22050;
    ASSERT_NO_FATAL_FAILURE(Enter("Quarter"));
    Begin(0);
    auto output = std::make_unique<Recorder>(Rate);
    auto& recorder = *output;
    Audio::Current().SetOutput(std::move(output));
    std::vector<float> heard;
    auto listen = [&](int seconds) {
        double left = 0, right = 0;
        auto begin = heard.size();
        for (auto frames = seconds * 50; frames > 0; --frames) {
            Pass(20ms);
            std::ranges::copy(recorder.Record(Rate / 50), std::back_inserter(heard));
        }
        for (auto i = begin; i < heard.size(); i += 2) {
            left += heard[i] * heard[i];
            right += heard[i + 1] * heard[i + 1];
            EXPECT_LT(std::max(std::abs(heard[i]), std::abs(heard[i + 1])), 1) << "clipped";
        }
        return std::pair{10 * std::log10(left), 10 * std::log10(right)};
    };
    auto& player = *Player::Instance->Get();
    auto& tall = *World::Current().FindByName("Apartments")->Find<DemolitionBuilding>();
    player.Teleport(tall.Owner().Position() + Vector3{0, 0.1f, 9});
    player.Owner().SetRotation(Quaternion::AngleAxis(180, {0, 1, 0}));
    listen(1);
    auto town = listen(6);
    tall.DestroyAll();
    auto fall = listen(6);
    if (auto file = std::getenv("QUARTER_SOUND"))
        std::ofstream(file).write(reinterpret_cast<const char*>(heard.data()), heard.size() * sizeof(float));
    EXPECT_LT(fall.first, town.first + 6);
    EXPECT_NEAR(fall.first, fall.second, 2) << "one ear";
}

TEST_F(QuarterTest, TheMenuLeadsThereAndBackWithAProgressForEach) {
    ASSERT_NO_FATAL_FAILURE(Enter("Town"));
    MissionController::CurrentMission = 5;
    Balances::MoneyAmount = 70;
    auto open = [&] {
        World::Current().FindAny<SceneDoor>(true)->Open();
        Pass(5s);
        return World::Current().ActiveScene()->Name();
    };
    EXPECT_EQ(open(), "Quarter");
    EXPECT_EQ(MissionController::CurrentMission, 0);
    EXPECT_EQ(Balances::MoneyAmount, 0);
    Balances::MoneyAmount = 20;
    EXPECT_EQ(open(), "Town");
    EXPECT_EQ(MissionController::CurrentMission, 5);
    EXPECT_EQ(Balances::MoneyAmount, 70);
    EXPECT_THAT(log.Texts(LogLevel::Error), testing::IsEmpty());
}

}  // namespace
}  // namespace Game
