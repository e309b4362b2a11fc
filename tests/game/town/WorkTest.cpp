#include "tests/game/town/MachinesOfTownTest.h"

namespace Game {
namespace {

/// The city's missions for machines, each played from where it begins.
class WorkTest : public MachinesOfTownTest {
protected:
    void Start(int mission) {
        ASSERT_NO_FATAL_FAILURE(Enter("Town"));
        MissionController::CurrentMission = mission;
        Begin(mission);
        MissionController::Ins->Get()->OnStartTryLoadMissionSave();
        Pass(1s);
        seconds = World::Current().Time().Time();
    }
    void ExpectWon() {
        std::printf("%.0f s\n", World::Current().Time().Time() - seconds);
        EXPECT_TRUE(HasWon());
        EXPECT_THAT(log.Texts(LogLevel::Error), testing::IsEmpty());
    }
    /// Before something that looks its own way.
    static Vector3 Before(const char* name, float metres) {
        return World::Current().FindByName(name)->ToWorld().Apply({0, 0, metres});
    }
    double seconds = 0;
};

TEST_F(WorkTest, TheTrackIsRolledFlat) {
    ASSERT_NO_FATAL_FAILURE(Start(13));
    ASSERT_NO_FATAL_FAILURE(GetInto("Road Roller"));
    for (int i = 0; i < 8 && !IsOver(); ++i) {
        auto end = Before("site_track", i % 2 ? 25.0f : -25.0f);
        DriveTo(end.x, end.z, false, 3, 60);
    }
    ExpectWon();
}

}  // namespace
}  // namespace Game
