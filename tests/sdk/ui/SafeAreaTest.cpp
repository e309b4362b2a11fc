#include <gtest/gtest.h>

#include "platform/device/Device.h"
#include "platform/device/Screen.h"
#include "sdk/ui/SafeArea.h"
#include "tests/support/TestApp.h"

namespace Veltrane::UI {
namespace {

struct Case {
    const char* name;
    SafeAreaMode mode;
    Vector2 screen;
    Rect safe;  ///< if empty, the whole screen is safe
    SafeAreaFit expected;
};

class SafeAreaTest : public ::testing::TestWithParam<Case> {
protected:
    TestApp app;
    UIConfigNode config;
};

void ExpectNear(Vector2 actual, Vector2 expected, const char* what) {
    EXPECT_NEAR(actual.x, expected.x, 0.05f) << what;
    EXPECT_NEAR(actual.y, expected.y, 0.05f) << what;
}

TEST_P(SafeAreaTest, FitsTheCanvas) {
    auto& given = GetParam();
    auto safe = given.safe.width > 0 ? given.safe : Rect{0, 0, given.screen.x, given.screen.y};
    Screen::Current().Resize(int(given.screen.x), int(given.screen.y), safe);
    config.safeAreaMode = given.mode;
    auto fit = CalculateSafeArea("", config);
    EXPECT_EQ(fit.isShrunk, given.expected.isShrunk);
    ExpectNear(fit.scalerPadding, given.expected.scalerPadding, "scaler padding");
    ExpectNear(fit.horizontal, given.expected.horizontal, "horizontal");
    ExpectNear(fit.vertical, given.expected.vertical, "vertical");
    ExpectNear(fit.referenceResolution, given.expected.referenceResolution, "reference");
    EXPECT_EQ(fit.matchWidthOrHeight, given.expected.matchWidthOrHeight);
}

constexpr Rect Everything{};
INSTANTIATE_TEST_SUITE_P(Screens, SafeAreaTest,
                         ::testing::Values(Case{"DesignSize",
                                                SafeAreaMode::CanvasConfiguration,
                                                {1920, 1080},
                                                Everything,
                                                {false, {}, {}, {}, {1920, 1080}, 1}},
                                           Case{"LongPhoneInLandscape",
                                                SafeAreaMode::CanvasConfiguration,
                                                {2400, 1080},
                                                Everything,
                                                {true, {480, 0}, {240, 240}, {}, {1920, 1080}, 1}},
                                           Case{"Tablet",
                                                SafeAreaMode::CanvasConfiguration,
                                                {2048, 1536},
                                                Everything,
                                                {false, {}, {}, {}, {1920, 1080}, 1}},
                                           Case{"NotchOnTheLeft",
                                                SafeAreaMode::ScreenSafeArea,
                                                {2400, 1080},
                                                {100, 0, 2300, 1080},
                                                {true, {}, {100, 0}, {}, {2300, 1080}, 1}},
                                           Case{"NoNotch",
                                                SafeAreaMode::ScreenSafeArea,
                                                {2400, 1080},
                                                Everything,
                                                {false, {}, {}, {}, {2400, 1080}, 1}},
                                           Case{"HybridInLandscape",
                                                SafeAreaMode::Hybrid,
                                                {2400, 1080},
                                                {120, 0, 2280, 1080},
                                                {true, {}, {120, 0}, {}, {2280, 1080}, 1}},
                                           Case{"HybridInPortrait",
                                                SafeAreaMode::Hybrid,
                                                {1080, 2400},
                                                {0, 0, 1080, 2300},
                                                {true, {}, {}, {133.33f, 0}, {1920, 4088.89f}, 0}},
                                           Case{"Disabled",
                                                SafeAreaMode::Disabled,
                                                {2400, 1080},
                                                {100, 0, 2300, 1080},
                                                {false, {}, {}, {}, {1920, 1080}, 1}}),
                         [](auto& info) { return std::string(info.param.name); });

TEST_F(SafeAreaTest, LeavesRoomForTheWindowsOnAnyShapeOfScreen) {
    for (auto mode : {SafeAreaMode::CanvasConfiguration, SafeAreaMode::Disabled, SafeAreaMode::Hybrid}) {
        for (auto match : {ScreenMatchMode::MatchWidthOrHeight, ScreenMatchMode::Expand}) {
            for (int width = 300; width <= 3000; width += 100) {
                constexpr int Height = 1000;
                SCOPED_TRACE(std::to_string(width) + " wide, mode " + std::to_string(int(mode)));
                Screen::Current().Resize(width, Height, Rect{20, 0, float(width) - 20, Height - 20});
                config.safeAreaMode = mode;
                config.mainCanvas.screenMatchMode = match;
                auto fit = CalculateSafeArea("", config);
                auto scale = fit.scaling.PixelsPerUnit(Screen::Current().Size());
                auto across = float(width) / scale - fit.horizontal.x - fit.horizontal.y;
                auto up = Height / scale - fit.vertical.x - fit.vertical.y;
                EXPECT_GT(across, 1439);
                EXPECT_GT(up, 1080 * 0.97f);  // a notch takes some of the height
                EXPECT_TRUE(across < 1441 || up < 1081 || match == ScreenMatchMode::Expand) << "tiny";
                EXPECT_TRUE(width >= Height || across < 1441) << "tiny";
            }
        }
    }
}

TEST_F(SafeAreaTest, ListedDevicesKeepTheHomeBarFree) {
    Screen::Current().Resize(1920, 1080);
    Device::Current().facts.model = "iPhone10,3";
    auto fit = CalculateSafeArea("main", config);
    EXPECT_EQ(fit.vertical, (Vector2{0, 134}));
    EXPECT_EQ(fit.scalerPadding, (Vector2{0, 134}));
    EXPECT_FALSE(fit.isShrunk);
}

TEST(UIConfigNodeTest, OldTemplatePathsMoveToTheList) {
    UIConfigNode config;
    auto& windows = config.predefinedWindowsConfiguration;
    windows.preloadedWindowsTemplatesPaths = {"A"};
    windows.loadingWindow.windowTemplatePath = "A";
    windows.activityWindow.windowTemplatePath = "B";
    EXPECT_TRUE(config.UpgradeVersion());
    EXPECT_EQ(windows.preloadedWindowsTemplatesPaths, (std::vector<std::string>{"A", "B"}));
    EXPECT_EQ(windows.loadingWindow.windowTemplatePath, "");
    EXPECT_FALSE(config.UpgradeVersion());
}

}  // namespace
}  // namespace Veltrane::UI
