#include "platform/canvas/Button.h"
#include "platform/canvas/Canvas.h"
#include "platform/canvas/EventSystem.h"
#include "platform/device/Screen.h"
#include "platform/videos/VideoPlayer.h"
#include "sdk/crosspromo/icons/GifDecoder.h"
#include "sdk/crosspromo/icons/IconOverlay.h"
#include "sdk/crosspromo/icons/IconSlots.h"
#include "sdk/crosspromo/pages/WebViewPlugin.h"
#include "sdk/crosspromo/providers/CrossPromoProviders.h"
#include "sdk/crosspromo/providers/CrossPromoTesterGUIFoldout.h"
#include "sdk/crosspromo/spare/FullScreenHideMoreGamesMock.h"
#include "sdk/crosspromo/square/EmbeddedSquare.h"
#include "sdk/crosspromo/targets/ClickTargets.h"
#include "sdk/crosspromo/targets/ImpressionTargets.h"
#include "sdk/crosspromo/waterfall/CrossPromoWaterfallSourceConfigNode.h"
#include "sdk/crosspromo/waterfall/CrossPromoWaterfallSourceUtils.h"
#include "sdk/util/Platform.h"
#include "tests/sdk/crosspromo/CrossPromoTest.h"
#include "tests/support/FilledSection.h"

namespace Veltrane::CrossPromo {
namespace {

using Advertisements::AdState;
using testing::IsEmpty;

/// The plug-in of pages is the test: it remembers what was shown and tells what it likes.
class ShownAdsTest : public CrossPromoTest {
protected:
    ShownAdsTest() {
        for (std::string kind : {"Interstitial", "Rewarded", "MoreGames", "Banner"}) AddPlugin(kind);
        auto open = [this](const JavaArguments& arguments) -> JavaValue {
            opened.push_back(TextOf(arguments.at(1)));
            return {};
        };
        auto openApp = [this](const JavaArguments& arguments) -> JavaValue {
            opened.push_back(TextOf(arguments.at(0)));
            return {};
        };
        android.AddClass("com.quillfen.crosspromotion.Store",
                         {{"Open", open}, {"OpenDeeplinkWithIntent", open}, {"OpenAppDirectly", openApp}});
    }
    ~ShownAdsTest() override { Platform::Reset(); }
    /// The phone's other services would want their kits: it becomes one behind their start.
    void Start(const std::string& serverUrl) {
        CrossPromoTest::Start(serverUrl);
        Platform::Reset();
        Resources::Current().Provide(Platform::PlatformFileResourcePath, std::to_string(Platform::Android));
    }
    void AddPlugin(const std::string& kind) {
        auto show = [this](const JavaArguments& arguments) -> JavaValue {
            shown.push_back(TextOf(arguments.at(0)));
            return {};
        };
        auto listen = [this](const JavaArguments& arguments) -> JavaValue {
            listener = std::get<JavaRef>(arguments.at(0));
            return {};
        };
        android.AddClass("com.quillfen.crosspromotion.WebView" + kind,
                         {{"Show" + kind, show}, {"SetAdEventListener", listen}});
    }
    /// Reports an event on another thread, as plug-ins do.
    void Tell(const char* event, const char* data) {
        std::thread([&] {
            listener->Call("OnAdEventReceived", {shown.back(), std::string(event), std::string(data)});
        }).join();
        Settle(10);
    }
    size_t LinksSent(const std::string& start) const {
        auto calls = server.Calls();
        return static_cast<size_t>(
            std::ranges::count_if(calls, [&](auto& call) { return call.target.starts_with(start); }));
    }

