#include <cmath>

#include "platform/vendors/BillboardKit.h"
#include "sdk/ads/AdvertisementsService.h"
#include "sdk/ads/RegisterTypes.h"
#include "sdk/business/BusinessLogicService.h"
#include "sdk/business/RegisterTypes.h"
#include "sdk/config/ConfigTools.h"
#include "tests/sdk/services/ServicesTest.h"

namespace Veltrane::BusinessLogic {

class TestPurchases : public CoreService, public IInAppPurchasesService {
public:
    static void Describe(TypeBuilder<TestPurchases>&) {}

protected:
    void Initialize() override {}
    void Deinitialize() override {}
};

namespace {

using namespace Advertisements;

struct Registered {
    Registered() {
        auto& types = TypeRegistry::Instance();
        RegisterCoreTypes(types);
        RegisterServicesTypes(types);
        RegisterAdsTypes(types);
        RegisterBusinessTypes(types);
        types.Add<TestPurchases, CoreService>("Tests.TestPurchases");
    }
};

class BusinessLogicServiceTest : private Registered, public ServicesTest {
protected:
    BusinessLogicServiceTest()
        : ServicesTest({&TypeOf<AdvertisementsService>(), &TypeOf<BusinessLogicService>(),
                        &TypeOf<TestPurchases>()}) {}

    void StartWith(const std::string& node = "{}") {
        Start(std::string(Asking) + R"(,"businessLogic":)" + node);
        network.isInitialized = true;
        Forget();
    }
    void Restart() {
        Core::ShutDown(true);
        app.Advance(20ms);
        Start();
        Forget();
    }
    void Forget() {
        calls.clear();
        network.calls.clear();
        attribution.calls.clear();
    }
    void Earn(double revenue) {
        Core::GetService<IAdvertisementsService>()->AdImpression.Raise(
            std::make_shared<const AdImpressionInfo>("Medley", "shop", revenue, "net", "banner", "unit"));
    }
    void FetchValues(const Entries& values) { Answer(remote, "FetchSucceeded", {Delivery(true, values)}); }
    /// Names of the events that the analytics got.
    std::vector<std::string> Events() {
        constexpr std::string_view Begin = "Analytics.logEvent(";
        std::vector<std::string> names;
        for (std::string_view call : calls) {
            if (!call.starts_with(Begin)) continue;
            call.remove_prefix(Begin.size());
            names.emplace_back(call.substr(0, call.find_first_of(",)")));
        }
        return names;
    }
};

TEST_F(BusinessLogicServiceTest, EachThresholdOfLifetimeRevenueIsToldOnce) {
    StartWith();
    Earn(0.05);
    Earn(0.3);
    EXPECT_THAT(Events(), ElementsAre("ad_impression", "ad_revenue_over_0_1", "ad_revenue_over_0_2",
                                      "ad_revenue_over_0_3", "ad_impression"));
    EXPECT_THAT(network.calls,
                ElementsAre("ad_revenue_0_10_usd", "ad_revenue_0_20_usd", "ad_revenue_0_30_usd"));
    EXPECT_THAT(attribution.calls, ElementsAre("LogAdRevenue net 2 USD ad_unit=banner",
                                               "LogAdRevenue net 2 USD ad_unit=banner"));
    EXPECT_EQ(Storage::Current().GetString("ZQ_LIFETIME_REVENUE"), "0.35");
    Restart();
    Earn(0.01);
    EXPECT_THAT(Events(), ElementsAre("ad_impression"));
}

TEST_F(BusinessLogicServiceTest, AnImpressionOnAnotherThreadCountsInTheNextFrame) {
    StartWith();
    std::thread([&] { Earn(1); }).join();
    EXPECT_THAT(Events(), ElementsAre("ad_impression"));
    EXPECT_FALSE(Storage::Current().Has("ZQ_LIFETIME_REVENUE"));
    app.Advance(0s);
    EXPECT_EQ(Storage::Current().GetString("ZQ_LIFETIME_REVENUE"), "1");
}

TEST_F(BusinessLogicServiceTest, RemoteValuesChooseWhoHears) {
    StartWith();
    Storage::Current().SetString("RAZIR_ad_source", "friends");
    Earn(0.31);  // before the values: for good
    FetchValues({{"AF_TRACKING_IMPRESSION", "true"},
                 {"FB_REVENUE_BLACKLIST", " friends , others"},
                 {"AD_REVENUE_DYNAMIC_MMP", "True"},
                 {"AD_REVENUE_DYNAMIC_THRESHOLD", "0.5"}});
    Forget();
    Earn(0.2);
    EXPECT_THAT(attribution.calls,
                ElementsAre("ad_revenue_over_0_4", "ad_revenue_over_0_5", "ad_revenue_dynamic_mmp",
                            "LogAdRevenue net 2 USD ad_unit=banner"));
    EXPECT_THAT(network.calls, IsEmpty());
    Restart();
    Earn(0.2);
    EXPECT_THAT(attribution.calls, Contains("ad_revenue_over_0_7"));
    EXPECT_THAT(attribution.calls, Not(Contains("ad_revenue_dynamic_mmp"))) << "told before";

    FetchValues({{"AF_TRACKING_IMPRESSION", "true"}, {"AF_REVENUE_WHITELIST", "others"}});
    Forget();
    Earn(0.5);
    EXPECT_THAT(attribution.calls, ElementsAre("LogAdRevenue net 2 USD ad_unit=banner"));
}

TEST_F(BusinessLogicServiceTest, APatchOfTheThresholdsCountsFromTheNextImpression) {
    StartWith();
    Earn(1.2);
    FetchValues({{"AF_TRACKING_IMPRESSION", "true"}});
    ConfigTools::ApplyPatch(R"({"businessLogic":{"firebaseAdRevenueThresholds":{"thresholds":[2,1.5,0.7]},
                                                 "mmpAdRevenueThresholds":{"thresholds":[1.6]}}})");
    Forget();
    Earn(0.9);
    EXPECT_THAT(Events(), ElementsAre("ad_revenue_over_1_5", "ad_revenue_over_2", "ad_impression"));
    EXPECT_THAT(attribution.calls, Contains("ad_revenue_over_1_6"));
}

