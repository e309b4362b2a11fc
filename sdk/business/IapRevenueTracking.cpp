/*
 * Filters purchases and renewals and passes them to TrackPurchase(), which raises the saved total
 * revenue and then lets two calculators, one per vendor, report the thresholds that the total has
 * newly reached. Custom purchases leave the total alone. Both paths call TrackForSelector(), which
 * saves that and when the player bought something and raises PurchaseMade. The thresholds come
 * from the configuration or from remote values, and the list set last applies.
 */
#include "sdk/business/IapRevenueTracking.h"

#include <algorithm>

#include "platform/storage/Storage.h"
#include "sdk/business/RemoteTexts.h"
#include "sdk/core/Core.h"
#include "sdk/json/DateTimeText.h"
#include "sdk/log/Log.h"
#include "sdk/services/IAttributionService.h"
#include "sdk/services/IFacebookService.h"

namespace Veltrane::BusinessLogic {

using Configuration::BusinessLogicConfigNode;
using Firebase::RemoteValues;

namespace {

constexpr const char* PurchaseEvent = "custom_iap_fb_sdk";

/// The threshold as it appears in the names of events, for example "5", or "0_500" for half a dollar.
std::string NameOf(float threshold) {
    // Rounds to three decimals: 5 becomes "5.000" and loses its ending, 0.5 becomes "0.500" and
    // then "0_500". Thresholds that round to the same text share a name.
    auto text = Format("{0:F3}", threshold);
    if (text.ends_with(".000")) return text.substr(0, text.size() - 4);
    std::ranges::replace(text, '.', '_');
    return text;
}

/// Month/day/year and the time, for example "05/01/2024 17:30:00" for the first of May.
std::string InvariantText(DateTime time) {
    auto iso = ToText(time);
    // Cuts the parts out by position, so ToText() has to start with year, month and day in fixed
    // widths.
    return iso.substr(5, 2) + "/" + iso.substr(8, 2) + "/" + iso.substr(0, 4) + " " + iso.substr(11);
}

/// Reads a list of thresholds from a remote value, without sorting it. A threshold is reported only after all
/// thresholds before it in the list, even if they are greater.
void ReadThresholdList(const RemoteValues& remoteConfig, const char* key, ThresholdCalculator& thresholds) {
    auto text = remoteConfig.Find(key);
    if (!text) return;
    // The 0 is reached even without revenue and fills the first place, which CalculateThreshold()
    // never reports. The text "5, 10" gives {0, 5, 10}, so 5 is the first threshold to be
    // reported. Events are turned on here, whatever the configuration says.
    ThresholdCalculator::Configuration configuration{{0}, true};
    for (auto& piece : PiecesOf(*text)) {
        auto threshold = static_cast<float>(ParseAmount(piece).value_or(0));
        if (threshold > 0) configuration.thresholds.push_back(threshold);
    }
    thresholds.UpdateConfiguration(std::move(configuration));
}

}  // namespace

// The calculators compare their thresholds with the loaded total at once, so lifetimeRevenue must
// be initialized before them. The order of the declarations in the class decides this.
IapRevenueTracking::IapRevenueTracking(const BusinessLogicConfigNode& configNode)
    : eventHistory(std::make_shared<EventHistory>("IapRevenueTracking")),
      lifetimeRevenue(std::make_shared<LifetimeRevenue>(LifetimeRevenueKey)),
      mmpThresholds(configNode.mmpIapRevenueThresholds, lifetimeRevenue),
      facebookThresholds(configNode.facebookIapRevenueThresholds, lifetimeRevenue),
      wasPurchaseMade(Storage::Current().GetInt(PurchaseMadePrefsKey) != 0) {
    auto text = Storage::Current().GetString(LastPurchaseTimePrefsKey);
    if (auto time = ParseDateTime(text)) {
        lastPurchaseTime = *time;
    } else {
        Log::WarningFormat("Failed to parse last purchase time: {0}.", text);
    }
}

void IapRevenueTracking::OnPurchaseUpdated(const Purchase& purchase) {
    // Subscriptions are left to OnSubscriptionRenewed(), so one that reaches both methods is
    // counted once.
    if (purchase.isRestored || !purchase.hasSucceeded || purchase.isSubscription) return;
    Log::InfoFormat("{0} :: {1} :: PurchaseUpdated {2}, BaseCost => {3}", "BusinessLogicService",
                    "PurchaseUpdated", purchase.productId, purchase.baseCost);
    TrackPurchase(purchase);
}

void IapRevenueTracking::OnSubscriptionRenewed(const Purchase& purchase) {
    if (!purchase.hasSucceeded || !purchase.isSubscription) return;
    Log::InfoFormat("{0} :: {1} :: SubscriptionUpdated {2}, BaseCost => {3}", "BusinessLogicService",
                    "SubscriptionUpdated", purchase.productId, purchase.baseCost);
    TrackPurchase(purchase);
}

void IapRevenueTracking::TrackPurchase(const Purchase& purchase) {
    // Must come before the calculators run, because they read this total. If it rises from 4.99 to
    // 9.98 and the list is {0, 5, 10}, the event for 5 is sent. A price that can't be parsed
    // leaves the total unchanged, but the purchase is still reported.
    if (auto cost = ParseAmount(purchase.baseCost)) lifetimeRevenue->Increase(*cost);
    auto network = Core::GetService<Facebook::IFacebookService>();
    auto attribution = Core::GetService<Attribution::IAttributionService>();
    if (network) network->LogEvent(PurchaseEvent);
    mmpThresholds.CalculateThreshold([&](float threshold) {
        if (!attribution) return;
        auto name = "iap_revenue_over_" + NameOf(threshold) + "_mmp";
        attribution->SendEvent(name);
        eventHistory->AddToHistory(name);
    });
    facebookThresholds.CalculateThreshold([&](float threshold) {
        if (!network) return;
        auto name = "iap_revenue_over_" + NameOf(threshold) + "_fb";
        network->LogEvent(name);
        eventHistory->AddToHistory(name);
    });
    TrackForSelector();
}

void IapRevenueTracking::TrackCustomPurchase() {
    // Comes before the check below, so that the purchase is remembered even if the service is
    // missing.
    TrackForSelector();
    auto network = Core::GetService<Facebook::IFacebookService>();
    if (!network) return;
    network->LogEvent(PurchaseEvent);
    eventHistory->AddToHistory(PurchaseEvent);
    Log::InfoFormat("{0} :: {1}", "BusinessLogicService", "TrackCustomPurchase");
}

void IapRevenueTracking::TrackForSelector() {
    auto& storage = Storage::Current();
    wasPurchaseMade = true;
    storage.SetInt(PurchaseMadePrefsKey, 1);
    lastPurchaseTime = Clock::Current().Now();
    storage.SetString(LastPurchaseTimePrefsKey, InvariantText(lastPurchaseTime));
    // Raised last, so that receivers already see the new status and time.
    PurchaseMade.RaiseLogged("Error after a purchase: ");
}

void IapRevenueTracking::UseThresholds(const BusinessLogicConfigNode& configNode) {
    mmpThresholds.UpdateConfiguration(configNode.mmpIapRevenueThresholds);
    facebookThresholds.UpdateConfiguration(configNode.facebookIapRevenueThresholds);
}

void IapRevenueTracking::SetConfiguration(const BusinessLogicConfigNode& configNode,
                                          const RemoteValues* remoteConfig) {
    if (!configNode.importFirebaseConfig || !remoteConfig) return;
    ReadThresholdList(*remoteConfig, "IAP_REVENUE_FB_THRESHOLD_LIST", facebookThresholds);
    ReadThresholdList(*remoteConfig, "IAP_REVENUE_MMP_THRESHOLD_LIST", mmpThresholds);
}

void IapRevenueTracking::ClearPurchaseStatus() {
    // The total revenue and the positions in the threshold lists stay, so thresholds passed
    // earlier aren't reported again.
    wasPurchaseMade = false;
    lastPurchaseTime = {};
    Storage::Current().Delete(PurchaseMadePrefsKey);
    Storage::Current().Delete(LastPurchaseTimePrefsKey);
    Log::InfoFormat("{0} :: {1}", "BusinessLogicService", "ClearPurchaseStatus");
}

}  // namespace Veltrane::BusinessLogic