    std::vector<std::string> shown, opened;
    JavaRef listener;
};

/// A provider's way through its states.
template <class Provider>
struct Followed {
    Followed() {
        provider.StateChanged.Add([this](AdState state) { states.push_back(state); });
    }
    std::vector<AdState> states;
    Provider provider;
};

using namespace Advertisements::CrossPromoProvider;

TEST_F(ShownAdsTest, PaysForAPageThatWasSeenToItsEnd) {
    Start(server.Url(""));
    constexpr auto Default = "";  // no placement means the unit's default one
    for (auto [placement, isEarned] : {std::pair("default", true), {Default, false}}) {
        Followed<CrossPromoRewardedProvider> followed;
        auto& provider = followed.provider;
        provider.Prepare(placement);
        provider.Show(placement);
        Tell("shown", "true");
        EXPECT_TRUE(service->IsFullscreenAdCurrentlyDisplayed());
        Tell("click", "");
        auto result = provider.CurrentResult();
        Tell("hidden", isEarned ? " True " : "perhaps");
        EXPECT_THAT(followed.states, ElementsAre(AdState::Preparing, AdState::Ready, AdState::WillShow,
                                                 AdState::Showing, AdState::Clicked, AdState::Finished));
        EXPECT_EQ(result->WasRewarded, isEarned);
        EXPECT_TRUE(result->WasClicked);
        EXPECT_FALSE(service->IsFullscreenAdCurrentlyDisplayed());
    }
    EXPECT_EQ(LinksSent("/impression?"), 2);
    EXPECT_EQ(LinksSent("/click?"), 2);
    EXPECT_EQ(opened.size(), 2) << "the stores of what was clicked";
}

TEST_F(ShownAdsTest, OnlyADevelopmentBuildOnAndroidEmulatesAStore) {
    using namespace WaterfallSource;
    Start(server.Url(""));
    auto node = CrossPromoWaterfallSourceConfigNode::Current();
    node->emulateTargetStore = true;
    node->emulatedTargetStore = EmulatedStore::SamsungGalaxy;
    EXPECT_EQ(CrossPromoWaterfallSourceUtils::GetPlatformID(), "samsung");
    Device::Current().program.isDevelopmentBuild = false;
    EXPECT_EQ(CrossPromoWaterfallSourceUtils::GetPlatformID(), "android");

    Device::Current().program.isDevelopmentBuild = true;
    Platform::Reset();
    Resources::Current().Provide(Platform::PlatformFileResourcePath, std::to_string(Platform::Linux));
    EXPECT_EQ(CrossPromoWaterfallSourceUtils::GetPlatformID(), "android");
}

TEST_F(ShownAdsTest, APageThatCantBeShownFailsOnceAndIsOverWithItsEnd) {
    Start(server.Url(""));
    Followed<CrossPromoRewardedProvider> followed;
    followed.provider.Show("default");
    Tell("shown", "false");
    EXPECT_THAT(followed.states, ElementsAre(AdState::WillShow, AdState::ShowFailed));
    EXPECT_TRUE(service->IsFullscreenAdCurrentlyDisplayed());
    Followed<CrossPromoBannerProvider> banner;
    banner.provider.Show("default");
    EXPECT_EQ(banner.states.back(), AdState::ShowFailed) << "it would cover the page";
    Tell("hidden", "");
    EXPECT_FALSE(service->IsFullscreenAdCurrentlyDisplayed());
    EXPECT_EQ(LinksSent("/impression?"), 0);
}

TEST_F(ShownAdsTest, APageCountsOnceAndItsGamesCountToo) {
    Start(server.Url(""));
    service->GetAd(AdUnit::Rewarded)->Show();
    for (int i = 0; i < 2; ++i) {
        Tell("shown", "true");
        Tell("click", "");
    }
    EXPECT_EQ(LinksSent("/impression?"), 1);
    EXPECT_EQ(LinksSent("/click?"), 1);
    auto game = [this](const std::string& id) {
        return R"({"platformId":")" + id + R"(","links":[")" + server.Url("/game?" + id) + "\"]}";
    };
    Tell("impression", (R"({"data":[)" + game("a") + "," + game("b") + "]}").c_str());
    EXPECT_EQ(LinksSent("/game?a") + LinksSent("/game?b"), 2);
    Tell("click", game("b").c_str());
    EXPECT_EQ(LinksSent("/game?b"), 2);
    EXPECT_THAT(opened.back(), HasSubstr("id=b"));
}

TEST_F(ShownAdsTest, TrackingParametersAreForOnePage) {
    Start(server.Url(""));
    CrossPromoRewardedProvider provider;
    provider.AddTrackingParameter("level", "7");
    size_t withLevel = 0;
    for (int i = 0; i < 2; ++i) {
        provider.Show("default");
        Tell("shown", "true");
        Tell("hidden", "true");
    }
    for (auto& call : server.Calls()) withLevel += call.target.find("level=7") != call.target.npos;
    EXPECT_EQ(withLevel, 1);
}

TEST_F(ShownAdsTest, APageThatIsNeverShownIsFetchedAnewOnceAndStillOffered) {
    Start(server.Url(""));
    auto page = service->GetAd(AdUnit::Rewarded)->DisplayedAdInfo()->adData->remoteHostAssetUrl();
    auto file = page.substr(server.Url("").size());
    ASSERT_EQ(CallsOf(file), 1);
    for (int i = 0; i < 4; ++i) {
        auto ad = service->GetAd(AdUnit::Rewarded);
        ASSERT_TRUE(ad);
        EXPECT_EQ(ad->DisplayedAdInfo()->adData->remoteHostAssetUrl(), page) << "not another game's";
        ad->Show();
        Tell("shown", "false");
        Tell("hidden", "");
        Settle();
    }
    EXPECT_EQ(CallsOf(file), 2);
}

TEST_F(ShownAdsTest, APageLivesAsLongAsSomebodyHearsOfItsEnd) {
    Start(server.Url(""));
    std::weak_ptr<IAd> shownPage = service->GetAd(AdUnit::Rewarded);
    EXPECT_TRUE(shownPage.expired());
    auto page = service->GetAd(AdUnit::Rewarded);
    shownPage = page;
    page->Show();
    page = nullptr;
    EXPECT_FALSE(shownPage.expired());
    page = shownPage.lock();
    Stop();
    try {
        page->Show();  // by code that still holds the page
    } catch (const std::exception&) {
    }
    page = nullptr;
    EXPECT_TRUE(shownPage.expired());
}

TEST_F(ShownAdsTest, APageLearnsThePlatformAndDoesNotPauseItsVideo) {
    Start(server.Url(""));
    std::string call;
    android.Called = [&](auto& latest) {
        if (latest.find("ShowRewarded") != latest.npos) call = latest;
    };
    for (auto [platform, name] : {std::pair(Platform::Android, "googlePlay"),
                                  {Platform::iOS, "ios"},
                                  {Platform::Linux, "not-supported"}}) {
        Platform::Reset();
        Resources::Current().Provide(Platform::PlatformFileResourcePath, std::to_string(platform));
        service->GetAd(AdUnit::Rewarded)->Show();
        EXPECT_THAT(call, HasSubstr(Format(R"("$platform_name$":"{0}")", name)));
        EXPECT_THAT(call, HasSubstr(R"(.pause();":"\n")"));
    }
}

TEST_F(ShownAdsTest, AFailedClickIsAnErrorOnAPageAndAWarningOnAnIcon) {
    Start(server.Url(""));
    auto page = service->GetAd(AdUnit::Rewarded), icon = service->GetAd(AdUnit::InteractiveIcon);
    Stop();
    log.Clear();
    page->Click();
    dynamic_cast<ISplitAd&>(*page).Click("game", {});
    EXPECT_THAT(log.Texts(LogLevel::Error),
                ElementsAre("[CP] Exception during click: There is no service for clicks.",
                            "[CP] Exception during click: There is no service for clicks.."));
    EXPECT_EQ(log.Count(LogLevel::Warning), 0u);
    icon->Click();
    EXPECT_EQ(log.Count(LogLevel::Error), 2u);
    EXPECT_EQ(log.Count(LogLevel::Warning), 1u);
}

TEST_F(ShownAdsTest, ABannerHiddenTooEarlyGoesAsSoonAsItIsThere) {
    Start(server.Url(""));
    int hides = 0;
    android.Called = [&](auto& call) { hides += call.find("HideBanner") != call.npos; };
    Followed<CrossPromoBannerProvider> followed;
    followed.provider.Show("default");
    followed.provider.Hide();
    EXPECT_EQ(hides, 0);
    Tell("shown", "true");
    EXPECT_EQ(hides, 1);
    EXPECT_EQ(followed.states.back(), AdState::Finished);
}

TEST_F(ShownAdsTest, ABannerWithoutACampaignOnlyFails) {
    Start("http://127.0.0.1:1");
    Followed<CrossPromoBannerProvider> followed;
    followed.provider.Show("default");
    EXPECT_THAT(followed.states, ElementsAre(AdState::ShowFailed));
}

TEST_F(ShownAdsTest, AProviderWaitsForACampaign) {
    Start(server.Url(""));
    android.InstalledApps = {"com.quillfen.tumblecab",  "com.quillfen.grumblecrane",
                             "com.quillfen.gullivant",  "com.quillfen.windlewick",
                             "com.quillfen.wagglepost", "com.quillfen.hoselarks"};
    Followed<CrossPromoRewardedProvider> followed;
    followed.provider.Prepare("default");
    followed.provider.Prepare("default");
    app->Advance(1s);
    EXPECT_EQ(followed.provider.State(), AdState::Preparing);
    android.InstalledApps.clear();
    app->Advance(600ms);
    EXPECT_EQ(followed.provider.State(), AdState::Ready);
}

// The testers' section

TEST_F(ShownAdsTest, TestersShowWhatTheirPlacementHas) {
    Start(server.Url(""));
    CrossPromoConfigNode::Current()->additionalQueues = {"summer"};
    CrossPromoTesterGUIFoldout foldout;
    FilledSection section(foldout);
    section.Press("Show Rewarded");
    Tell("shown", "true");
    EXPECT_THAT(section.Texts(), Contains("[CrossPromoTesterGUI] Rewarded Shown"));
    section.Press("Is Available Interstitial");
    EXPECT_TRUE(log.Has(LogLevel::Info, "[CrossPromo] Interstitial available? True"));

    std::vector<WaterfallEntry> entries(1);
    entries[0].targetPlacement = "summer";
    auto missing = std::make_shared<Asset>();
    missing->RemoteUri = "http://127.0.0.1:1/missing";
    entries[0].contents = {Content(nullptr, missing)};
    service->GetAdUnitController(AdUnit::Rewarded)->SetWaterfallsData(entries);
    section.Find<TesterGUI::DropDown>("").Choose(2);
    section.Press("Is Available Rewarded");
    EXPECT_TRUE(log.Has(LogLevel::Info, "[CrossPromo] Rewarded available? False"));
}

TEST_F(ShownAdsTest, APictureThatCannotBeReadCostsOnlyItsOwnBanner) {
    Start(server.Url(""));
    auto damaged = service->GetAd(AdUnit::Banner)->DisplayedAdInfo()->promotedAppName;
    for (int i = 0; i < 2; ++i) {
        auto banner = service->GetAd(AdUnit::Banner);
        ASSERT_TRUE(banner);
        banner->Show();
        Tell("shown", "false");
        Settle();
    }
    auto next = service->GetAd(AdUnit::Banner);
    ASSERT_TRUE(next);
    EXPECT_NE(next->DisplayedAdInfo()->promotedAppName, damaged);
}

TEST_F(ShownAdsTest, ABannerTellsOfItsEndAfterTheTestersHaveLeft) {
    Start(server.Url(""));
    CrossPromoTesterGUIFoldout foldout;
    {
        FilledSection section(foldout);
        section.Press("HideBanner");
        EXPECT_TRUE(log.Has(LogLevel::Info, "No Banner"));
        section.Press("Show Banner");
        Tell("shown", "true");
    }
    Tell("click", "");
    EXPECT_TRUE(log.Has(LogLevel::Info, "CP Banner has been clicked."));
    EXPECT_THAT(log.Texts(LogLevel::Info), Contains(HasSubstr("[CrossPromoTesterGUI] Banner Clicked")));
}

// The square

class SquareTest : public ShownAdsTest {
protected:
    void ShowSquare() {
        Start(server.Url(""));
        square = service->GetAd<EmbeddedSquare>();
        ASSERT_TRUE(square);
        host = World::Current().Create("Host");
        square->Shown.Add([this] { games.push_back(square->DisplayedAdInfo()->promotedAppName); });
        square->ShowFailed.Add([this] { square->Hide(); });
        square->Show(std::make_shared<Picture>(8, 8), host, [this](EmbeddedSquare&) { ++hides; });
    }
    void Click() {
        square->Click();
        Settle();
    }

    std::shared_ptr<EmbeddedSquare> square;
    SceneObject* host = nullptr;
    std::vector<std::string> games;
    int hides = 0;
};

TEST_F(SquareTest, PlaysGameAfterGame) {
    ShowSquare();
    host->Find<VideoPlayer>()->Ended.Raise();
    host->Find<VideoPlayer>()->Ended.Raise();
    EXPECT_THAT(games, ElementsAre("Tumblecab", "Grumblecrane", "Gullivant"));
    Settle();
    EXPECT_EQ(LinksSent("/impression?"), 3);
}

TEST_F(SquareTest, GoesOnInThePauseMenuAndRestsBehindAPage) {
    ShowSquare();
    TimeHold pauseMenu;
    pauseMenu.Take();
    app->Advance(15s);
    EXPECT_EQ(games.size(), 2) << "a film takes about ten seconds";
    auto page = World::Current().Create("Page")->Add<EventSystem>();
    page->takesOver = true;
    app->Advance(15s);
    EXPECT_EQ(games.size(), 2);
}

TEST_F(SquareTest, KeepsWhatOthersChangeInItsInformation) {
    ShowSquare();
    square->DisplayedAdInfo()->isInstalled = true;
    EXPECT_TRUE(square->DisplayedAdInfo()->isInstalled);
    const IAdInfo* clicked = nullptr;
    ScopedConnection click = ClickTarget::Click.Add([&](const IAdInfo& info) { clicked = &info; });
    Click();
    EXPECT_EQ(clicked, square->DisplayedAdInfo().get());
}

TEST_F(SquareTest, AClickCountsForTheGameThatWasOn) {
    ShowSquare();
    square->Click();
    square->Click();  // ignored: the first one is still being reported
    host->Find<VideoPlayer>()->Ended.Raise();
    Settle();
    EXPECT_FALSE(square->DisplayedAdInfo()->alreadyClicked);
    Click();
    EXPECT_EQ(LinksSent("/click?"), 2);
}

TEST_F(SquareTest, TheSecondClickBringsTheNextGameUnlessItIsHiddenBefore) {
    ShowSquare();
    Click();
    app->Advance(1s);
    EXPECT_EQ(games.size(), 1);
    Click();
    app->Advance(1s);
    EXPECT_EQ(games.size(), 2);
    Click();
    square->Hide();
    app->Advance(1s);
    EXPECT_EQ(games.size(), 2);
    EXPECT_EQ(hides, 1);
    EXPECT_EQ(opened.size(), 3);
}

TEST_F(SquareTest, AFilmThatWasDamagedOnTheDiskIsFetchedAnew) {
    Start(server.Url(""));
    auto film = service->GetAd<EmbeddedSquare>()->DisplayedAdInfo()->adData;
    auto path = film->localContentAssetUrl();
    auto calls = CallsOf("/files/tumblecab/square.webm");
    std::ofstream(path) << "damaged";
    ShowSquare();
    EXPECT_THAT(games, IsEmpty());
    EXPECT_EQ(hides, 1);
    Settle();
    EXPECT_EQ(CallsOf("/files/tumblecab/square.webm"), calls + 1);
    EXPECT_EQ(ReadFile(path), ReadFile("assets/Promo/tumblecab/square.webm"));

    std::vector<std::string> missed;
    service->AssetsDownloadManager().DownloadFailed.Add(
        [&](const std::string& url) { missed.push_back(url); });
    service->DiscardFile(path);  // the server's is no better
    Settle();
    EXPECT_EQ(CallsOf("/files/tumblecab/square.webm"), calls + 1);
    EXPECT_THAT(missed, ElementsAre(film->remoteContentAssetUrl()));
}

// Icons

TEST_F(ShownAdsTest, NoTwoIconsShowTheSameGame) {
    Start(server.Url(""));
    std::vector<std::shared_ptr<InteractiveIcon>> icons;
    while (auto icon = service->GetAd<InteractiveIcon>()) {
        icons.push_back(icon);
        ASSERT_LE(icons.size(), 6);
    }
    std::set<std::string> games;
    for (auto& icon : icons) games.insert(icon->PromotedAppId());
    EXPECT_EQ(games.size(), icons.size());
    ASSERT_GT(icons.size(), 1);
    auto freed = icons[1]->PromotedAppId();
    icons[1]->Destroy();
    auto again = service->GetAd<InteractiveIcon>();
    ASSERT_TRUE(again);
    EXPECT_EQ(again->PromotedAppId(), freed);
}

/// A place without an icon searches for one each second. If each search moved the queue on, the pictures of
/// all campaigns would be downloaded, and none shown.
TEST_F(ShownAdsTest, ASearchForAnIconChangesTheQueueOnlyIfItFindsOne) {
    Start("http://127.0.0.1:1");
    auto asset = std::make_shared<Asset>();
    asset->RemoteUri = "icon.gif";
    asset->LocalUri = std::filesystem::absolute("assets/Promo/tumblecab/icon.gif");
    std::vector<WaterfallEntry> entries;
    for (auto game : {"one", "two", "one", "three"}) {  // a game may have several campaigns
        auto& entry = entries.emplace_back();
        entry.internalId = game;
        entry.targetPlacement = "default";
        entry.contents.assign(3, Content(nullptr, asset));
    }
    service->GetAdUnitController(AdUnit::InteractiveIcon)->SetWaterfallsData(entries);
    std::vector<std::shared_ptr<InteractiveIcon>> icons;
    for (auto game : {"one", "two", "three"}) {
        icons.push_back(service->GetAd<InteractiveIcon>());
        ASSERT_TRUE(icons.back());
        EXPECT_EQ(icons.back()->PromotedAppId(), game);
    }
    for (int i = 0; i < 4; ++i) EXPECT_FALSE(service->GetAd<InteractiveIcon>());
    for (auto& icon : icons) EXPECT_EQ(icon->DisplayedAdInfo()->adData->ContentIndex, 1u);
    icons.back()->Destroy();
    EXPECT_TRUE(service->GetAd<InteractiveIcon>()) << "the third game's, behind two campaigns of the first";
}

/// A search that finds no icon has to request the files of a game without one: the other searches may have
/// requested only those of games that are shown already.
TEST_F(ShownAdsTest, EachGameGetsItsIconInTheEnd) {
    Start(server.Url(""));
    std::vector<WaterfallEntry> entries;
    for (auto game : {"one", "two", "three"}) {
        auto& entry = entries.emplace_back();
        entry.internalId = game;
        entry.targetPlacement = "own";
        for (auto file : {"/1.gif", "/2.gif"}) {
            auto asset = std::make_shared<Asset>();
            asset->RemoteUri = server.Url(std::string("/") + game + file);
            entry.contents.emplace_back(nullptr, asset);
        }
    }
    auto arrive = [&](int game) { entries[game].contents[0].VideoAsset()->LocalUri = "a file"; };
    std::set<std::string> games;
    std::vector<std::shared_ptr<InteractiveIcon>> icons;
    auto search = [&] {
        if (auto icon = service->GetAd<InteractiveIcon>("own"))
            games.insert(icons.emplace_back(icon)->PromotedAppId());
    };
    arrive(0);
    service->GetAdUnitController(AdUnit::InteractiveIcon)->SetWaterfallsData(entries);
    search();
    EXPECT_FALSE(service->IsAdAvailable<InteractiveIcon>("own"));
    arrive(2);
    search();
    EXPECT_THAT(games, ElementsAre("one", "three"));
    for (int i = 0; i < 4; ++i) {
        Settle();
        search();
    }
    EXPECT_THAT(games, Contains("two"));
}

/// The server answers 404 for some pictures of a game. As long as it has another one, the game gets its icon.
TEST_F(ShownAdsTest, AMissingPictureIsReplacedByTheNextOneOfTheSameGame) {
    const std::vector<std::string> missing[] = {
        {"/1.gif"}, {"/2.gif"}, {"/1.gif", "/2.gif"}, {"/1.gif", "/2.gif", "/3.gif"}};
    for (auto& files : missing) {
        Set(refused, files);
        std::filesystem::remove_all(folder / "persistent");
        auto calls = CallsOf(files[0]);
        Start(server.Url(""));
        std::vector<WaterfallEntry> entries(1);
        entries[0].internalId = "game";
        entries[0].targetPlacement = "own";
        for (auto file : {"/1.gif", "/2.gif", "/3.gif"}) {
            auto asset = std::make_shared<Asset>();
            asset->RemoteUri = server.Url(file);
            entries[0].contents.emplace_back(nullptr, asset);
        }
        service->GetAdUnitController(AdUnit::InteractiveIcon)->SetWaterfallsData(entries);
        for (int i = 0; i < 4; ++i) {
            Settle();
            auto icon = service->GetAd<InteractiveIcon>("own");
            EXPECT_EQ(icon != nullptr, files.size() < 3) << testing::PrintToString(files) << ", icon " << i;
            if (icon) icon->Destroy();
        }
        EXPECT_EQ(CallsOf(files[0]), calls + 1) << "a missing picture is requested only once";
    }
}

TEST_F(ShownAdsTest, SlotsGetIconsByTheirPriorityAndOthersServeWhenOneGoes) {
    Start("http://127.0.0.1:1");  // no server yet, so there are no icons
    std::vector<InteractiveIconsUiSingleDisplay*> slots;
    for (int priority : {2, 1, 1}) {
        auto object = World::Current().CreateInactive("Slot");
        auto slot = object->Add<InteractiveIconsUiSingleDisplay>();
        slot->priority = priority;
        slots.push_back(slot);
        object->SetActive(true);
    }
    app->Advance(1s);
    slots[1]->Owner().DestroyNow();
    std::vector<WaterfallEntry> entries(1);
    entries[0].internalId = "game";
    entries[0].targetPlacement = "default";
    entries[0].contentAssetsUrl["video"] = "x";
    auto asset = std::make_shared<Asset>();
    asset->RemoteUri = "x";
    asset->LocalUri = std::filesystem::absolute("assets/Promo/tumblecab/icon.gif");
    entries[0].contents = {Content(nullptr, asset)};
    service->GetAdUnitController(AdUnit::InteractiveIcon)->SetWaterfallsData(entries);
    NetworkHandler::OfflineUntil = 0;
    Settle();
    EXPECT_TRUE(slots[2]->IsVisible());
    EXPECT_FALSE(slots[0]->IsVisible()) << "there is but one game";
    slots[2]->NextAd();
    Settle();
    EXPECT_FALSE(slots[2]->IsVisible()) << "never the same game again";
    app->Advance(1s);
    Settle();
    EXPECT_TRUE(slots[0]->IsVisible()) << "it still looks for its first icon";
    EXPECT_FALSE(slots[2]->IsVisible());

    auto copy = World::Current().Copy(slots[0]->Owner())->Find<InteractiveIconsUiSingleDisplay>();
    slots[0]->Owner().DestroyNow();
    app->Advance(1s);
    Settle();
    EXPECT_TRUE(copy->IsVisible()) << "a copy of a slot that has started looks for an icon of its own";
}

/// A layout with places for icons, and two games: the second one's picture is damaged.
class IconOverlayTest : public ShownAdsTest {
protected:
    void MakeOverlay(size_t places) {
        Start("http://127.0.0.1:1");
        Screen::Current().dotsPerInch = 96;
        auto object = World::Current().CreateInactive("Layout");
        object->Add<Canvas>();
        for (size_t i = 0; i < places; ++i) {
            auto place = World::Current().Create("icon");
            place->SetParent(object);
            icons.push_back(place->Add<Image>());
        }
        overlay = object->Add<InteractiveIconsUiOverlay>();
        overlay->showIconsOnStart = overlay->overrideIconSizeInLayout = true;
        object->SetActive(true);
        Settle();
    }
    void BringGames(const std::vector<std::string>& files = {"assets/Promo/tumblecab/icon.gif",
                                                             "README.md"}) {
        std::vector<WaterfallEntry> entries;
        for (auto& file : files) {
            auto asset = std::make_shared<Asset>();
            asset->RemoteUri = file;
            asset->LocalUri = std::filesystem::absolute(file);
            auto& entry = entries.emplace_back();
            entry.internalId = file;
            entry.targetPlacement = "default";
            entry.contents = {Content(nullptr, asset)};
        }
        service->GetAdUnitController(AdUnit::InteractiveIcon)->SetWaterfallsData(entries);
        NetworkHandler::OfflineUntil = 0;
        Settle();
    }
    float Alpha() const { return overlay->Find<ElementGroup>()->Alpha(); }

    InteractiveIconsUiOverlay* overlay = nullptr;
    std::vector<Image*> icons;
};

TEST_F(IconOverlayTest, ShowsWhatThereIsOnceAllIsLoaded) {
    MakeOverlay(3);
    EXPECT_EQ(overlay->IconCount(), 3);
    EXPECT_NEAR(icons[0]->Place().Size().x, 56.69f, 0.01f);
    EXPECT_EQ(Alpha(), 0);
    BringGames();
    EXPECT_EQ(Alpha(), 1);
    EXPECT_TRUE(icons[0]->Shown());
    EXPECT_FALSE(icons[1]->IsEnabled()) << "a damaged picture";
    EXPECT_FALSE(icons[2]->IsEnabled()) << "no third game";
    overlay->UnloadAll();
    EXPECT_EQ(Alpha(), 0);
    overlay->ShowAll();
    Settle();
    EXPECT_EQ(Alpha(), 1);
}

TEST_F(IconOverlayTest, FillsItsPlacesAsTheGamesArrive) {
    MakeOverlay(2);
    BringGames({"assets/Promo/tumblecab/icon.gif"});
    EXPECT_TRUE(icons[0]->IsEnabled());
    EXPECT_FALSE(icons[1]->IsEnabled());
    BringGames({"assets/Promo/gullivant/icon.gif"});
    app->Advance(1s);
    Settle();
    EXPECT_TRUE(icons[1]->IsEnabled());
}

TEST_F(IconOverlayTest, StaysHiddenWhenItWasHiddenWhileWaiting) {
    MakeOverlay(1);
    overlay->HideAll();
    BringGames();
    EXPECT_EQ(Alpha(), 0);
}

TEST_F(IconOverlayTest, ASafeAreaFollowsTheScreen) {
    MakeOverlay(0);
    auto object = World::Current().Create("Safe area");
    object->SetParent(&overlay->Owner());
    object->Add<SafeArea>();
    Screen::Current().Resize(1000, 500, {100, 20, 850, 480});
    app->Advance(0s);
    EXPECT_EQ(Rectangle::Of(*object).Size(), Vector2(850, 480));
    Screen::Current().Resize(1000, 500);
    app->Advance(0s);
    EXPECT_EQ(Rectangle::Of(*object).Size(), Vector2(1000, 500));
}

TEST_F(ShownAdsTest, AMovingIconMovesUntilItIsDisposed) {
    Start(server.Url(""));
    auto path = std::filesystem::absolute("assets/Promo/tumblecab/icon.gif").string();
    std::vector<bool> told;
    auto tell = [&](bool isShown) { told.push_back(isShown); };
    IconDisplay display("moving", path, tell);
    IconDisplay early("early", path, tell);
    IconDisplay missing("missing", path + "x", tell);
    early.Dispose();
    Settle();
    EXPECT_THAT(told, testing::UnorderedElementsAre(true, false));
    EXPECT_FALSE(early.IsReady());
    Core::Deinitialize();  // the icon belongs to the game, which may restart the SDK
    std::set<std::shared_ptr<Picture>> seen;
    for (int i = 0; i < 200; ++i) {
        app->Advance(20ms);
        seen.insert(display.Tex());
    }
    EXPECT_EQ(seen.size(), 12);
}

// Clicks

struct Chain {
    std::map<std::string, std::string> redirects;
    std::vector<std::string> opened;
    size_t calls;
};

TEST_F(ShownAdsTest, FollowsLinksToTheStoreButNotForEver) {
    const Chain chains[] = {
        {{{"/a", "b?c"},
          {"/b?c", "https://play.google.com/store/apps/details?id=x"},
          {"/last", "https://play.google.com/store/apps/details?id=y"}},
         {"https://play.google.com/store/apps/details?id=x"},
         3},
        {{{"/a", "/a"}}, {"https://play.google.com/store/apps/details?id=game"}, 12},
        {{{"/a", ""}}, {"https://play.google.com/store/apps/details?id=game"}, 2},
    };
    Start("http://127.0.0.1:1");
    for (auto& chain : chains) {
        HttpServer tracker([&](const HttpCall& call) -> HttpReply {
            auto found = chain.redirects.find(call.target);
            if (found == chain.redirects.end()) return {};
            return {.status = 302, .headers = {{"Location", found->second}}};
        });
        opened.clear();
        DisplayedAdInfo info;
        info.bundleId = "game";
        info.vendorBundleId = "com.android.vending";
        info.clickTrackingUrls = {tracker.Url("/a"), tracker.Url("/last")};
        ClickTargetAndroid target;
        auto click = target.ExecuteClick(AdUnit::Banner, info);
        Settle(60);
        ASSERT_TRUE(click.IsDone());
        EXPECT_TRUE(click.Result());
        EXPECT_EQ(opened, chain.opened);
        EXPECT_EQ(tracker.Calls().size(), chain.calls);
    }
}

TEST_F(ShownAdsTest, AClickTakesTheFirstWayToTheGameThatThereIs) {
    Start("http://127.0.0.1:1");
    HttpServer tracker([](const HttpCall&) -> HttpReply {
        return {.status = 302, .headers = {{"Location", "https://play.google.com/store/found"}}};
    });
    Device::Current().OpeningWebAddress.Add([this](const std::string& page) { opened.push_back(page); });
    DisplayedAdInfo info;
    info.bundleId = "game";
    info.vendorBundleId = "com.android.vending";
    info.clickTrackingUrls = {tracker.Url("/click")};
    info.directClickLink = "https://direct";
    info.storeUrl = "https://store";
    info.isInstalled = true;
    ClickTargetAndroid target;
    auto click = [&] {
        opened.clear();
        target.ExecuteClick(AdUnit::Banner, info).Detach();
        Settle(5);
        return opened;
    };
    EXPECT_THAT(click(), ElementsAre("https://direct"));
    info.directClickLink = "";
    EXPECT_THAT(click(), ElementsAre("https://play.google.com/store/found"));
    info.alreadyClicked = true;
    EXPECT_THAT(click(), ElementsAre("https://store"));
    EXPECT_EQ(tracker.Calls().size(), 2) << "a second click isn't counted";
    info.storeUrl = "";
    EXPECT_THAT(click(), ElementsAre("game"));
}

TEST_F(ShownAdsTest, ClicksWithoutAConnectionAreReportedLaterOneByOne) {
    Start(server.Url(""));
    ClickTargetWeb target;
    DisplayedAdInfo lost, next;
    for (auto link : {"/lost?1", "/lost?2", "/lost?3"}) lost.clickTrackingUrls.push_back(server.Url(link));
    for (auto link : {"/next?1", "/next?2"}) next.clickTrackingUrls.push_back(server.Url(link));
    Set(isBroken, true);
    target.ExecuteClick(AdUnit::Banner, lost).Detach();
    Settle();
    Set(isBroken, false);
    auto before = LinksSent("/lost"), sent = before;
    target.ExecuteClick(AdUnit::Banner, next).Detach();
    for (int i = 0; i < 20; ++i) {
        app->Advance(0s);
        MainThread::Current().WaitForBackground();
        EXPECT_LE(LinksSent("/lost"), sent + 1);
        sent = LinksSent("/lost");
    }
    EXPECT_EQ(sent, before + 3);
}

TEST_F(ShownAdsTest, AClickFindsTheStoreWhateverItsListenersAndLinksAreLike) {
    Start(server.Url(""));
    ScopedConnection failing = ClickTarget::Click.Add([](auto&) { throw std::runtime_error("A listener"); });
    auto info = std::make_shared<DisplayedAdInfo>();
    info->bundleId = "game";
    info->vendorBundleId = "com.android.vending";
    info->directClickLink = "market://details?id=game";
    info->storeUrl = "file:///etc/passwd";
    auto click = service->ExecuteClickAsync(AdUnit::Banner, info);
    Settle();
    EXPECT_TRUE(click.IsDone() && click.Result());
    EXPECT_THAT(opened, ElementsAre("https://play.google.com/store/apps/details?id=game"));
}

TEST_F(ShownAdsTest, AWrongImpressionLinkHoldsUpNoOther) {
    Start(server.Url(""));
    DisplayedAdInfo info;
    info.impressionTrackingUrls = {"nonsense", server.Url("/seen")};
    DefaultImpressionTarget target;
    auto impression = target.ExecuteImpression(AdUnit::Banner, info);
    Settle();
    EXPECT_TRUE(impression.IsDone() && impression.Result());
    EXPECT_EQ(LinksSent("/seen"), 1);
}

// The page of all games

TEST_F(ShownAdsTest, ThePageOfGamesMayFailAndBeShownAgain) {
    Start(server.Url(""));
    auto controller = dynamic_cast<MoreGamesController*>(service->GetAdUnitController(AdUnit::MoreGames));
    ASSERT_TRUE(controller);
    DisplayedAdInfo game;
    game.impressionTrackingUrls = {server.Url("/seen")};
    controller->SetMoreGamesData("https://127.0.0.1:1/page", {{"game", game}});
    int failures = 0;
    for (int i = 0; i < 2; ++i) {
        auto ad = service->GetAd(AdUnit::MoreGames);
        ASSERT_TRUE(ad);
        ad->ShowFailed.Clear();
        ad->ShowFailed.Add([&] { ++failures; });
        ad->Show();
        Settle();
    }
    EXPECT_EQ(failures, 2);
    for (int i = 0; i < 2; ++i) {
        MoreGamesController::HandleAdEvent("", "impression", R"({"platformIds":["game","game","other"]})");
        Settle();
    }
    EXPECT_EQ(LinksSent("/seen"), 1);
}

TEST_F(ShownAdsTest, ThePageOfGamesOpensOnceUntilItIsClosed) {
    Start(server.Url(""));
    auto isRefused = [this] {
        log.Clear();
        service->GetAd(AdUnit::MoreGames)->Show();
        auto warnings = log.Texts(LogLevel::Warning);
        return std::ranges::any_of(
            warnings, [](auto& text) { return text.find("already being displayed") != text.npos; });
    };
    dynamic_cast<IMoreGamesController*>(service->GetAdUnitController(AdUnit::MoreGames))
        ->SetMoreGamesData("https://127.0.0.1:1/page", {});
    EXPECT_FALSE(isRefused());
    EXPECT_TRUE(isRefused());
    MoreGamesController::HandleAdEvent("", "hidden", "");
    EXPECT_FALSE(isRefused());
}

TEST_F(ShownAdsTest, ThePageInPlaceOfThatOfGamesGoesAtItsButton) {
    Start("http://127.0.0.1:1");
    auto page = World::Current().CreateInactive("Page");
    World::Current().Create("Close", page)->Add<Button>();
    int clicks = 0;
    page->Add<FullScreenHideMoreGamesMock>()->Clicked.Add([&] { ++clicks; });
    page->SetActive(true);
    EXPECT_EQ(page->InScene(), World::Current().KeptScene().get()) << "it stays";
    page->FindBelow<Button>()->OnSubmit();
    EXPECT_EQ(clicks, 1);
    Ref<SceneObject> closed = page;
    app->Advance(100ms);
    EXPECT_FALSE(closed);
}

TEST_F(ShownAdsTest, ThePageOfGamesCanBeShownAfterARestartAmidItsDownload) {
    Start(server.Url(""));
    auto show = [this] {
        auto controller =
            dynamic_cast<IMoreGamesController*>(service->GetAdUnitController(AdUnit::MoreGames));
        controller->SetMoreGamesData("https://127.0.0.1:1/page", {});
        service->GetAd(AdUnit::MoreGames)->Show();
    };
    show();
    service->DeinitializeService();
    service->InitializeService();
    show();
    Settle();
    EXPECT_THAT(log.Texts(LogLevel::Warning), Not(Contains(HasSubstr("already being displayed"))));
}

}  // namespace
}  // namespace Veltrane::CrossPromo
