#include <fstream>

#include "platform/canvas/Rectangle.h"
#include "platform/elements/Panel.h"
#include "sdk/core/BackKeyHold.h"
#include "sdk/tester/TesterGUIDocumentHandler.h"
#include "sdk/util/Application.h"
#include "tests/sdk/tester/OverlayFixture.h"

using namespace Veltrane;
using namespace Veltrane::TesterGUI;
using testing::Contains;
using testing::ContainsRegex;
using testing::HasSubstr;
using testing::Not;

namespace {

class BrokenSection : public ITesterGUIFoldout {
public:
    std::string Name() const override { return "Broken"; }
    void FillContent(IElementFactory& factory) override {
        factory.Add(factory.GetLabel("Half"));
        throw std::runtime_error("no more");
    }
};

class UnmadeSection : public ITesterGUIFoldout {
public:
    UnmadeSection() { throw std::runtime_error("not this time"); }
    std::string Name() const override { return "Unmade"; }
    void FillContent(IElementFactory&) override {}
};

class OverlayTest : public OverlayFixture {
protected:
    OverlayTest() {
        TypeRegistry::Instance().Add<UnmadeSection, ITesterGUIFoldout>("Veltrane.TesterGUI.UnmadeSection");
        TypeRegistry::Instance().Add<BrokenSection, ITesterGUIFoldout>("Veltrane.TesterGUI.BrokenSection");
    }

    /// Drags a finger along these points, given as shares of the screen from the upper left corner.
    void Stroke(std::initializer_list<Vector2> way) {
        auto& input = Input::Current();
        auto screen = Screen::Current().Size();
        auto at = [&](Vector2 share) { return Vector2{share.x * screen.x, (1 - share.y) * screen.y}; };
        input.PointerDown(at(*way.begin()));
        Pass(1);
        for (auto share : way) {
            input.PointerMove(at(share) + Vector2{1, 0});
            Pass(1);
        }
        input.PointerUp(at(*(way.end() - 1)));
        Pass(1);
    }
};

TEST_F(OverlayTest, OpensByTheGestureAndClosesWithTheBackKeyAlone) {
    Screen::Current().Resize(900, 1600);  // the corners of the gesture move with the screen's size
    Stroke({{0.1f, 0.1f}, {0.9f, 0.1f}, {0.1f, 0.9f}, {0.9f, 0.9f}, {0.1f, 0.1f}});
    EXPECT_FALSE(Overlay().IsVisible()) << "another order";
    Stroke({{0.1f, 0.1f}, {0.9f, 0.1f}});
    Stroke({{0.9f, 0.9f}, {0.1f, 0.9f}, {0.1f, 0.1f}});
    EXPECT_FALSE(Overlay().IsVisible()) << "the finger was lifted";
    Stroke(
        {{0.1f, 0.1f}, {0.15f, 0.1f}, {0.5f, 0.5f}, {0.9f, 0.1f}, {0.9f, 0.9f}, {0.1f, 0.9f}, {0.1f, 0.1f}});
    ASSERT_TRUE(Overlay().IsVisible()) << testing::PrintToString(log.Texts(LogLevel::Error));
    EXPECT_EQ(Storage::Current().GetInt("TesterGUIVisibilityKey"), 1);
    EXPECT_TRUE(UI::BackKeyHolds.Any()) << "windows must not hear of the back key";
    EXPECT_THAT(log.Texts(LogLevel::Error), Contains(HasSubstr("content for Broken: no more")));

    Input::Current().Tap(Key::Back);
    Pass(2);
    EXPECT_FALSE(Overlay().IsVisible());
    EXPECT_FALSE(UI::BackKeyHolds.Any());
    EXPECT_EQ(Storage::Current().GetInt("TesterGUIVisibilityKey"), 0);
    EXPECT_THAT(log.Texts(LogLevel::Error), Not(Contains(HasSubstr("An event was not handled"))));
}

TEST_F(OverlayTest, PlayersCantOpenItWhereTheConfigurationForbidsIt) {
    for (auto isForbidden : {false, true}) {
        std::string word = isForbidden ? "true" : "false";
        assets.Provide("Core/config", R"({ "TesterGUIConfigNode": { "generalConfiguration":
            { "disableTesterGUI": )" + word +
                                          R"(, "showOnStartup": )" + word + " } } }");
        Start();
        EXPECT_FALSE(Overlay().IsVisible());
        Stroke({{0.1f, 0.1f}, {0.9f, 0.1f}, {0.9f, 0.9f}, {0.1f, 0.9f}, {0.1f, 0.1f}});
        EXPECT_EQ(Overlay().IsVisible(), !isForbidden);
        Overlay().Hide();
    }
}

TEST_F(OverlayTest, TheConfigurationChoosesItsSections) {
    assets.Provide("Core/config",
                   R"({ "TesterGUIConfigNode": { "enabledStatusConfiguration": { "foldoutStatus": [
        { "foldoutName": "TimeFoldout", "enabled": false },
        { "foldoutName": "BasicInspectorFoldout", "enabled": true } ] } } })");
    Start();
    Overlay().Show();
    std::vector<std::string> names;
    for (auto& section : Overlay().Sections()) names.push_back(section->Name());
    EXPECT_THAT(names, Contains("Basic Inspector"));
    EXPECT_THAT(names, Contains("Cleanup"));
    EXPECT_THAT(names, Not(Contains("Time")));
    EXPECT_THAT(names, Not(Contains("Custom Params"))) << "only there when it is asked for";
}

