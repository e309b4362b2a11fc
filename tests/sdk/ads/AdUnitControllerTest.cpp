#include "tests/sdk/ads/ScriptedProvider.h"

namespace Veltrane::Advertisements {
namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class AdUnitControllerTest : public AdsTest {
protected:
    AdUnitControllerTest() {
        Start(R"({ "AdvertisementsConfigNode": { "adUnitConfigs": [
            { "adUnitResultType": "ITestAdResult", "autoPrepare": false, "autoPrepareOnFinished": false,
              "selectorType": "Veltrane.Advertisements.Selectors.FirstReadySelector`1" } ] } })");
        unit = ads->GetAdUnitController<ITestAdResult>();
        provider = std::dynamic_pointer_cast<ScriptedProvider>(unit->Providers().at(0));
        provider->preparing = [this] { provider->Tell(AdState::Ready); };
        unit->WillShow.Add([this] { told.push_back("will show"); });
        unit->Showing.Add([this] { told.push_back("showing"); });
        unit->ShowFailed.Add([this] { told.push_back("failed"); });
        unit->Ready.Add([this] { told.push_back("ready"); });
        unit->Finished.Add(
            [this](auto& result) { told.push_back(result->WasSuccess ? "success" : "no success"); });
    }

    std::vector<std::string> Show() {
        unit->Show([this](auto& result) { results.push_back(result); }, "shop");
        return std::exchange(told, {});
    }

    std::shared_ptr<IAdUnitController<ITestAdResult>> unit;
    std::shared_ptr<ScriptedProvider> provider;
    std::vector<std::string> told;
    std::vector<std::shared_ptr<ITestAdResult>> results;
};

TEST_F(AdUnitControllerTest, AShowTellsItsStepsAndEndsOnce) {
    EXPECT_THAT(Show(), ElementsAre("will show"));
    provider->Tell(AdState::Showing);
    EXPECT_TRUE(unit->IsShowing());
    provider->result->WasSuccess = true;
    provider->Tell(AdState::Finished);
    provider->Tell(AdState::Finished);  // the second report is ignored
    EXPECT_THAT(told, ElementsAre("showing", "success"));
    ASSERT_EQ(results.size(), 1);
    EXPECT_EQ(results[0]->Placement, "shop");
    EXPECT_EQ(results[0]->ProviderType, &TypeOf<ScriptedPaidProvider>());
    EXPECT_FALSE(unit->IsReady());
}

TEST_F(AdUnitControllerTest, AShowThatComesToNothingEndsOnceToo) {
    provider->showing = [] { throw std::runtime_error("broken"); };
    EXPECT_THAT(Show(), ElementsAre("will show", "failed", "no success"));
    provider->showing = [this] { provider->Tell(AdState::ShowFailed); };
    EXPECT_THAT(Show(), ElementsAre("will show", "failed", "no success"));

    provider->showing = nullptr;  // the provider doesn't answer
    Show();
    app.Advance(9900ms);
    EXPECT_THAT(told, IsEmpty());
    app.Advance(200ms);
    EXPECT_THAT(told, ElementsAre("failed", "no success"));

    provider->preparing = [this] { provider->Tell(AdState::PrepareFailed); };
    provider->isReady = false;
    Show();
    app.Advance(20s);
    EXPECT_EQ(results.size(), 4);
    EXPECT_THAT(results[1]->ErrorDescription, HasSubstr("Show Failed Provider was: ScriptedPaidProvider"));
}

/// A player who watches the first advertisement to its end gets the reward for it.
TEST_F(AdUnitControllerTest, ARequestOnTopOfAnotherGetsItsResult) {
    Show();
    EXPECT_THAT(Show(), IsEmpty()) << "the provider hasn't answered yet";
    provider->Tell(AdState::Showing);
    EXPECT_THAT(Show(), ElementsAre("showing"));
    provider->result->WasSuccess = true;
    provider->Tell(AdState::Finished);
    EXPECT_THAT(std::exchange(told, {}), ElementsAre("success"));
    ASSERT_EQ(results.size(), 3);
    EXPECT_TRUE(results[0]->WasSuccess);
    EXPECT_THAT(Show(), ElementsAre("will show"));
}

