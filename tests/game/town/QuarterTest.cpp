#include "game/shell/windows/SceneDoor.h"
#include "tests/game/town/MachinesOfTownTest.h"

namespace Game {
namespace {

class QuarterTest : public MachinesOfTownTest {};

TEST_F(QuarterTest, FromTheFirstHouseToTheVilla) {
    ASSERT_NO_FATAL_FAILURE(Enter("Quarter"));
    Begin(0);
    ASSERT_NO_FATAL_FAILURE(GetInto("Skid Steer"));
    DriveTo(-41, -21);
    auto seconds = World::Current().Time().Time();
    TakeDown(*World::Current().FindByName("Cottage")->Find<DemolitionBuilding>());
    std::printf("the cottage fell after %.0f s\n", World::Current().Time().Time() - seconds);
    ASSERT_TRUE(HasWon());

    Begin(1);
    ASSERT_NO_FATAL_FAILURE(GetInto("Truck"));
    auto& truck = *Machine().Find<TransportingVehicleController>();
    seconds = World::Current().Time().Time();
    for (int i = 0; i < 8 && !IsOver(); ++i) {
        DriveTo(-40, -25);
        DriveTo(-40, -19, false, 2);
        Stop();
        for (int k = 0; k < 80 && !truck.IsFull(); ++k) Pass(100ms);
        DriveTo(-44, -27, true);
        DriveTo(5, -26);
        DriveTo(16, -15, false, 2);
        Stop();
        for (int k = 0; k < 80 && !truck.IsEmpty(); ++k) Pass(100ms);
        DriveTo(14, -30, true);
    }
    std::printf("its rubble was gone after %.0f s\n", World::Current().Time().Time() - seconds);
    ASSERT_TRUE(HasWon());

    Begin(2);
    if (!Player::Instance->Get()->playerInteraction->inVehicle()) GetInto("Truck");
    seconds = World::Current().Time().Time();
    for (int i = 0; i < 8 && !IsOver(); ++i) {
        DriveTo(30, -26);
        DriveTo(39, -9, false, 2);
        Stop();
        for (int k = 0; k < 80 && !truck.IsFull(); ++k) Pass(100ms);
        DriveTo(37, -29, true);
        DriveTo(-30, -26);
        DriveTo(-41, -19, false, 2);
        Stop();
        for (int k = 0; k < 100 && !truck.IsEmpty(); ++k) Pass(100ms);
        DriveTo(-44, -27, true);
    }
    std::printf("the villa stood after %.0f s\n", World::Current().Time().Time() - seconds);
    ASSERT_TRUE(HasWon());
    EXPECT_TRUE(World::Current().FindByName("Cottage site house"));
    EXPECT_EQ(MissionController::CurrentMission, 3);
    EXPECT_GT(ResourcesHUD::MoneyAmount, 100);
    EXPECT_THAT(log.Texts(LogLevel::Error), testing::IsEmpty());
}

TEST_F(QuarterTest, TheMenuLeadsThereAndBackWithAProgressForEach) {
    ASSERT_NO_FATAL_FAILURE(Enter("Town"));
    MissionController::CurrentMission = 5;
    ResourcesHUD::MoneyAmount = 70;
    auto open = [&] {
        World::Current().FindAny<SceneDoor>(true)->Open();
        Pass(5s);
        return World::Current().ActiveScene()->Name();
    };
    EXPECT_EQ(open(), "Quarter");
    EXPECT_EQ(MissionController::CurrentMission, 0);
    EXPECT_EQ(ResourcesHUD::MoneyAmount, 0);
    ResourcesHUD::MoneyAmount = 20;
    EXPECT_EQ(open(), "Town");
    EXPECT_EQ(MissionController::CurrentMission, 5);
    EXPECT_EQ(ResourcesHUD::MoneyAmount, 70);
    EXPECT_THAT(log.Texts(LogLevel::Error), testing::IsEmpty());
}

}  // namespace
}  // namespace Game
