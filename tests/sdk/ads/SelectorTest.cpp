#include "sdk/ads/selectors/CrossPromoSelectors.h"
#include "sdk/ads/selectors/RazirSelector.h"
#include "sdk/config/Config.h"
#include "tests/sdk/ads/ScriptedProvider.h"
#include "tests/sdk/services/ServicesTest.h"

namespace Veltrane::Advertisements {
namespace {

using namespace std::chrono_literals;
using namespace Selectors;

class SelectorTest : public AdsTest {
protected:
    SelectorTest() {
        Start(
            R"({ "RazirSelectorConfigNode": { "interstitialConfiguration": {}, "rewardedVideoConfiguration": {},
                                                "bannerConfiguration": {} } })");
        node = Core::Config->GetConfigNode<Configuration::RazirSelectorConfigNode>();
        config = node->rewardedVideoConfiguration;
    }

    /// The provider that is chosen within 70 seconds.
    std::string Select(Choice& choice, bool immediate = false) {
        auto selection = choice.Select({paid, ours}, "shop", immediate, CancellationToken());
        for (int second = 0; second < 70 && !selection.IsDone(); ++second) app.Advance(1s);
        auto chosen = selection.IsDone() ? selection.Result() : nullptr;
        return chosen == paid.get() ? "paid" : chosen == ours.get() ? "ours" : "nobody";
    }
    void Finish(Choice& choice, bool isOurs, bool isSuccess = true) {
        InterstitialAdResult result("shop");
        result.WasSuccess = isSuccess;
        result.ProviderType =
            isOurs ? &TypeOf<ScriptedCrossPromoProvider>() : &TypeOf<ScriptedPaidProvider>();
        choice.OnFinished(result);
    }

    std::shared_ptr<Configuration::RazirSelectorConfigNode> node;
    std::shared_ptr<Configuration::RazirSelectorAdUnitConfig> config;
    std::shared_ptr<ScriptedPaidProvider> paid = std::make_shared<ScriptedPaidProvider>();
    std::shared_ptr<ScriptedCrossPromoProvider> ours = std::make_shared<ScriptedCrossPromoProvider>();
};

TEST_F(SelectorTest, OursStandsInWhenNothingPaysOrTooLittle) {
    RazirChoice choice(TypeOf<IRewardedAdResult>());
    paid->isReady = ours->isReady = true;
    EXPECT_EQ(Select(choice), "paid");
    EXPECT_EQ(ours->tag, "internal-fill");
    Finish(choice, false);

    paid->isCapped = true;
    EXPECT_EQ(Select(choice), "ours");
    EXPECT_EQ(ours->tag, "no-fill");
    paid->isCapped = false;

    config->revenueThreshold = 5;
    paid->revenue = 0.004;
    EXPECT_EQ(Select(choice), "ours");
    EXPECT_EQ(ours->tag, "ecpm-fill");
    paid->revenue = 0.006;
    EXPECT_EQ(Select(choice), "paid");

    paid->isReady = false;
    EXPECT_EQ(Select(choice, true), "ours");
    config->revenueThreshold = 0;
    EXPECT_EQ(Select(choice), "ours") << "after ten seconds of silence";
    ours->isReady = false;
    EXPECT_EQ(Select(choice), "nobody");
}

TEST_F(SelectorTest, OursGoesFirstOnceInAnInterval) {
    config->cpAdInterval = 2;
    config->crossPromoMaxNumber = 2;
    config->revenueThreshold = 5;  // holds for partners only
    paid->revenue = 1;
    RazirChoice choice(TypeOf<IRewardedAdResult>());
    paid->isReady = ours->isReady = true;
    std::string order;
    for (int i = 0; i < 9; ++i) {
        auto chosen = Select(choice);
        order += chosen[0];
        Finish(choice, chosen == "ours", false);  // failed, so it doesn't count
        Finish(choice, chosen == "ours");
    }
    EXPECT_EQ(order, "ppoppoppp") << "and no more than its number";
    paid->isReady = false;
    EXPECT_EQ(Select(choice), "nobody");
    EXPECT_EQ(Select(choice, true), "ours") << "a player is waiting";
}

TEST_F(SelectorTest, OursCanBeSwitchedOff) {
    config->cpAdInterval = Configuration::RazirSelectorAdUnitConfig::Never;
    RazirChoice choice(TypeOf<IRewardedAdResult>());
    ours->isReady = true;
    EXPECT_EQ(Select(choice), "paid") << "though it isn't ready";
}

/// A banner asks again every 25 seconds: warnings would fill the log.
TEST_F(SelectorTest, NobodyIsChosenWithoutAWarningWhenThereAreNoProviders) {
    RazirChoice choice(TypeOf<IRewardedAdResult>());
    log.Clear();
    auto selection = choice.Select({}, "shop", false, CancellationToken());
    ASSERT_TRUE(selection.IsDone());
    EXPECT_EQ(selection.Result(), nullptr);
    EXPECT_EQ(log.Count(LogLevel::Warning), 0);
}