/// The provider reports the end of an advertisement only after the next one was requested.
TEST_F(AdUnitControllerTest, TheNextRequestEndsWhatWasForgottenOnceItsPageIsGone) {
    Show();
    auto page = World::Current().CreateInactive("Page");
    page->Add<EventSystem>()->takesOver = true;
    page->SetActive(true);
    provider->Tell(AdState::Showing);
    app.Advance(60s);
    EXPECT_THAT(Show(), ElementsAre("showing")) << "it may still be looked at";
    page->SetActive(false);
    EXPECT_FALSE(unit->IsShowing());
    EXPECT_THAT(Show(), ElementsAre("failed", "no success", "will show"));
    EXPECT_EQ(results.size(), 2);
    provider->Tell(AdState::Finished);
    EXPECT_EQ(results.size(), 2);
    provider->Tell(AdState::Showing);
    provider->result->WasSuccess = true;
    provider->Tell(AdState::Finished);
    EXPECT_THAT(told, ElementsAre("showing", "success"));
    EXPECT_EQ(results.size(), 3);
}

/// The testers' overlay takes over the input as well, but is no advertisement.
TEST_F(AdUnitControllerTest, WhatIsForgottenAlsoEndsBeneathTheTestersOverlay) {
    auto overlay = World::Current().CreateInactive("Overlay");
    overlay->Add<EventSystem>()->takesOver = true;
    overlay->Add<platform::Elements::Panel>();
    overlay->SetActive(true);
    Show();
    provider->Tell(AdState::Showing);
    app.Advance(60s);
    EXPECT_THAT(told, ElementsAre("showing", "failed", "no success"));
    provider->Tell(AdState::Finished);
    EXPECT_EQ(results.size(), 1);
}

TEST_F(AdUnitControllerTest, WhoAsksForAnotherWhenOneEndsWaitsForTheEndOfThat) {
    std::string ends;
    auto show = [&](const char* placement) {
        unit->Show([&](auto& result) { ends += result->Placement + (result->WasSuccess ? "+ " : "- "); },
                   placement);
    };
    ScopedConnection again = unit->Finished.Add([&](auto& result) {
        if (result->Placement != "third") show(result->Placement == "first" ? "second" : "third");
    });
    show("first");
    provider->Tell(AdState::Showing);
    provider->showing = [this] { provider->Tell(AdState::ShowFailed); };
    provider->Tell(AdState::Finished);
    EXPECT_EQ(ends, "second- first- ");
    provider->showing = nullptr;
    app.Advance(20ms);
    provider->result->WasSuccess = true;
    provider->Tell(AdState::Showing);
    provider->Tell(AdState::Finished);
    EXPECT_EQ(ends, "second- first- third+ ");
}

TEST_F(AdUnitControllerTest, WhatAProviderRepeatsIsNoAnswerToTheNextRequest) {
    Show();
    provider->Tell(AdState::Showing);
    provider->Tell(AdState::Finished);
    provider->preparing = nullptr;
    Show();
    for (auto state : {AdState::Preparing, AdState::Finished, AdState::ShowFailed}) provider->Tell(state);
    EXPECT_EQ(results.size(), 1);
}

TEST_F(AdUnitControllerTest, RetriesFailedPreparationsWithLongerAndLongerWaits) {
    provider->preparing = [this] { provider->Tell(AdState::PrepareFailed); };
    bool isReady = true;
    unit->Prepare([&](bool value) { isReady = value; });
    EXPECT_FALSE(isReady);
    std::vector<int> counts;
    for (auto wait : {490ms, 20ms, 980ms, 30ms, 1980ms, 30ms}) {
        app.Advance(wait);
        counts.push_back(provider->preparations);
    }
    // The selector asks, then the controller.
    EXPECT_THAT(counts, ElementsAre(2, 4, 4, 6, 6, 8));
    app.Advance(256s);
    auto before = provider->preparations;
    app.Advance(130s);
    EXPECT_GT(provider->preparations, before) << "but never longer than 128 seconds";
}

TEST_F(AdUnitControllerTest, APreparationThatBreaksHasFailedAlsoAfterAnotherThatDid) {
    provider->Tell(AdState::PrepareFailed);
    provider->preparing = [] { throw std::runtime_error("broken"); };
    std::optional<bool> isReady;
    unit->Prepare([&](bool value) { isReady = value; });
    EXPECT_EQ(isReady, false);
    auto before = provider->preparations;
    app.Advance(1s);
    EXPECT_GT(provider->preparations, before) << "and is tried again";
}

TEST_F(AdUnitControllerTest, ASuccessMakesTheNextWaitShortAlsoWhileOneRuns) {
    provider->preparing = [this] { provider->Tell(AdState::PrepareFailed); };
    unit->Prepare();
    app.Advance(60s);  // the next retry comes after 64 seconds
    provider->preparing = [this] { provider->Tell(AdState::Ready); };
    unit->Prepare();
    Show();
    provider->Tell(AdState::Showing);
    provider->isReady = false;
    app.Advance(10s);
    provider->preparing = [this] { provider->Tell(AdState::PrepareFailed); };
    provider->Tell(AdState::Finished);
    unit->Prepare();
    auto before = provider->preparations;
    app.Advance(1100ms);
    EXPECT_GT(provider->preparations, before);
}

