#include <gmock/gmock.h>

#include "platform/canvas/Canvas.h"
#include "platform/core/EngineLog.h"
#include "platform/render/Camera.h"
#include "platform/render/MeshView.h"
#include "platform/render/Scenery.h"
#include "tests/support/TestApp.h"

using namespace std::chrono_literals;
using testing::ElementsAre;

namespace platform {
namespace {

std::vector<std::string> heard;

class Witness : public Component {
public:
    void OnCreate() override { heard.push_back("created"); }
    void OnStart() override { heard.push_back("started"); }
    void OnApplicationPause(bool isPaused) override { heard.push_back(isPaused ? "paused" : "resumed"); }
    void OnApplicationQuit() override { heard.push_back("quit"); }
};

class AppTest : public testing::Test {
protected:
    AppTest() {
        heard.clear();
        AddComponent<Witness>(TypeRegistry::Instance(), "Test.Witness");
    }
    static void ProvideScene() {
        Resources::Current().Provide(
            "scenes/First", R"({ "objects": [{ "name": "W", "components": [{ "Test.Witness": {} }] }] })");
    }
};

TEST_F(AppTest, RaisesItsHooksAroundTheFirstScene) {
    TestApp app;
    ProvideScene();
    app.ProgramLoaded.Add([] { heard.push_back("loaded"); });
    app.BeforeFirstScene.Add([] { heard.push_back("before"); });
    app.AfterFirstScene.Add([] { heard.push_back("after"); });
    EXPECT_TRUE(app.Start("First"));
    app.Advance(0s);
    EXPECT_THAT(heard, ElementsAre("loaded", "before", "created", "after", "started"));
}

TEST_F(AppTest, GoesOnWhenAHookFails) {
    LogCapture log;
    TestApp app;
    ProvideScene();
    app.BeforeFirstScene.Add([] { throw std::runtime_error("no"); });
    app.BeforeFirstScene.Add([] { heard.push_back("next"); });
    EXPECT_TRUE(app.Start("First"));
    EXPECT_THAT(heard, ElementsAre("next", "created"));
    EXPECT_TRUE(log.Has(LogLevel::Error, "Error before the first scene: no"));
    EXPECT_FALSE(app.Start("Nowhere"));
}

TEST_F(AppTest, WhoTurnsToAnotherProgramLetsGoOfEverything) {
    TestApp app;
    auto& input = Input::Current();
    input.Press(Key::W);
    input.PointerDown({10, 10}, 1);
    app.Advance(20ms);
    input.PointerDown({20, 10}, 2);  // no frame has run since this press
    app.NotifyFocus(false);
    app.Advance(60ms);
    EXPECT_FALSE(input.IsDown(Key::W));
    EXPECT_TRUE(input.Pointers().empty());
}

TEST_F(AppTest, TellsItsEndOnceWhileEverythingIsStillThere) {
    TestFolder folder;
    {
        TestApp app(folder);
        ProvideScene();
        app.Start("First");
        Device::Current().Quitting.Add([] { Storage::Current().SetInt("visits", 3); });
        app.Quit();
        app.Advance(0s);
        EXPECT_THAT(heard, ElementsAre("created", "started", "quit"));
    }
    EXPECT_THAT(heard, ElementsAre("created", "started", "quit"));
    TestApp restarted(folder);
    EXPECT_EQ(Storage::Current().GetInt("visits"), 3);
}

TEST_F(AppTest, SavesWhatAPauseChangedForItMayBeTheLastMoment) {
    TestFolder folder;
    TestApp app(folder);
    Device::Current().PauseChanged.Add([](bool) { Storage::Current().SetInt("visits", 3); });
    app.NotifyPause(true);
    TestApp afterKill(folder);  // the first application was never ended properly
    EXPECT_EQ(Storage::Current().GetInt("visits"), 3);
}

TEST_F(AppTest, SoundsWaitForTheEndOfAPause) {
    TestApp app;
    Sound sound;
    sound.clip = std::make_shared<Clip>(std::vector<int16_t>(3000), 1, 1000);
    sound.Play();
    app.NotifyPause(true);
    app.Time().Advance(10s);  // no frame runs in the meantime
    app.NotifyPause(false);
    app.Advance(1s);
    EXPECT_FLOAT_EQ(sound.Time(), 1);
}

Task<> NoteItsEnd() {
    try {
        co_await Delay(1000);
    } catch (const TaskCancelled&) {
        Storage::Current().SetString("task", "cancelled");
    }
}

TEST_F(AppTest, CancelsItsTasksWhileTheyCanStillSave) {
    TestFolder folder;
    {
        TestApp app(folder);
        NoteItsEnd().Detach();
    }
    TestApp restarted(folder);
    EXPECT_EQ(Storage::Current().GetString("task"), "cancelled");
}

TEST_F(AppTest, OneMayEndAfterTheNextHasBegun) {
    auto app = std::make_unique<TestApp>();
    auto fill = [] {
        auto object = World::Current().Create("Everything");
        object->Add<MeshView>();
        object->Add<Camera>();
        object->Add<Canvas>();
        object->Add<EventSystem>();
    };
    fill();
    app->Advance(0s);
    app = std::make_unique<TestApp>();
    EXPECT_TRUE(Scenery::Current().Meshes().empty());
    fill();
    app->Advance(0s);
    EXPECT_EQ(Scenery::Current().Meshes().size(), 1u);
    EXPECT_TRUE(EventSystem::Current());
}

TEST_F(AppTest, AdvancesInFramesOfTwentyMilliseconds) {
    TestApp app;
    app.Advance(50ms);
    EXPECT_EQ(Clock::Current().Frame(), 3u);
    EXPECT_DOUBLE_EQ(Clock::Current().RealTime(), 0.05);
    app.Advance(0s);
    EXPECT_EQ(Clock::Current().Frame(), 4u);
}

}  // namespace
}  // namespace platform
