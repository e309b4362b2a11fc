#include "app/FirstScene.h"
#include "game/base/FindWindow.h"
#include "game/shell/hud/GameplayWindow.h"
#include "platform/resources/Resources.h"
#include "sdk/core/RemoteConfigHandler.h"
#include "tests/game/town/TownTest.h"
#include "tests/support/Ear.h"

namespace Game {
namespace {

/// Provides remote values three seconds after they are requested.
class LateValues : public Veltrane::Initialization::IRemoteConfigHandler {
public:
    bool IsAwaitable() const override { return true; }
    void Initialize(std::function<void()> callback) override { MainThread::Current().PostAfter(3, callback); }
    void Deinitialize(std::function<void()> callback) override { callback(); }
};

/// The game with a configuration that waits for remote values, so the SDK starts three seconds after the
/// program.
class LateStartTest : public TownTest {
protected:
    LateStartTest() {
        TypeRegistry::Instance().Add<LateValues, Veltrane::Initialization::IRemoteConfigHandler>(
            "Tests.LateValues");
        auto config = *Resources::Current().LoadText("Core/config");
        auto replace = [&](std::string_view from, std::string_view to) {
            auto at = config.find(from);
            ASSERT_NE(at, config.npos) << from;
            config.replace(at, from.size(), to);
        };
        replace("\"waitForRemoteConfig\": false", "\"waitForRemoteConfig\": true");
        replace("Veltrane.Firebase.FirebaseRemoteConfigHandler", "Tests.LateValues");
        Resources::Current().Provide("Core/config", config);
    }
    static std::string Scene() { return World::Current().ActiveScene()->Name(); }

    void Open(const char* scene) {
        ASSERT_TRUE(OpenFirstScene(app, scene));
        Pass(2s);
        EXPECT_EQ(Scene(), "Waiting");
        EXPECT_FALSE(Core::IsInitialized());
        Pass(3s);
        EXPECT_EQ(Scene(), scene);
        EXPECT_TRUE(Core::IsInitialized());
        EXPECT_THAT(log.Texts(LogLevel::Error), testing::IsEmpty());
    }
};

TEST_F(LateStartTest, TheTownHasItsMusic) {
    Ear ear;
    ASSERT_NO_FATAL_FAILURE(Open("Town"));
    EXPECT_EQ(ear.Count("sounds/music_city"), 1);
}

TEST_F(LateStartTest, TheFirstDriveOfThePoliceForbidsWeapons) {
    ASSERT_NO_FATAL_FAILURE(Open("Police"));
    auto hud = FindWindow<GameplayWindow>();
    ASSERT_TRUE(hud);
    EXPECT_FALSE(hud->allowWeaponButton);
}

}  // namespace
}  // namespace Game
