#include "game/monetisation/DisplayAppController.h"
#include "game/monetisation/DisplayAppCrossPromoConfig.h"
#include "tests/game/GameTest.h"

namespace Game {

class OurGamesTest : public GameTest {
protected:
    OurGamesTest() {
        Resources::Current().Provide("DisplayAppTypeIDs",
                                     R"({ "appTypeIDs": ["NONE", "A_One", "B_Two", "V_Own"] })");
        Resources::Current().Provide("DisplayAppCrossPromoConfig", R"({ "crossPromoSettings": [
            { "AdsetName": "A", "AppTypeID": "A_One", "AppID_GP": "com.one", "AppIcon": "one",
              "interstitialInfos": { "resources": ["x", "", "y"] } },
            { "AdsetName": "B", "AppTypeID": "B_Two", "AppID_GP": "com.two", "AppIcon": "two", "endCard": "end" },
            { "AdsetName": "V", "AppTypeID": "V_Own", "AppID_GP": "com.veltrane.game", "AppIcon": "own" }] })");
        opening =
            Device::Current().OpeningWebAddress.Add([this](auto& address) { opened.push_back(address); });
    }
    DisplayAppCrossPromoConfig& Config() { return DisplayAppCrossPromoConfig::Instance(); }

    std::vector<std::string> opened;
    ScopedConnection opening;
};

TEST_F(OurGamesTest, NeverAdvertisesItselfAndTellsWhoSentThePlayer) {
    ASSERT_EQ(Config().AllAvailableIconInfos().size(), 2u);
    EXPECT_EQ(Config().AllAvailableInterstitialInfos().size(), 2u) << "an end card will do";
    EXPECT_TRUE(Config().AllAvailableRewardVideoInfos().empty());
    auto link = DisplayAppCrossPromo::GetCrossPromoUrl("A_One", "");
    EXPECT_NE(link.find("/com.one?pid=af_cross_promotion&c=empty_campaign&"), link.npos) << link;
    EXPECT_TRUE(link.ends_with("&af_adset=V&af_siteid=com.veltrane.game")) << link;
    for (auto none : {"V_Own", "NONE", "C_Three"})
        EXPECT_EQ(DisplayAppCrossPromo::GetCrossPromoUrl(none, "x"), "") << none;
}

TEST_F(OurGamesTest, AFixedLinkTakesThePlaceOfTheGenericOne) {
    (*DisplayAppCrossPromo::cpURLs)[DisplayAppEnumType(0)] = "https://one.example";
    EXPECT_EQ(DisplayAppCrossPromo::GetCrossPromoUrl(DisplayAppEnumType(0), "x"), "https://one.example");
    EXPECT_EQ(DisplayAppCrossPromo::GetCrossPromoUrl(DisplayAppEnumType(1), "x"),
              DisplayAppCrossPromo::GetCrossPromoUrl("B_Two", "x"));
}

TEST_F(OurGamesTest, ThePlatformHasFiveTriesToTellWhichGameThisIs) {
    for (int failures : {4, 5}) {
        Config().ClearCachedValues();
        int left = failures;
        DisplayAppCrossPromoConfig::readAppId = std::function<std::string()>([&] {
            if (left > 0) throw std::runtime_error("not yet");
            return std::string("com.veltrane.game");
        });
        for (; left > 0; --left) {
            EXPECT_FALSE(Config().CurrentAppSettingsInfo());
            EXPECT_FALSE(Config().CurrentAppSettingsInfo()) << "the same try";
            app.Advance(100ms);
        }
        EXPECT_EQ(Config().CurrentAppSettingsInfo() != nullptr, failures < 5);
    }
}

TEST_F(OurGamesTest, ShowsNoPictureTwiceRunning) {
    auto& pictures = Config().usedCrossPromoSettings[0].interstitialInfos;
    std::string last;
    for (int i = 0; i < 20; ++i) {
        auto next = pictures.GetRandom();
        EXPECT_NE(next, last);
        EXPECT_NE(next, "");
        last = next;
    }
}

TEST_F(OurGamesTest, FurtherGamesAreAddedAndKnownOnesRenewed) {
    DisplayAppCrossPromoInfo renewed, added;
    renewed.AdsetName = "A";
    renewed.AppIcon = "newer";
    added.AdsetName = "C";
    Config().AddAdditionalCrossPromoInfos({renewed, added});
    EXPECT_EQ(Config().usedCrossPromoSettings.size(), 4u);
    EXPECT_EQ(Config().usedCrossPromoSettings[0].AppIcon, "newer");
    EXPECT_EQ(Config().usedCrossPromoSettings[0].AppID_GP, "com.one");
}

TEST_F(OurGamesTest, AVisitToTheStoreCountsFromThreeSecondsOn) {
    std::vector<std::string> events;
    DisplayAppController::AppDisplayedIDEvent.Add([&](auto& id) { events.push_back("seen " + id); });
    DisplayAppController::AppFailDisplayedIDEvent.Add([&](auto& id) { events.push_back("missed " + id); });
    auto visit = [&](std::chrono::seconds time) {
        DisplayAppController::DisplayAppPage(DisplayAppEnumType(1), "gameplay");
        // Ignored: only one page at a time.
        DisplayAppController::DisplayAppPage(DisplayAppEnumType(0), "gameplay");
        app.NotifyFocus(false);
        app.NotifyPause(true);
        app.Advance(time);
        app.NotifyPause(false);
        app.NotifyFocus(true);
    };
    visit(2s);
    visit(4s);
    EXPECT_EQ(events, (std::vector<std::string>{"missed B_Two", "seen B_Two"}));
    EXPECT_EQ(opened.size(), 2u);
}

}  // namespace Game