TEST_F(AdUnitControllerTest, TellsOfTheNextOneWhenThisOneIsGone) {
    Show();
    provider->Tell(AdState::Showing);
    provider->Tell(AdState::Ready);
    EXPECT_THAT(std::exchange(told, {}), ElementsAre("showing"));
    provider->Tell(AdState::Finished);
    EXPECT_THAT(std::exchange(told, {}), ElementsAre("no success"));
    app.Advance(20ms);
    EXPECT_THAT(told, ElementsAre("ready"));
}

TEST_F(AdUnitControllerTest, EndsItsWorkWithTheService) {
    provider->preparing = nullptr;
    std::vector<bool> answers;
    unit->Prepare([&](bool isReady) { answers.push_back(isReady); });
    EXPECT_THAT(answers, IsEmpty());
    Core::Deinitialize();
    EXPECT_THAT(answers, ElementsAre(false));
    app.Advance(1s);
    provider->Tell(AdState::PrepareFailed);
    auto before = provider->preparations;
    app.Advance(10s);
    EXPECT_EQ(provider->preparations, before);
    EXPECT_THAT(unit->Providers(), IsEmpty());
}

TEST_F(AdUnitControllerTest, ShowsNothingMoreWhenTheServiceHasEnded) {
    unit->Prepare();
    told.clear();
    Core::Deinitialize();
    app.Advance(1s);
    EXPECT_THAT(Show(), ElementsAre("failed", "no success"));
    EXPECT_EQ(results.size(), 1);
}

TEST_F(AdsTest, GivesEachUnitARecordAndASelector) {
    Start("{}");
    auto node = Configuration::AdvertisementsConfigNode::Current();
    std::vector<std::string> records;
    for (auto& record : node->adUnitConfigs)
        records.push_back(record.adUnitName + " " + record.adUnitResultType);
    EXPECT_THAT(records, testing::UnorderedElementsAre("Interstitial IInterstitialAdResult",
                                                       "Rewarded IRewardedAdResult", "Banner IBannerAdResult",
                                                       "ITestAdResult ITestAdResult"));
    EXPECT_EQ(node->adUnitConfigs[0].selectorType, "Veltrane.Advertisements.Selectors.RazirSelector`1");
    EXPECT_TRUE(AdvertisementsServiceExtensions::GetBannerController(ads));
    EXPECT_FALSE(AdvertisementsServiceExtensions::GetBannerController(nullptr));
}

TEST_F(AdsTest, ARecordWithoutASelectorHasTheUsualOneAndAnEmptyNameStopsItsUnit) {
    Start(R"({ "AdvertisementsConfigNode": { "adUnitConfigs": [
        { "adUnitResultType": "ITestAdResult" },
        { "adUnitResultType": "IBannerAdResult", "selectorType": "" } ] } })");
    auto errors = log.Texts(LogLevel::Error);
    EXPECT_THAT(errors, Contains(HasSubstr("No selector type set for type")));
    EXPECT_EQ(errors.size(), 1);
}

TEST_F(AdsTest, TheFirstPreparationLeavesAnEarlierRequestAlone) {
    Start("{}");
    auto unit = ads->GetAdUnitController<ITestAdResult>();
    auto provider = std::dynamic_pointer_cast<ScriptedProvider>(unit->Providers().at(0));
    std::string end;
    unit->Show([&](auto& result) { end = result->WasSuccess ? "success" : result->ErrorDescription; });
    app.Advance(40ms);
    EXPECT_EQ(end, "");
    provider->Tell(AdState::Ready);
    provider->Tell(AdState::Showing);
    provider->result->WasSuccess = true;
    provider->Tell(AdState::Finished);
    EXPECT_EQ(end, "success");
    auto before = provider->preparations;
    app.Advance(600ms);
    EXPECT_GT(provider->preparations, before) << "the next one gets ready";
}

TEST(AdResultTest, SaysWhatHappened) {
    RegisterTestUnit(TypeRegistry::Instance());
    InterstitialAdResult result("shop");
    EXPECT_EQ(result.ToString(), "Result: WasSuccess: False Type: InterstitialAdResult Provider: null  ");
    result.ErrorDescription = "gone";
    EXPECT_EQ(result.ToString(),
              "Result: WasSuccess: False Type: InterstitialAdResult Provider: null Error: gone ");
}

}  // namespace
}  // namespace Veltrane::Advertisements