TEST_F(OverlayTest, TheBackKeyClosesAnOpenListFirst) {
    Overlay().Show();
    auto panel = World::Current().FindAny<platform::Elements::Panel>();
    auto choice = std::make_shared<DropDown>("", std::vector<std::string>{"default", "offline"});
    panel->Show(choice, panel->Owner());
    panel->ShowChoices(*choice);
    Input::Current().Tap(Key::Back);
    Pass(2);
    EXPECT_FALSE(panel->HideChoices());
    ASSERT_TRUE(Overlay().IsVisible());
    Input::Current().Tap(Key::Back);
    Pass(2);
    EXPECT_FALSE(Overlay().IsVisible());
}

/// Advertisements and other pages lie above the overlay, whichever of them opened first.
TEST_F(OverlayTest, TheBackKeyClosesOpenPagesFirst) {
    for (auto isOverlayFirst : {true, false}) {
        if (isOverlayFirst) Overlay().Show();
        Pass(2);
        std::vector<SceneObject*> pages;
        for (auto name : {"Advertisement", "Question about it"}) {
            pages.push_back(World::Current().CreateInactive(name));
            pages.back()->Add<EventSystem>()->takesOver = true;
            pages.back()->SetActive(true);
        }
        ScopedConnection closes = Core::BehaviourHost->FrameUpdate().Add([&pages] {
            if (pages.empty() || !Input::Current().WentDown(Key::Back)) return;
            pages.back()->SetActive(false);
            pages.back()->Destroy();
            pages.pop_back();
        });
        Pass(2);
        Overlay().Show();
        EXPECT_TRUE(UI::IsPageOpen());
        while (!pages.empty()) {
            EXPECT_EQ(EventSystem::Current(), pages.back()->Find<EventSystem>());
            Pass(2);
            Input::Current().Tap(Key::Back);
            Pass(2);
            ASSERT_TRUE(Overlay().IsVisible());
        }
        EXPECT_TRUE(UI::IsGameCovered() && !UI::IsPageOpen());
        Input::Current().Tap(Key::Back);
        Pass(2);
        EXPECT_FALSE(Overlay().IsVisible());
    }
}

TEST_F(OverlayTest, TakesTouchesFromTheSceneWhileItIsOpen) {
    auto scene = World::Current().Create("Events")->Add<EventSystem>();
    Pass(1);
    Overlay().Show();
    auto own = EventSystem::Current();
    EXPECT_NE(own, scene);
    World::Current().Create("Events of another scene")->Add<EventSystem>();
    EXPECT_EQ(EventSystem::Current(), own);
    Overlay().Hide();
    EXPECT_EQ(EventSystem::Current(), scene);
}

TEST_F(OverlayTest, OutlivesTheSceneThatBroughtIt) {
    auto& world = World::Current();
    auto scene = world.CreateScene("Level");
    world.SetActiveScene(scene);
    auto room = world.Create("Room");
    auto brought = world.Create("Overlay", room)->Add<TesterGUIDocumentHandler>();
    Pass(1);
    Overlay().Show();
    EXPECT_EQ(&TesterGUIDocumentHandler::Instance(), brought);
    world.SetActiveScene(world.KeptScene());
    world.Unload(scene);
    Pass(3);
    EXPECT_TRUE(Overlay().IsVisible());
    EXPECT_TRUE(TesterGUIDocumentHandler::IsDocumentVisible());

    brought->Owner().Destroy();  // as game code might do by mistake
    Pass(2);
    EXPECT_FALSE(Overlay().IsVisible());
    EXPECT_FALSE(UI::BackKeyHolds.Any());
    Overlay().Show();
    EXPECT_TRUE(TesterGUIDocumentHandler::IsDocumentVisible());
}

