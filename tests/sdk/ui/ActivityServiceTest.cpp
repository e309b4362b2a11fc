#include "platform/input/Input.h"
#include "sdk/ui/ActivityService.h"
#include "sdk/ui/PredefinedWindows.h"
#include "tests/sdk/ui/UITest.h"

namespace Veltrane::UI {
namespace {

class ActivityServiceTest : public UITest {
protected:
    std::function<void(bool)> Note(const std::string& what) {
        return [this, what](bool result) { events.push_back(what + (result ? " yes" : " no")); };
    }
    std::vector<std::string> events;
    IActivityService& activity = *Core::Activity;
};

TEST_F(ActivityServiceTest, CountsItsUsers) {
    auto& overlay = Make<ActivityWindow>("Activity");
    activity.Enter(Note("first"));
    activity.Enter(Note("second"));
    EXPECT_TRUE(events.empty());
    Finish();
    activity.Enter(Note("third"));
    EXPECT_EQ(events, (std::vector<std::string>{"first yes", "second yes", "third yes"}));
    activity.Exit(Note("out"));
    activity.Exit();
    Finish();
    EXPECT_TRUE(overlay.IsVisible());
    EXPECT_EQ(events.size(), 3u);
    activity.Exit();
    Finish();
    EXPECT_TRUE(overlay.IsHidden());
    EXPECT_EQ(events.back(), "out yes");
    activity.Exit(Note("once more"));
    EXPECT_EQ(events.back(), "once more no");
}

TEST_F(ActivityServiceTest, WorksWithoutAnOverlay) {
    activity.Enter(Note("in"));
    activity.Exit(Note("out"));
    EXPECT_EQ(events, (std::vector<std::string>{"in yes", "out yes"}));
}

TEST_F(ActivityServiceTest, AnOverlayHiddenLateComesBackForTheNextUser) {
    auto& overlay = Make<ActivityWindow>("Activity");
    auto& busy = Make<StandardWindow>("Busy");
    activity.Enter();
    Finish();
    busy.Show();
    activity.Exit();  // waits behind the other window
    EXPECT_TRUE(overlay.IsVisible());
    activity.Enter();
    Finish();
    EXPECT_TRUE(overlay.IsVisible() && overlay.IsEnabled());
    EXPECT_TRUE(busy.IsDisabled());
}

TEST_F(ActivityServiceTest, TheBackKeyStopsAtTheOverlay) {
    auto& window = Make<StandardWindow>("A");
    auto& overlay = Make<ActivityWindow>("Activity");
    window.Show();
    activity.Enter();
    Finish();
    platform::Input::Current().Tap(Key::Back);
    Finish();
    EXPECT_TRUE(window.IsVisible() && overlay.IsVisible());
    activity.Exit();
    Finish();
    platform::Input::Current().Tap(Key::Back);
    Finish();
    EXPECT_TRUE(window.IsHidden());
}

}  // namespace
}  // namespace Veltrane::UI
