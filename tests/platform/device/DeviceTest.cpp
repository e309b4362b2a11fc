#include <cstdlib>
#include <gtest/gtest.h>
#include <map>

#include "platform/device/Device.h"
#include "platform/device/Screen.h"

namespace platform {
namespace {

TEST(DeviceTest, ReadsLanguageAndRegionFromTheLocale) {
    struct Case {
        std::map<std::string, std::string> environment;
        std::string language, region;
    };
    const Case cases[] = {
        {{{"LANG", "de_AT.UTF-8@euro"}}, "de", "AT"},
        {{{"LANG", "de_AT"}, {"LC_MESSAGES", "ar_EG.UTF-8"}}, "ar", "EG"},
        {{{"LANG", "de_AT"}, {"LC_MESSAGES", "ar_EG"}, {"LC_ALL", "he_IL"}}, "he", "IL"},
        {{{"LANG", "fil"}}, "fil", "US"},
        {{{"LANG", "C.UTF-8"}}, "en", "US"},
        {{{"LANG", "POSIX"}}, "en", "US"},
        {{{"LANG", "../../x_y/"}}, "en", "US"},
        {{}, "en", "US"},
    };
    for (auto& [environment, language, region] : cases) {
        for (auto name : {"LANG", "LC_MESSAGES", "LC_ALL"}) unsetenv(name);
        for (auto& [name, value] : environment) setenv(name.c_str(), value.c_str(), 1);
        auto facts = Device::ReadFacts("com.example.game");
        EXPECT_EQ(facts.language, language);
        EXPECT_EQ(facts.region, region);
    }
}

TEST(ScreenTest, TellsOnlyRealChanges) {
    Screen screen(800, 600);
    int changes = 0;
    screen.Changed.Add([&] { ++changes; });
    screen.Resize(800, 600);
    EXPECT_EQ(changes, 0);
    screen.Resize(600, 800);
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(screen.CurrentOrientation(), Orientation::Portrait);
    EXPECT_EQ(screen.SafeArea(), (Rect{0, 0, 600, 800}));
    screen.Resize(600, 800, {0, 20, 600, 760});
    EXPECT_EQ(changes, 2);
    EXPECT_EQ(screen.SafeArea().y, 20);
}

TEST(DeviceTest, OpensNothingButWebPages) {
    Device device({}, {});
    std::vector<std::string> opened;
    device.OpeningWebAddress.Add([&](const std::string& address) { opened.push_back(address); });
    for (auto address : {"https://a.example/b?c", "HTTP://a.example", "file:///etc/passwd", "javascript:x",
                         "http:", "", " https://a.example"}) {
        device.OpenWebAddress(address);
    }
    EXPECT_EQ(opened, (std::vector<std::string>{"https://a.example/b?c", "HTTP://a.example"}));
}

}  // namespace
}  // namespace platform