/// A patch names thresholds by their positions in the configuration, where 0 may be missing.
TEST_F(BusinessLogicServiceTest, APatchFindsTheThresholdThatItChanges) {
    StartWith(R"({"mmpAdRevenueThresholds":{"thresholds":[0.5,1],"eventsEnabled":true}})");
    ConfigTools::ApplyPatch(R"({"businessLogic":{"mmpAdRevenueThresholds":{"thresholds":[0.6]}}})");
    Earn(1);
    EXPECT_THAT(attribution.calls, ElementsAre("ad_revenue_over_0_6", "ad_revenue_over_1",
                                               "LogAdRevenue net 2 USD ad_unit=banner"));
}

TEST_F(BusinessLogicServiceTest, ARevenueThatIsNoNumberCountsNothing) {
    Storage::Current().SetString("ZQ_LIFETIME_REVENUE", "nan");
    StartWith();
    for (auto none : {std::nan(""), HUGE_VAL}) Earn(none);
    Earn(0.15);
    EXPECT_EQ(Storage::Current().GetString("ZQ_LIFETIME_REVENUE"), "0.15");
    EXPECT_THAT(Events(), Contains("ad_revenue_over_0_1"));
}

TEST_F(BusinessLogicServiceTest, TheNodesSwitchesCountWithoutRemoteValues) {
    StartWith(
        R"({"importFirebaseConfig":false,"useDynamicRevenueFb":true,"facebookAdRevenueThresholds":{}})");
    Earn(0.05);
    EXPECT_THAT(network.calls, ElementsAre("ad_revenue_dynamic_fb"));
}

TEST_F(BusinessLogicServiceTest, TellsHowAdvertisementsWent) {
    StartWith(R"({"mmpMediationClickedEvents":true})");
    auto ads = Core::GetService<IAdvertisementsService>();
    auto rewarded = AdvertisementsServiceExtensions::GetRewardedController(ads);
    auto banner = AdvertisementsServiceExtensions::GetBannerController(ads);
    auto end = std::make_shared<RewardedAdResult>("shop");
    for (auto isSuccess : {true, false}) {
        rewarded->WillShow.Raise();
        for (int times = 0; times < 2; ++times) rewarded->Clicked.Raise();
        end->WasSuccess = isSuccess;
        rewarded->Finished.Raise(end);
    }
    rewarded->Ready.Raise();
    EXPECT_THAT(Events(), ElementsAre("ad", "ad_video", "ad_fail", "ad_fill"));
    for (int times = 0; times < 2; ++times) banner->Clicked.Raise();
    EXPECT_EQ(std::ranges::count(attribution.calls, "mediation_click"), 4);
    FetchValues({{"MEDIATION_CLICK_MMP", "false"}});
    banner->Clicked.Raise();
    EXPECT_EQ(std::ranges::count(attribution.calls, "mediation_click"), 4) << "switched off";
}

