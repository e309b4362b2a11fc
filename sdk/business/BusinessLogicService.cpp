/*
 * Connects the SDK's services to three trackers, for purchases, ad revenue and basic analytics.
 * Initialize() reads the configuration, creates the trackers from it and then subscribes to the
 * services that exist. Configuration reaches the trackers through ApplyConfiguration(), from the
 * first start, a remote fetch or a patch, and remote values are passed along with the local ones.
 * Subscriptions are collected in `connections` and end together in Deinitialize(), while callbacks
 * of a fetch are held back by the `running` token.
 */
#include "sdk/business/BusinessLogicService.h"

#include "platform/core/TypeRegistry.h"
#include "platform/vendors/BillboardKit.h"
#include "sdk/business/CustomAdImpressionInfo.h"
#include "sdk/business/ModuleIds.h"
#include "sdk/config/Config.h"
#include "sdk/core/Core.h"
#include "sdk/core/ServiceAttributes.h"
#include "sdk/json/Json.h"
#include "sdk/log/Log.h"
#include "sdk/util/CoreModuleInfo.h"

namespace Veltrane::BusinessLogic {

using Advertisements::IAdvertisementsService;
using Attribution::AdRevenueMediation;
using Attribution::IAttributionService;
using Configuration::BusinessLogicConfigNode;
using Firebase::IFirebaseRemoteConfigService;
using Firebase::RemoteValues;

namespace {

constexpr std::string_view ServiceName = "BusinessLogicService";

void LogStep(const std::string& step) { Log::InfoFormat("{0} :: {1}", ServiceName, step); }

}  // namespace

// The order matters. The trackers need a validated `configNode`, and the Bind methods need the
// trackers. `running` must exist before BindRemoteValues(), because a weak pointer to an empty
// token is expired at once and the callbacks would then ignore their values.
void BusinessLogicService::Initialize() {
    sharedNode = Core::Config->GetConfigNode<BusinessLogicConfigNode>();
    ReadConfiguration();
    iapRevenueTracking = std::make_unique<IapRevenueTracking>(*configNode);
    adImpressionTracking = std::make_shared<AdImpressionTracking>(*configNode);
    analyticsTracking = std::make_unique<BasicAnalyticsTracking>(*configNode);
    running = std::make_shared<int>();
    BindRemoteValues();
    Keep(sharedNode->UpdatedExternally.Add(this, &BusinessLogicService::ApplyPatch));
    BindPurchases();
    BindAttribution();
    BindAdvertisements();
    BindBillboards();
}

// Drops the token first, so that a fetch still under way finds it expired, and then the
// subscriptions. The trackers stay, so custom impressions and purchases passed in after this still
// reach them.
void BusinessLogicService::Deinitialize() {
    running = nullptr;
    connections.clear();
}

/// Reads the configuration into `configNode` and corrects the values there, not in `sharedNode`: Validate()
/// may reorder lists, but configuration patches find the list elements of `sharedNode` by their index.
void BusinessLogicService::ReadConfiguration() {
    auto section = Core::Config->GetPropertyTree(BusinessLogicConfigNode::ConfigKey);
    // Without a section in the configuration the defaults of the class apply. Either way this is a
    // new object, so the trackers must be given the settings again after each call.
    configNode = section ? Serialization::Json::DeserializeFromPropertyTree<BusinessLogicConfigNode>(*section)
                         : std::make_shared<BusinessLogicConfigNode>();
    configNode->Validate();
}

void BusinessLogicService::BindRemoteValues() {
    auto remote = Core::GetService<IFirebaseRemoteConfigService>();
    // Null tells the trackers to use the local settings alone.
    if (!configNode->importFirebaseConfig || !remote) return ApplyConfiguration(nullptr);
    // Handles values from an update event and from the fetch alike. The weak pointer matters for
    // the fetch: its callbacks aren't in `connections`, so clearing that list can't stop them, and
    // `this` may be used only while the token exists.
    auto apply = [this, alive = std::weak_ptr(running)](const RemoteValues* values) {
        if (!alive.expired()) ApplyConfiguration(values);
    };
    Keep(remote->RemoteConfigUpdated().Add([apply](const RemoteValues& values, auto&) { apply(&values); }));
    // Configures the trackers right away, with values that are already loaded or with the local
    // settings, and doesn't wait for the fetch to answer.
    ApplyKnownValues();
    remote->FetchRemoteConfig([apply](const RemoteValues& values) { apply(&values); },
                              [this, alive = std::weak_ptr(running)] {
                                  // After a failed fetch the trackers go back to whatever is
                                  // known, which may be the local settings alone.
                                  if (!alive.expired()) ApplyKnownValues();
                              });
}

/// Applies the configuration together with the remote values of the last successful fetch, if there was one.
void BusinessLogicService::ApplyKnownValues() {
    // Reads the switch again, because a patch may have changed it since the start.
    auto remote =
        configNode->importFirebaseConfig ? Core::GetService<IFirebaseRemoteConfigService>() : nullptr;
    ApplyConfiguration(remote && remote->IsRemoteConfigLoaded() ? &remote->RemoteConfig() : nullptr);
}

/// Applies the configuration after a patch has changed it. Then applies the remote values again, because they
/// take precedence.
void BusinessLogicService::ApplyPatch() {
    // Must come first, because the calls below pass on the `configNode` that it replaces.
    ReadConfiguration();
    iapRevenueTracking->UseThresholds(*configNode);
    adImpressionTracking->UseThresholds(*configNode);
    ApplyKnownValues();
}

void BusinessLogicService::ApplyConfiguration(const RemoteValues* remoteConfig) {
    iapRevenueTracking->SetConfiguration(*configNode, remoteConfig);
    adImpressionTracking->SetConfiguration(*configNode, remoteConfig);
    analyticsTracking->SetConfiguration(*configNode, remoteConfig);
}

void BusinessLogicService::BindPurchases() {
    auto purchases = Core::GetService<IInAppPurchasesService>();
    if (!purchases) return;
    // The handlers hold a plain pointer. It stays valid because `connections` is declared after
    // the trackers and is therefore destroyed before them.
    auto tracking = iapRevenueTracking.get();
    Keep(purchases->PurchaseUpdated.Add(tracking, &IapRevenueTracking::OnPurchaseUpdated));
    Keep(purchases->SubscriptionRenewed.Add(tracking, &IapRevenueTracking::OnSubscriptionRenewed));
}

void BusinessLogicService::BindAttribution() {
    using Attribution::ConversionStatus;
    auto attribution = Core::GetService<IAttributionService>();
    if (!attribution) return;
    auto tracking = analyticsTracking.get();
    // The attribution service starts earlier, so its result may have come before anyone listened.
    // The current status is therefore handled first, and the subscriptions below cover later
    // results. A status that is neither received nor failed also sets the network to "unknown",
    // until data arrives and replaces it.
    auto status = attribution->ConversionDataStatus();
    if (status == ConversionStatus::Received) {
        tracking->ConversionDataReceived(attribution->ConversionData());
    } else {
        tracking->ConversionDataFail(status == ConversionStatus::Failed
                                         ? "Error conversion status have status failed."
                                         : "Unexpected conversion status encountered.");
    }
    Keep(attribution->ConversionDataReceived.Add(
        [tracking](const IAttributionService::Data& data) { tracking->ConversionDataReceived(&data); }));
    Keep(attribution->ConversionDataFailed.Add(tracking, &BasicAnalyticsTracking::ConversionDataFail));
}

// Reporting advertisements and custom purchases

void BusinessLogicService::BindAdvertisements() {
    using Advertisements::AdvertisementsServiceExtensions;
    auto ads = Core::GetService<IAdvertisementsService>();
    if (!ads) return;
    // The handler shares ownership of the tracker, unlike the purchase handlers with their plain
    // pointer.
    Keep(ads->AdImpression.Add([tracking = adImpressionTracking](const auto& impression) {
        tracking->TrackAdImpression(*impression);
    }));
    auto interstitial = AdvertisementsServiceExtensions::GetInterstitialController(ads);
    auto rewarded = AdvertisementsServiceExtensions::GetRewardedController(ads);
    auto banner = AdvertisementsServiceExtensions::GetBannerController(ads);
    // The first text is the ad type sent to analytics, and the second one only starts the names of
    // log steps. A controller may be null here, since BindFullscreen() checks it.
    BindFullscreen(interstitial.get(), "interstitial", "Interstitial");
    BindFullscreen(rewarded.get(), "rewarded", "Rewarded");
    if (rewarded) Keep(rewarded->Ready.Add([this] { analyticsTracking->TrackAdFill("rewarded"); }));
    if (banner) {
        // A banner has no start and end of showing to limit its clicks, so each one is reported.
        Keep(banner->Clicked.Add([this, banner = banner.get()] { TrackClick(*banner, "BannerClicked"); }));
    }
}

/// Reports at most one click each time an advertisement is shown.
template <class Controller>
void BusinessLogicService::BindFullscreen(Controller* controller, const char* adType, const char* name) {
    if (!controller) return;
    // Shared by the three handlers below, so it lives as long as one of them does. It is true from
    // WillShow until the first click or the end.
    auto mayClick = std::make_shared<bool>(false);
    auto step = [name](const char* what) { return std::string(name) + what; };
    Keep(controller->WillShow.Add([mayClick, step] {
        LogStep(step("WillShow"));
        *mayClick = true;
    }));
    Keep(controller->Clicked.Add([this, controller, mayClick, step] {
        // Reads the flag and clears it in one step. If a player taps twice on one advertisement,
        // the first tap finds true and is reported, and the second finds false.
        if (std::exchange(*mayClick, false)) TrackClick(*controller, step("Clicked").c_str());
    }));
    Keep(controller->Finished.Add([this, mayClick, step, adType](const auto& result) {
        LogStep(step("Finished"));
        *mayClick = false;
        // The result decides the event, so an advertisement that was started but didn't succeed
        // counts as a failure and not as a display.
        if (result->WasSuccess) {
            analyticsTracking->TrackAdDisplay(adType, result->Placement);
        } else {
            analyticsTracking->TrackAdFail(adType, result->Placement);
        }
    }));
}

// The provider is asked for at the time of the click, because it tells whether our own cross
// promotion or a mediation network filled the place. A null provider fails the cast and so counts
// as a mediation click.
template <class Controller>
void BusinessLogicService::TrackClick(Controller& controller, const char* name) {
    auto provider = controller.CurrentProvider();
    auto isOurs = std::dynamic_pointer_cast<Advertisements::ICrossPromoProvider>(provider) != nullptr;
    analyticsTracking->TrackAdClick(isOurs);
    Log::InfoFormat("{0} :: {1} :: Current Provider Type => {2}", ServiceName, name,
                    provider ? RuntimeTypeOf(*provider).Name() : "");
}

void BusinessLogicService::BindBillboards() {
    if (!BillboardKit::Exists()) return;
    Keep(BillboardKit::Current().ImpressionPaid.Add([tracking = adImpressionTracking](
                                                        const BillboardKit::Impression& impression) {
        auto hasPrimary = ModuleInfo::CoreModuleInfo::HasKey(ModuleIds::PrimaryMediation);
        // A billboard doesn't come from a mediation, but its revenue is reported under the one
        // that this build uses. The network, the format and the unit all get the same fixed text.
        auto mediation = hasPrimary ? AdRevenueMediation::PrimaryMediation : AdRevenueMediation::AppLovinMax;
        tracking->TrackAdImpression(CustomAdImpressionInfo(
            mediation, impression.placement, impression.netRevenue, "gadsme", "gadsme", "gadsme"));
    }));
}

void BusinessLogicService::TrackCustomAdImpression(
    const Advertisements::IAdImpressionInfo& adImpressionInfo) {
    // The trackers are created in Initialize(), so an impression reported before that is dropped.
    if (adImpressionTracking) adImpressionTracking->TrackAdImpression(adImpressionInfo);
}

void BusinessLogicService::TrackCustomPurchase(double, const std::string&, const std::string&) {
    if (iapRevenueTracking) iapRevenueTracking->TrackCustomPurchase();
}

// Registration of the types

void IBusinessLogicService::Describe(TypeBuilder<IBusinessLogicService>& type) {
    type.With(ServiceIdentifyingTypeAttribute{}).With(ServiceInitializationConfigurationAttribute{true});
}

void BusinessLogicService::Describe(TypeBuilder<BusinessLogicService>& type) {
    // Initialize() asks for these services once and skips what it doesn't find, so they have to
    // start before this one.
    type.With(InitializeAfterServicesAttribute::Of<IAttributionService, Facebook::IFacebookService,
                                                   IFirebaseRemoteConfigService, IAdvertisementsService>());
}

void RegisterBusinessLogicService(TypeRegistry& types) {
    types.AddInterface<IBusinessLogicService, ICoreService>("Veltrane.BusinessLogic.IBusinessLogicService");
    types.Add<BusinessLogicService, CoreService, IBusinessLogicService>(
        "Veltrane.BusinessLogic.BusinessLogicService");
}

}  // namespace Veltrane::BusinessLogic
