#include "platform/device/Screen.h"
#include "sdk/config/ConfigTools.h"
#include "sdk/ui/SafeAreaStretch.h"
#include "tests/sdk/ui/UITest.h"

namespace Veltrane::UI {
namespace {

class CanvasHierarchyTest : public UITest {
protected:
    CanvasHierarchyTest() {
        Start(R"({ "UI": { "useCanvasHierarchy": true, "alternativeCanvases": [ { "name": "hud" } ] } })");
    }
    /// Which canvases stand in which order, and what is on them.
    std::string Layout() {
        std::vector<std::pair<int, std::string>> found;
        for (auto window : ui->GetWindows()) {
            if (!window->IsVisible()) continue;
            auto place = window->Canvas()->Order() * 100 + window->Owner().PlaceAmongSiblings();
            found.emplace_back(place, std::to_string(window->Canvas()->Order()) + ":" + window->key + " ");
        }
        std::sort(found.begin(), found.end());
        std::string layout;
        for (auto& [place, text] : found) layout += text;
        return layout;
    }
};

TEST_F(CanvasHierarchyTest, SplitsAndJoinsRunsOfWindows) {
    auto& a = Make<FreeWindow>("A");
    auto& b = Make<FreeWindow>("B");
    auto& between = Make<FreeWindow>("Between");
    between.alternativeCanvas = "hud";
    a.ShowWithoutTransition();
    b.ShowWithoutTransition();
    EXPECT_EQ(Layout(), "0:A 0:B ");
    between.ShowWithoutTransition();
    EXPECT_EQ(Layout(), "0:A 0:B 10:Between ");
    PointerEvent click;
    a.OnPointerClick(click);  // comes to the front, over the other canvas
    EXPECT_EQ(Layout(), "0:B 10:Between 20:A ");
    between.HideWithoutTransition();
    EXPECT_EQ(Layout(), "0:B 0:A ");
}

TEST_F(CanvasHierarchyTest, StandsWhereTheConfigurationSays) {
    Start(R"({ "UI": { "instantiateAtPosition": { "x": 1, "y": 2, "z": 3 } } })");
    auto top = &Make<HudWindow>("A").Owner();
    while (top->Parent()) top = top->Parent();
    EXPECT_EQ(top->Position(), (Vector3{1, 2, 3}));
}

TEST_F(CanvasHierarchyTest, OutlivesAPatchOfItsConfiguration) {
    auto& window = Make<HudWindow>("A");
    window.alternativeCanvas = "hud";
    ConfigTools::ApplyPatch(R"({ "UI": { "alternativeCanvases": [ { "name": "hud" }, { "name": "b" },
        { "name": "c" }, { "name": "d" }, { "name": "e" }, { "name": "f" }, { "name": "g" } ] } })");
    Screen::Current().Resize(1000, 500);
    window.Show();
    Finish();
    EXPECT_EQ(Layout(), "0:A ");
    EXPECT_NEAR(window.Canvas()->PixelsPerUnit(), 500 / 1080.0f, 0.001f);
}

TEST_F(CanvasHierarchyTest, ABackgroundCoversTheScreenAlsoAfterAResize) {
    auto& window = Make<HudWindow>("A");
    Rectangle::Of(window.Owner()).FillParent();
    auto background = World::Current().Create("Background", &window.Owner());
    background->Add<SafeAreaStretch>();
    window.ShowWithoutTransition();
    Screen::Current().Resize(2400, 1080);  // so wide that the window leaves both sides free
    auto screen = Rectangle::Of(window.Canvas()->Owner()).Size();
    EXPECT_LT(Rectangle::Of(window.Owner()).Size().x, screen.x);
    EXPECT_GE(Rectangle::Of(*background).Size().x, screen.x);
}

TEST_F(CanvasHierarchyTest, AnUnknownCanvasMeansTheMainOne) {
    auto& window = Make<HudWindow>("A");
    window.alternativeCanvas = "nowhere";
    window.Show();
    Finish();
    EXPECT_EQ(Layout(), "0:A ");
    EXPECT_TRUE(
        log.Has(LogLevel::Warning, "The canvas nowhere can't be found. Make sure it is defined in config."));
}

}  // namespace
}  // namespace Veltrane::UI
