#include <gmock/gmock.h>

#include "game/monetisation/AboveBanner.h"
#include "game/monetisation/BannerController.h"
#include "sdk/ui/StandardWindow.h"
#include "tests/game/monetisation/AdvertisementsTest.h"

namespace Game {

using namespace Veltrane::Advertisements;

class TestBanners : public TestPartner<IBannerAdResult, BannerAdResult>, public IHideableAdProvider {
public:
    void Hide() override { SetState(AdState::Hidden); }
    static bool IsSeen() { return last && last->State() == AdState::Showing; }
};

/// The windows "Question" and "Street" may have a banner, "Street" only as part of the running game.
/// "Store" may have none.
class BannerRulesTest : public AdvertisementsTest {
protected:
    BannerRulesTest() {
        TypeRegistry::Instance().Add<TestBanners, IAdUnitProvider<IBannerAdResult>>("Game.TestBanners");
        Core::Deinitialize();
        Core::Initialize();
        auto rules = World::Current().Create("Banners")->Add<BannerController>();
        rules->windowsWithBanner = {"Question"};
        rules->gameplayWindowsWithBanner = {"Street"};
        for (auto key : {"Question", "Street", "Store"}) {
            auto object = World::Current().Create(key);
            Rectangle::Of(*object);
            object->Add<ElementGroup>();
            auto window = object->Add<Veltrane::UI::StandardWindow>();
            window->key = key;
            Core::UI->RegisterWindow(*window);
        }
        app.Advance(1s);
    }

    /// Whether a banner is visible while the window is shown. Checks that it is gone afterwards.
    bool HasBanner(const std::string& key) {
        Core::UI->ShowWindow(key);
        app.Advance(2s);
        auto isSeen = TestBanners::IsSeen();
        Core::UI->HideWindow(key);
        app.Advance(2s);
        EXPECT_FALSE(TestBanners::IsSeen()) << "after " << key;
        return isSeen;
    }
};

TEST_F(BannerRulesTest, GoWithTheWindowsThatMayHaveThem) {
    EXPECT_FALSE(HasBanner("Question")) << "nobody knows yet whether there are any";
    Deliver({{"BANNERS_ENABLED", "true"}, {"_GAME_INTERSTITIAL_BLOCK_BANNER", "false"}});
    EXPECT_TRUE(HasBanner("Question"));
    EXPECT_FALSE(HasBanner("Store"));
    EXPECT_FALSE(HasBanner("Street"));
    Deliver({{"BANNERS_ENABLED", "true"}, {"GAMEPLAY_BANNERS_ENABLED", "true"}});
    EXPECT_TRUE(HasBanner("Street"));
    Device::Current().facts.reachability = Reachability::None;
    EXPECT_FALSE(HasBanner("Question"));
}

TEST_F(BannerRulesTest, WaitForTheFirstFullScreenAdvertisement) {
    Deliver({{"BANNERS_ENABLED", "true"}});
    EXPECT_FALSE(HasBanner("Question"));
    ASSERT_TRUE(binding->TryShowInterstitialAd());
    app.Advance(1s);
    TestInterstitials::last->Close();
    app.Advance(1s);
    EXPECT_TRUE(HasBanner("Question"));
}

TEST_F(BannerRulesTest, WhatWouldLieBelowThemStandsHigherMeanwhile) {
    Deliver({{"BANNERS_ENABLED", "true"}, {"_GAME_INTERSTITIAL_BLOCK_BANNER", "false"}});
    auto speech = World::Current().Create("Speech");
    auto& place = Rectangle::Of(*speech);
    place.SetAnchoredPosition({5, 20});
    speech->Add<AboveBanner>();
    auto heights = [&] {
        std::vector<float> seen;
        for (auto isActive : {true, false, true}) {
            speech->SetActive(isActive);
            app.Advance(1s);
            seen.push_back(place.AnchoredPosition().y);
        }
        return seen;
    };
    EXPECT_THAT(heights(), testing::Each(20));
    Core::UI->ShowWindow("Question");
    app.Advance(1s);
    EXPECT_THAT(heights(), testing::Each(170));
    speech->SetActive(false);
    Core::UI->HideWindow("Question");
    app.Advance(1s);
    EXPECT_THAT(heights(), testing::Each(20));
}

TEST_F(BannerRulesTest, AWindowInItsPlaceTakesTheBannerAwayForAsLong) {
    Deliver({{"BANNERS_ENABLED", "true"}, {"_GAME_INTERSTITIAL_BLOCK_BANNER", "false"}});
    Core::UI->ShowWindow("Question");
    app.Advance(2s);
    EXPECT_TRUE(TestBanners::IsSeen());
    Core::UI->ShowWindow("Store");
    app.Advance(2s);
    EXPECT_FALSE(TestBanners::IsSeen());
    Core::UI->HideWindow("Store");
    app.Advance(2s);
    EXPECT_TRUE(TestBanners::IsSeen());
    binding->Owner().Destroy();
    app.Advance(20ms);
    EXPECT_FALSE(TestBanners::IsSeen()) << "the scene has ended";
}

}  // namespace Game
