#include "platform/canvas/Button.h"
#include "platform/canvas/Canvases.h"
#include "sdk/ui/CoverPage.h"
#include "tests/app/AppFixture.h"

using namespace platform;
using namespace std::chrono_literals;
using Veltrane::UI::CoverPage;

namespace {

/// A page over a question that the back key would close.
class CoverPageTest : public AppFixture {
protected:
    CoverPageTest() {
        app.Start("Waiting");
        app.Advance(1s);
        Core::UI->ShowWindow("MessageDialog");
        app.Advance(1s);
        page = CoverPage::Open("UI/Ads/FullScreen");
    }

    Ref<CoverPage> page;
};

TEST_F(CoverPageTest, TheGameStandsStillAndSilentBehindItUntilItIsClosed) {
    ASSERT_TRUE(page);
    EXPECT_EQ(Clock::Current().Scale(), 0);
    EXPECT_TRUE(Audio::Current().silence.Any());
    World::Current().Load("Workbench/Menus");  // as a game does that goes on to another scene
    app.Advance(1s);
    ASSERT_TRUE(page);
    EXPECT_EQ(Clock::Current().Scale(), 0);
    page->Close();
    EXPECT_EQ(Clock::Current().Scale(), 1);
    EXPECT_FALSE(Audio::Current().silence.Any());
}

TEST_F(CoverPageTest, TouchesAndTheBackKeyReachOnlyThePage) {
    int clicks = 0, backs = 0;
    page->At<Button>("Game/Play").Clicked.Add([&] { ++clicks; });
    page->BackPressed.Add([&] { ++backs; });
    for (auto other : World::Current().FindAll<EventSystem>()) {  // as games do while a video runs
        if (!other->takesOver) other->SetEnabled(false);
    }
    auto before = Visible();
    Touch(page->At<Button>("Game/Play").Owner());
    Input::Current().Tap(Key::Back);
    app.Advance(1s);
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(backs, 1);
    EXPECT_EQ(Visible(), before);
}

TEST_F(CoverPageTest, TheBackKeyClosesOnePageAtATime) {
    auto above = CoverPage::Open("UI/Ads/FullScreen");
    for (auto each : {page, above}) each->BackPressed.Add(each.Get(), &CoverPage::Close);
    Input::Current().Tap(Key::Back);
    app.Advance(100ms);
    EXPECT_FALSE(above);
    ASSERT_TRUE(page);
    Input::Current().Tap(Key::Back);
    app.Advance(100ms);
    EXPECT_FALSE(page);
}

TEST_F(CoverPageTest, AClosedPageHearsNothingMore) {
    int calls = 0;
    page->At<Button>("Game/Play").Clicked.Add([&] { ++calls; });
    page->BackPressed.Add([&] { ++calls; });
    auto& button = page->At<Button>("Game/Play");
    page->Close();
    EXPECT_FALSE(Veltrane::UI::IsGameCovered());
    Input::Current().Tap(Key::Back);
    Touch(button.Owner());
    EXPECT_EQ(calls, 0);
    EXPECT_FALSE(page);
}

}  // namespace
