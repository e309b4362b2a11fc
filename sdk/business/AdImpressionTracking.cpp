/*
 * Reports each ad impression to Firebase and the attribution service on the calling thread, and
 * passes its revenue to the main thread, where it is added to the lifetime total. Three threshold
 * calculators share that total and call back into this class, which sends the matching event to
 * Firebase, the attribution service or Facebook. The last two also depend on the network that
 * brought the player. A separate event with an adjustable threshold is checked after them. The
 * configuration and remote values set the thresholds, the network lists and the receivers of that
 * event.
 */
#include "sdk/business/AdImpressionTracking.h"

#include <algorithm>

#include "platform/storage/Storage.h"
#include "sdk/ads/mediation/MediationUtils.h"
#include "sdk/business/CustomAdImpressionInfo.h"
#include "sdk/business/RemoteTexts.h"
#include "sdk/core/Core.h"
#include "sdk/log/Log.h"
#include "sdk/util/ThreadUtility.h"

namespace Veltrane::BusinessLogic {

using Advertisements::Mediation::MediationUtils;
using Attribution::AdRevenueMediation;
using Configuration::BusinessLogicConfigNode;
using Firebase::RemoteValues;

namespace {

// Keep this equal to the initial value of dynamicAdRevenueThreshold in the header: the constructor
// compares the total with this constant, but SendDynamicAdRevenueEvent() compares it with the
// member.
constexpr double DefaultDynamicThreshold = 0.05;

AdRevenueMediation MediationNamed(const std::string& name) {
    if (name == MediationUtils::MediationName) return AdRevenueMediation::PrimaryMediation;
    return name == CustomAdImpressionInfo::AppLovinMaxName ? AdRevenueMediation::AppLovinMax
                                                           : AdRevenueMediation::Custom;
}

/// The name of the event for a threshold, for example "ad_revenue_over_0_1".
std::string OverThreshold(float threshold) {
    auto text = "ad_revenue_over_" + NumberText(threshold);
    // Firebase allows only letters, digits and underscores in the names of events, so the point in
    // 0.1 has to go.
    std::ranges::replace(text, '.', '_');
    return text;
}

// A null config or a missing key gives an empty set, which Sources::Allow() treats as no
// restriction.
std::set<std::string> SourcesIn(const RemoteValues* config, const char* key) {
    auto text = config ? config->Find(key) : nullptr;
    if (!text) return {};
    auto pieces = PiecesOf(*text);
    return {pieces.begin(), pieces.end()};
}

}  // namespace

// Members are initialized in the order of their declaration, so lifetimeRevenue must stay declared
// before the calculators and the flag that use it. If the total is already 0.07 at the start, the
// flag begins as true and the dynamic event isn't sent again for the default threshold of 0.05.
AdImpressionTracking::AdImpressionTracking(const BusinessLogicConfigNode& configNode)
    : eventHistory(std::make_shared<EventHistory>("AdImpressionTracking")),
      lifetimeRevenue(std::make_shared<LifetimeRevenue>(LifetimeRevenueKey)),
      firebaseThresholds(configNode.firebaseAdRevenueThresholds, lifetimeRevenue),
      mmpThresholds(configNode.mmpAdRevenueThresholds, lifetimeRevenue),
      facebookThresholds(configNode.facebookAdRevenueThresholds, lifetimeRevenue),
      dynamicAdRevenueReached(lifetimeRevenue->Revenue() >= DefaultDynamicThreshold),
      firebaseService(Core::ShareService<Firebase::IFirebaseService>()),
      attributionService(Core::ShareService<Attribution::IAttributionService>()),
      facebookService(Core::ShareService<Facebook::IFacebookService>()) {}

void AdImpressionTracking::TrackAdImpression(const Advertisements::IAdImpressionInfo& impressionData) {
    auto revenue = impressionData.Revenue();
    // The revenue is copied because the task may run after the caller's impression data is gone.
    // The weak pointer lets the tracker be destroyed while the task waits; that revenue is then
    // not counted. This works only if a shared_ptr owns the tracker, since weak_from_this() is
    // empty otherwise.
    Utility::ThreadUtility::ExecuteOnMainThread([known = weak_from_this(), revenue] {
        if (auto self = known.lock()) self->TrackRevenue(revenue);
    });

    // The rest stays on the calling thread and touches neither the revenue total nor the
    // thresholds.
    auto mediation = MediationNamed(impressionData.Mediation());
    auto isPrimary = mediation == AdRevenueMediation::PrimaryMediation;
    auto network = impressionData.AdNetwork(), format = impressionData.AdFormat();
    if (firebaseService) {
        firebaseService->LogEvent("ad_impression",
                                  {{"ad_platform", isPrimary ? MediationUtils::MediationName : "appLovinMAX"},
                                   {"ad_source", network},
                                   {"ad_format", format},
                                   {"ad_unit_name", impressionData.Placement()},
                                   {"currency", "USD"},
                                   {"value", revenue}});
    }
    if (attributionService)
        attributionService->LogAdRevenue(network, mediation, revenue, "USD", {{"ad_unit", format}});
    if (firebaseService || attributionService) {
        eventHistory->AddToHistory(
            Format("ad impression :{0} revenue {1} ({2}/{3}) ", format, revenue, ToText(mediation), network));
    }
}

// Events for thresholds of the total ad revenue

void AdImpressionTracking::TrackRevenue(double revenue) {
    // The total must grow first. Otherwise SendDynamicAdRevenueEvent() would compare the old total
    // and send its event one impression late.
    lifetimeRevenue->Increase(revenue);
    firebaseThresholds.CalculateThreshold([this](float threshold) { OnFirebaseThreshold(threshold); });
    mmpThresholds.CalculateThreshold([this](float threshold) { OnMmpThreshold(threshold); });
    facebookThresholds.CalculateThreshold([this](float threshold) { OnFacebookThreshold(threshold); });
    SendDynamicAdRevenueEvent();
}

void AdImpressionTracking::OnFirebaseThreshold(float threshold) {
    // Unlike the other two vendors, Firebase gets its thresholds whatever network brought the
    // player.
    if (!firebaseService) return;
    firebaseService->LogEventOnce(OverThreshold(threshold));
    eventHistory->AddToHistory("firebase: ad_revenue_over_" + NumberText(threshold));
}

void AdImpressionTracking::OnMmpThreshold(float threshold) {
    // Allow() comes first, so its decision is logged even if there is no attribution service.
    if (!mmpSources.Allow("IsMmpWhitelisted") || !attributionService) return;
    attributionService->SendEvent(OverThreshold(threshold));
    eventHistory->AddToHistory("ad_revenue_over_" + NumberText(threshold));
}

void AdImpressionTracking::OnFacebookThreshold(float threshold) {
    if (!facebookSources.Allow("IsFbWhitelisted") || !facebookService) return;
    // Two decimals are always written, so 0.1 gives "ad_revenue_0_10_usd". Thresholds that differ
    // only after the second decimal would share a name.
    auto name = Format("ad_revenue_{0:F2}_usd", threshold);
    std::ranges::replace(name, '.', '_');
    facebookService->LogEvent(name);
    eventHistory->AddToHistory(name);
}

bool AdImpressionTracking::Sources::Allow(std::string_view test) const {
    auto source = Storage::Current().GetString(AdSourceKey, "unknown");
    // A network in both sets is denied. If nothing is stored, the source is "unknown", which a
    // non-empty `allowed` refuses unless it lists that very word.
    auto isAllowed = !denied.contains(source) && (allowed.empty() || allowed.contains(source));
    Log::InfoFormat("{0} :: {1} :: source=>{2} :: isWhitelisted=>{3}", "AdImpressionTracking", test, source,
                    isAllowed);
    return isAllowed;
}

void AdImpressionTracking::SendDynamicAdRevenueEvent() {
    if (dynamicAdRevenueReached || !(dynamicAdRevenueFacebook || dynamicAdRevenueMmp)) return;
    if (lifetimeRevenue->Revenue() < dynamicAdRevenueThreshold) return;
    // Set before the services are checked, so the event counts as done even if no vendor is there
    // to receive it.
    dynamicAdRevenueReached = true;
    if (dynamicAdRevenueFacebook && facebookService) {
        facebookService->LogEvent("ad_revenue_dynamic_fb");
        eventHistory->AddToHistory("ad_revenue_dynamic_fb");
    }
    if (dynamicAdRevenueMmp && attributionService) {
        attributionService->SendEvent("ad_revenue_dynamic_mmp");
        eventHistory->AddToHistory("ad_revenue_dynamic_mmp");
    }
}

// Applying the configuration and remote values

void AdImpressionTracking::UseThresholds(const BusinessLogicConfigNode& configNode) {
    firebaseThresholds.UpdateConfiguration(configNode.firebaseAdRevenueThresholds);
    mmpThresholds.UpdateConfiguration(configNode.mmpAdRevenueThresholds);
    facebookThresholds.UpdateConfiguration(configNode.facebookAdRevenueThresholds);
}

void AdImpressionTracking::SetConfiguration(const BusinessLogicConfigNode& configNode,
                                            const RemoteValues* config) {
    // In this case the remote values are ignored, and the network lists and the dynamic threshold
    // stay as they are.
    if (!configNode.importFirebaseConfig) {
        dynamicAdRevenueFacebook = configNode.useDynamicRevenueFb;
        dynamicAdRevenueMmp = configNode.useDynamicRevenueMmp;
        return;
    }
    // Both lists are replaced before the check for null, so a call without remote values empties
    // them and thereby allows all networks.
    facebookSources = {SourcesIn(config, "FB_REVENUE_WHITELIST"), SourcesIn(config, "FB_REVENUE_BLACKLIST")};
    mmpSources = {SourcesIn(config, "AF_REVENUE_WHITELIST"), SourcesIn(config, "AF_REVENUE_BLACKLIST")};
    if (!config) return;
    PrepareDynamicAdRevenue(*config);
    if (IsTrue(config->Find("AF_TRACKING_IMPRESSION"))) mmpThresholds.EnableEvents();
}

/// Reads from the remote values at which revenue SendDynamicAdRevenueEvent() sends its event, and to which
/// vendors. Remote values can't disable the event for a vendor if the configuration enables it.
void AdImpressionTracking::PrepareDynamicAdRevenue(const RemoteValues& config) {
    if (IsTrue(config.Find("AD_REVENUE_DYNAMIC_FB"))) dynamicAdRevenueFacebook = true;
    if (IsTrue(config.Find("AD_REVENUE_DYNAMIC_MMP"))) dynamicAdRevenueMmp = true;
    if (!dynamicAdRevenueFacebook && !dynamicAdRevenueMmp) return;
    // If the value is missing, the current threshold stays; if its text isn't an amount, the
    // default of 0.05 applies.
    if (auto text = config.Find("AD_REVENUE_DYNAMIC_THRESHOLD"))
        dynamicAdRevenueThreshold = ParseAmount(*text).value_or(DefaultDynamicThreshold);
    // Computed again because the threshold may have changed. With a total of 0.07, the constructor
    // set the flag to true; a remote threshold of 0.5 makes it false, so the event can still be
    // sent. If the total is already 0.6, the flag is true and no event follows.
    dynamicAdRevenueReached = lifetimeRevenue->Revenue() >= dynamicAdRevenueThreshold;
}

}  // namespace Veltrane::BusinessLogic