TEST_F(OverlayTest, ARestartOfTheSdkTakesTheGraphAndEndsTheRecording) {
    Overlay().ShowFPSCounter();
    Overlay().Console().StartRecordingLog(false);
    Pass(1);
    EXPECT_TRUE(World::Current().FindByName("Frame times"));
    Core::Deinitialize();
    Pass(1);
    EXPECT_FALSE(World::Current().FindByName("Frame times"));
    std::ifstream file(Host::Application::PersistentDataPath() + "/Partial 24-01-01 00-00-00.log");
    std::string text{std::istreambuf_iterator<char>(file), {}};
    EXPECT_TRUE(text.ends_with("Log closed normally\n")) << text;
    Core::Initialize();
    Pass(1);
}

TEST_F(OverlayTest, TheStatusFadesNoLongerThanThePanelIsBound) {
    Overlay().Show();
    Overlay().DisplayStatus("Loading");
    World::Current().FindByName("TesterGUI")->Destroy();  // destroyed only when the frame ends
    Overlay().Hide();
    Pass(2);
    Overlay().Show();
    Pass(2);
    EXPECT_TRUE(Overlay().IsVisible());
}

TEST_F(OverlayTest, ARestartOfTheSdkClosesItAndOpensItAgain) {
    Overlay().Show();
    Pass(2);
    Core::Deinitialize([] { Core::Initialize(); });
    Pass(5);
    ASSERT_TRUE(Core::GetService<TesterGUIService>());
    EXPECT_TRUE(Overlay().IsVisible()) << "it was left open";
    Overlay().Hide();
    Pass(2);
    Core::Deinitialize([] { Core::Initialize(); });
    Pass(5);
    EXPECT_FALSE(Overlay().IsVisible());
}

TEST_F(OverlayTest, MakesBodiesOnlyForWhatCanBeSeen) {
    Overlay().Show();
    Pass(2);
    auto countObjects = [] { return World::Current().FindAll<Rectangle>(true).size(); };
    for (int i = 0; i < 3000; ++i) EngineLog::Info("Message " + std::to_string(i));
    Pass(2);
    auto& list = Overlay().Console().ListView();
    EXPECT_LT(list.Rows().size(), 40u);
    EXPECT_THAT(list.Rows().back()->Text(), HasSubstr("Message 2999"));
    auto before = countObjects();
    for (int i = 0; i < 500; ++i) EngineLog::Info("More " + std::to_string(i));
    Pass(2);
    EXPECT_EQ(countObjects(), before);
    Overlay().Hide();
    Pass(2);
    EXPECT_EQ(World::Current().FindAll<Rectangle>(true).size(), 0u) << "closed, it costs nothing";
}

/// The console forgets a hundred at a time.
TEST_F(OverlayTest, WhoReadsOldMessagesIsNotDisturbedByNewOnes) {
    Overlay().Show();
    auto& console = Overlay().Console();
    console.autoScroll = false;
    auto log = [](int from, int to) {
        for (; from < to; ++from) EngineLog::Info("Message " + std::to_string(from));
    };
    log(0, 3000);
    Pass(2);
    Input::Current().PointerMove({300, 300});
    for (int i = 0; i < 60; ++i) {
        Input::Current().Scroll({0, -1});
        Pass(1);
    }
    auto read = console.ListView().Rows().front()->Text();
    ASSERT_THAT(read, ContainsRegex("Message [2-9][0-9][0-9]$")) << "far from both ends";
    log(3000, 3150);
    Pass(2);
    EXPECT_EQ(console.ListView().Rows().front()->Text(), read);
}

/// Somebody who presses and drags everywhere, while messages come in.
TEST_F(OverlayTest, SurvivesRandomFingers) {
    Random random(7);
    auto& input = Input::Current();
    auto screen = Screen::Current().Size();
    for (int i = 0; i < 400; ++i) {
        if (!Overlay().IsVisible()) Overlay().Show();
        EngineLog::Warning("Message " + std::to_string(i));
        // Right of the console are most controls; the sections below "C…" hold what ends the program.
        Vector2 from{random.Range(0.0f, screen.x), random.Range(0.0f, screen.y)};
        input.PointerDown(from);
        Pass(1);
        if (i % 3 == 0)
            input.PointerMove(from + Vector2{random.Range(-90.0f, 90.0f), random.Range(-200.0f, 200.0f)});
        Pass(1);
        input.PointerUp(from);
        Pass(1);
        if (i % 7 == 0) input.Type("error");
        if (i % 50 == 0) Core::Deinitialize([] { Core::Initialize(); });
        Pass(1);
        ASSERT_TRUE(Core::GetService<TesterGUIService>());
    }
}

}  // namespace