class PayingBillboards : public BillboardKit {
public:
    bool IsInitialized() const override { return true; }
    void Initialize() override {}
    void Add(Placement&) override {}
    void Remove(Placement&) override {}
};

TEST_F(BusinessLogicServiceTest, WhatBillboardsEarnCountsToo) {
    PayingBillboards billboards;
    StartWith();
    billboards.ImpressionPaid.Raise(BillboardKit::Impression{"street", 0.2});
    EXPECT_THAT(attribution.calls, Contains("LogAdRevenue gadsme 3 USD ad_unit=gadsme"));
    EXPECT_EQ(Storage::Current().GetString("ZQ_LIFETIME_REVENUE"), "0.2");
}

TEST_F(BusinessLogicServiceTest, TheAnalyticsKnowWhereThePlayerCameFrom) {
    StartWith();
    auto service = Core::GetService<Attribution::IAttributionService>();
    service->ConversionDataReceived.Raise(Attribution::IAttributionService::Data{{"af_status", "Non-organic"},
                                                                                 {"media_source", "friends"},
                                                                                 {"campaign", int64_t(7)},
                                                                                 {"af_ad", nullptr}});
    EXPECT_THAT(calls, ElementsAre("Analytics.setUserProperty(ad_network, friends)",
                                   "Analytics.setUserProperty(campaign, 7)"));
    EXPECT_EQ(Storage::Current().GetString("RAZIR_ad_source"), "friends");
    service->ConversionDataReceived.Raise(
        Attribution::IAttributionService::Data{{"af_status", "Organic"}, {"media_source", "friends"}});
    EXPECT_EQ(Storage::Current().GetString("RAZIR_ad_source"), "organic");
}

TEST_F(BusinessLogicServiceTest, CountsPurchasesButNotWhatIsNone) {
    StartWith();
    FetchValues({{"IAP_REVENUE_MMP_THRESHOLD_LIST", "1,5,, word,-2"}});
    Forget();
    auto& purchases = *Core::GetService<IInAppPurchasesService>();
    Purchase good{.hasSucceeded = true, .productId = "gold", .baseCost = "6"};
    auto restored = good, failed = good, subscription = good;
    restored.isRestored = true;
    failed.hasSucceeded = false;
    subscription.isSubscription = true;
    for (auto& none : {restored, failed, subscription}) purchases.PurchaseUpdated.Raise(none);
    auto service = Core::GetService<IBusinessLogicService>();
    auto status = service->PurchaseStatus();
    EXPECT_FALSE(status->WasPurchaseMade());
    service->TrackCustomPurchase(6, "USD", "gold");  // a purchase, but adds nothing to the revenue
    EXPECT_TRUE(status->WasPurchaseMade());
    Forget();

    purchases.PurchaseUpdated.Raise(good);
    EXPECT_THAT(network.calls, ElementsAre("custom_iap_fb_sdk"));
    EXPECT_THAT(attribution.calls, ElementsAre("iap_revenue_over_1_mmp", "iap_revenue_over_5_mmp"));
    purchases.SubscriptionRenewed.Raise(subscription);
    EXPECT_EQ(Storage::Current().GetString("ZQ_LIFETIME_IAP_REVENUE"), "12");
    for (auto cost : {"1,299.50", "1,5", "1234,567", "gold"}) {
        good.baseCost = cost;
        purchases.PurchaseUpdated.Raise(good);
    }
    EXPECT_EQ(Storage::Current().GetString("ZQ_LIFETIME_IAP_REVENUE"), "1311.5");
    auto time = status->LastPurchaseTime();
    Restart();
    EXPECT_EQ(Core::GetService<IBusinessLogicService>()->PurchaseStatus()->LastPurchaseTime(),
              (DateTime{std::chrono::floor<std::chrono::seconds>(time.ticks)}));
}

}  // namespace
}  // namespace Veltrane::BusinessLogic
