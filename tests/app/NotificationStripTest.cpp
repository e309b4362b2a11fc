#include <gtest/gtest.h>

#include "app/ConnectGame.h"
#include "platform/device/Notifications.h"
#include "platform/scene/World.h"
#include "sdk/core/Core.h"
#include "sdk/vendors/NotificationStrip.h"
#include "sdk/vendors/Vendors.h"
#include "tests/app/ProvideAssets.h"
#include "tests/support/TestApp.h"

using namespace platform;
using namespace std::chrono_literals;

TEST(NotificationStripTest, IsThereFromItsTimeUntilThePlayerIsBack) {
    Veltrane::Vendors vendors;
    TestApp app;
    ProvideAssets();
    Core::Reset();
    ConnectGame(app);
    Veltrane::NotificationStrip strip;
    auto isSeen = [] { return World::Current().FindByName("Notification") != nullptr; };
    auto schedule = [] {
        auto at = DateTime{Clock::Current().Now().ticks + 20s};
        Notifications::Current().Schedule({"", "Title", "Text", "", at});
    };
    schedule();
    app.Advance(19s);
    EXPECT_FALSE(isSeen());
    app.Advance(2s);
    EXPECT_TRUE(isSeen());
    Notifications::Current().CancelAll();
    app.Advance(1s);
    EXPECT_FALSE(isSeen());
    schedule();
    Notifications::Current().CancelAll();
    app.Advance(30s);
    EXPECT_FALSE(isSeen());
}
