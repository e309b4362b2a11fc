#include "game/monetisation/ApplicationPauseHelper.h"
#include "game/monetisation/LocalNotificationBinding.h"
#include "platform/device/Notifications.h"
#include "tests/game/GameTest.h"

namespace Game {
namespace {

class NotificationsTest : public GameTest {
protected:
    NotificationsTest() {
        World::Current().Create("Pauses")->Add<ApplicationPauseHelper>();
        calls = World::Current().Create("Calls")->Add<LocalNotificationBinding>();
        app.Advance(20ms);
    }
    const std::vector<Notification>& Leave() {
        app.NotifyFocus(false);
        app.NotifyPause(true);
        return Notifications::Current().Scheduled();
    }
    void Return() {
        app.NotifyPause(false);
        app.NotifyFocus(true);
    }
    Ref<LocalNotificationBinding> calls;
};

TEST_F(NotificationsTest, CallBackADayLaterWhoDidNotComeByHimself) {
    Device::Current().program.isDevelopmentBuild = false;
    calls->notificationKeysText = {"notification_msg_1"};
    EXPECT_TRUE(Leave().empty()) << "half a second after the start";
    Return();
    app.Advance(1s);
    ASSERT_EQ(Leave().size(), 1u);
    auto& call = Notifications::Current().Scheduled()[0];
    EXPECT_EQ(call.at.ticks - Clock::Current().Now().ticks, Ticks(24h));
    EXPECT_EQ(call.channel, Notifications::Current().Channels().at(0).id);
    app.Advance(10s);
    Return();
    EXPECT_TRUE(Notifications::Current().Scheduled().empty());

    Device::Current().program.isDevelopmentBuild = true;
    ASSERT_EQ(Leave().size(), 1u);
    EXPECT_EQ(Leave()[0].at.ticks - Clock::Current().Now().ticks, Ticks(1min));
}

TEST_F(NotificationsTest, SayNothingWithoutAText) {
    app.Advance(1s);
    EXPECT_TRUE(Leave().empty());
}

}  // namespace
}  // namespace Game