TEST_F(SelectorTest, TheFirstToReportIsChosenWhenNobodyIsReady) {
    FirstReadyChoice choice(TypeOf<IRewardedAdResult>());
    auto selection = choice.Select({paid, ours}, "shop", false, CancellationToken());
    ours->Tell(AdState::PrepareFailed);
    ASSERT_TRUE(selection.IsDone());
    EXPECT_EQ(selection.Result(), ours.get());
    EXPECT_EQ(paid->preparations, 1);
}

TEST_F(SelectorTest, WhoGetsReadyWithoutAReportIsChosenWhenTheTimeIsOver) {
    FirstReadyChoice choice(TypeOf<IRewardedAdResult>());
    paid->preparing = [this] { paid->isReady = true; };
    EXPECT_EQ(Select(choice), "paid");
}

TEST_F(SelectorTest, AFavouriteIsWaitedForThoughAnotherIsReady) {
    CrossPromoFirstChoice oursFirst(TypeOf<IRewardedAdResult>());
    CrossPromoLastChoice oursLast(TypeOf<IRewardedAdResult>());
    for (auto isOurs : {true, false}) {
        auto& choice = isOurs ? static_cast<Choice&>(oursFirst) : oursLast;
        auto favourite = isOurs ? std::static_pointer_cast<ScriptedProvider>(ours) : paid;
        paid->isReady = ours->isReady = true;
        favourite->isReady = false;
        EXPECT_EQ(Select(choice), isOurs ? "paid" : "ours") << "the favourite didn't answer";
        favourite->preparing = [favourite = favourite.get()] { favourite->Tell(AdState::Ready); };
        EXPECT_EQ(Select(choice), isOurs ? "ours" : "paid");
    }
}

TEST_F(SelectorTest, TheServerChangesTheSettings) {
    RazirFirebaseConfigurationImporter importer(TypeOf<IRewardedAdResult>());
    importer.ImportConfig(*node);
    auto after = [&](RazirFirebaseConfigurationImporter::Values values) {
        *config = {};
        importer.GetConfiguration(values);
        return Format("{0} {1} {2}", config->cpAdInterval, config->crossPromoMaxNumber,
                      config->revenueThreshold);
    };
    EXPECT_EQ(after({{"CPRewardedInterval", "5"}, {"QuibRewardedInterval", "2"}}), "5 0 0");
    EXPECT_EQ(after({{"QuibRewardedInterval", "-1"}, {"QuibRewardedMaxNumber", "3"}}), "-1 3 0");
    EXPECT_EQ(after({{"CPRewardedInterval", ""}, {"QuibRewardedInterval", "2"}}), "0 0 0");
    EXPECT_EQ(after({{"CPRewardedMaxNumber", "abc"}, {"MediationRewardedRevenueThreshold", "1,299.50"}}),
              "0 0 1299.5");
    EXPECT_EQ(after({{"CPBannerInterval", "5"}}), "0 0 0");
}

/// The plug-in for remote values never answers.
class RemoteSettingsTest : public ServicesTest {
protected:
    int SecondsToSelect(Choice& choice) {
        auto selection = choice.Select({paid, ours}, "shop", true, CancellationToken());
        auto seconds = 0;
        for (; seconds < 70 && !selection.IsDone(); ++seconds) app.Advance(1s);
        return seconds;
    }
    std::shared_ptr<ScriptedPaidProvider> paid = std::make_shared<ScriptedPaidProvider>();
    std::shared_ptr<ScriptedCrossPromoProvider> ours = std::make_shared<ScriptedCrossPromoProvider>();
};

TEST_F(RemoteSettingsTest, AreWaitedForOnceAndNotFromWhoHasFailedToStart) {
    paid->isReady = ours->isReady = true;
    for (auto hasStarted : {true, false}) {
        if (!hasStarted)
            android.AddClass(Firebase::AndroidFirebaseRemoteConfig::FirebaseRemoteConfigJavaClass,
                             {{"getInstance", [](auto&) -> JavaValue { throw JavaError("missing"); }}});
        Start(R"("RazirSelectorConfigNode":{"rewardedVideoConfiguration":{}})");
        RazirChoice choice(TypeOf<IRewardedAdResult>());
        EXPECT_EQ(SecondsToSelect(choice), hasStarted ? 10 : 0);
        EXPECT_EQ(SecondsToSelect(choice), 0);
        Core::ShutDown(true);
        app.Advance(20ms);
    }
}

}  // namespace
}  // namespace Veltrane::Advertisements
