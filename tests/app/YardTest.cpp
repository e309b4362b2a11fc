#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/yard/Yard.h"
#include "platform/core/EngineLog.h"
#include "platform/physics/Ragdoll.h"
#include "tests/support/TestApp.h"

using namespace platform;
using namespace std::chrono_literals;

/// The yard's scene as it ships, played with the keyboard.
class YardTest : public testing::Test {
protected:
    YardTest() {
        std::filesystem::path folder = "assets";
        for (auto name : {"scenes/Yard.scene", "Yard/Block.template", "Yard/Crate.template",
                          "Yard/Cone.template", "Yard/Doll.template", "models/taxi.glb", "models/hero.glb",
                          "models/man.glb", "models/cone.glb", "models/clips.glb", "animation/person.json"}) {
            Resources::Current().Provide(std::filesystem::path(name).replace_extension(),
                                         Files::ReadText(folder / name));
        }
        RegisterYardTypes(TypeRegistry::Instance());
        EXPECT_TRUE(app.Start("Yard"));
        app.Advance(2s);
    }
    ~YardTest() override { EXPECT_EQ(log.Texts(LogLevel::Error), std::vector<std::string>{}); }

    static SceneObject& Named(const char* name) { return *World::Current().FindByName(name); }
    static void Hold(Key key) { Input::Current().Press(key); }

    TestApp app;
    LogCapture log;
};

TEST_F(YardTest, TheCarStandsOnItsWheelsAndDrives) {
    EXPECT_NEAR(Named("Taxi").Position().y, 0, 0.03f);
    EXPECT_NEAR(Named("wheel_fl").Position().y, 0.37f, 0.02f);
    Hold(Key::Up);
    app.Advance(2s);
    EXPECT_GT(Named("Taxi").Position().z, -14);
}

TEST_F(YardTest, TheWalkerClimbsTheStairs) {
    Input::Current().Tap(Key::Tab);
    Hold(Key::Up);
    app.Advance(3.5s);
    EXPECT_NEAR(Named("Hero").Position().y, 1.6f, 0.05f);
}

TEST_F(YardTest, DollsFallDownTheStairsAndStandAgain) {
    auto doll = Named("Doll").Find<Ragdoll>();
    auto hips = doll->Owner().FindChild("hips");
    auto before = hips->Position();
    Input::Current().Tap(Key::Enter);
    app.Advance(8s);
    EXPECT_LT(hips->Position().y, 1.5f);
    EXPECT_TRUE(doll->IsSlowerThan(0.5f));
    Input::Current().Tap(Key::Enter);
    app.Advance(1s);
    EXPECT_LT((hips->Position() - before).Length(), 0.05f);
}
