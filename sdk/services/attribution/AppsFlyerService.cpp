/*
 * Runs the attribution library for the SDK: opens it, starts it once the consent questions are
 * settled, and reports events, purchases and ad revenue to it. Opening connects the listener,
 * configures the library and then starts it, waits for consent, or leaves the start to a later
 * call. The library's answers reach this service through the kept listener and are raised again as
 * its own signals. The pointer to the library is set only between opening and Deinitialize(), and
 * public calls check it before they use the library.
 */
#include "sdk/services/attribution/AppsFlyerService.h"

#include "platform/android/Android.h"
#include "platform/core/TypeRegistry.h"
#include "sdk/config/Config.h"
#include "sdk/core/Core.h"
#include "sdk/core/ServiceAttributes.h"
#include "sdk/host/ApplicationMetadataService.h"
#include "sdk/log/Log.h"
#include "sdk/services/IAdvertisingIdService.h"
#include "sdk/services/IConsentService.h"
#include "sdk/services/IFirebaseMessagingService.h"
#include "sdk/services/IFirebaseService.h"
#include "sdk/util/Platform.h"

namespace Veltrane::Attribution::AppsFlyer {

using Configuration::AppsFlyerConfigNode;
using Privacy::ConsentStatus;
using Privacy::ConsentType;
using Privacy::IConsentService;

// Holds the start flag and the listener outside the service object, so a service created later
// finds them again.
Lasting<AppsFlyerService::KeptState> AppsFlyerService::lasting;

namespace {

constexpr std::string_view ServiceName = "AppsFlyerService";
constexpr std::string_view ListenerError = "Error after an answer of the attribution: ";

/// The library's number for the mediation platform; empty if it has none.
std::optional<int32_t> MediationCode(AdRevenueMediation mediation) {
    // A mediation without a case here gets no number, and LogAdRevenue() then sends nothing for
    // it.
    switch (mediation) {
        case AdRevenueMediation::PrimaryMediation:
            return 2;
        case AdRevenueMediation::AppLovinMax:
            return 3;
        case AdRevenueMediation::Custom:
            return 13;
        case AdRevenueMediation::Direct:
            return 14;
        default:
            return std::nullopt;
    }
}

// A missing class may show as null or as a Java error; both count as no billing library.
bool HasBillingLibrary() {
    try {
        return Android::Current().Class("com.android.billingclient.api.BillingClientStateListener") !=
               nullptr;
    } catch (const JavaError&) {
        return false;
    }
}

}  // namespace

void AppsFlyerService::Initialize() {
    // Must come first, since Open() reads its settings from this node.
    configNode = Core::Config->GetConfigNode<AppsFlyerConfigNode>();
    try {
        Open(AttributionKit::Current());
    } catch (...) {
        // Undoes a partly finished opening, so that no handlers and no library pointer remain when
        // the error is passed on.
        Deinitialize();
        throw;
    }
}

void AppsFlyerService::Open(AttributionKit& opened) {
    auto metadata = Core::GetService<Metadata::IApplicationMetadataService>();
    // The listener is connected before the library is initialized, so that an early answer isn't
    // missed.
    kept->listener->ListenTo(opened);
    PassOnAnswers();
    opened.Initialize(configNode->devKey, metadata ? metadata->StoreApplicationIdentifier() : "");
    opened.SubscribeToDeepLinks();
    opened.SetDebug(configNode->debugMode);
    opened.CollectConsentStrings(true);
    // The steps below call the library through this pointer, so it must be set before them.
    kit = &opened;
    StartPurchaseConnector();
    // If the library still runs from an earlier start of the SDK, it may lack the push token: pass it now.
    if (kept->isStarted) TrackUninstalls();
    // If a custom user id is required, SetCustomUserId() makes the start instead. With automatic
    // start off, it is left to a caller of StartAttributionProvider().
    if (configNode->startAutomatically && !configNode->startRequiresCustomUserId) StartAttributionProvider();
}

// The handlers are disconnected before the pointer is cleared, because the token handler uses it
// without a check. The kept state isn't touched: a started library stays marked as started.
void AppsFlyerService::Deinitialize() {
    for (auto& answer : answers) answer.Disconnect();
    consentChanged.Disconnect();
    tokenReceived.Disconnect();
    kit = nullptr;
}

/// Raises the service's signals for results of the library. Results that came earlier are available through
/// ConversionData() and DeepLinkData().
void AppsFlyerService::PassOnAnswers() {
    auto passOn = [](auto& from, auto& to) {
        // The handler refers to a signal of this service, so its connection must not outlast the
        // service. The connections are therefore kept in the answers member.
        return from.Add([&to](auto& answer) { to.RaiseLogged(ListenerError, answer); });
    };
    auto& heard = *kept->listener;
    answers[0] = passOn(heard.ConversionDataReceived, ConversionDataReceived);
    answers[1] = passOn(heard.ConversionDataFailed, ConversionDataFailed);
    answers[2] = passOn(heard.DeepLinkDataReceived, DeepLinkDataReceived);
    answers[3] = passOn(heard.DeepLinkDataFailed, DeepLinkDataFailed);
}

void AppsFlyerService::StartPurchaseConnector() {
    constexpr std::string_view Step = "InitAppsFlyerPurchaseConnector";
    if (!configNode->usePurchaseConnector) {
        Log::WarningFormat(
            "{0} :: {1} :: Purchase Connector will not be initialized, because Purchase Connector is turned "
            "off in Config Node.",
            ServiceName, Step);
    } else if (!HasBillingLibrary()) {
        Log::InfoFormat(
            "{0} :: {1} :: BillingClientStateListener Not Exist, tracking In App Purchases will not be "
            "possible.",
            ServiceName, Step);
    } else {
        // Reached only from Open(), after the library pointer was set.
        kit.load()->ObservePurchases({.isSandbox = configNode->purchaseConnectorSandbox});
    }
}

// Starting the library after the user was asked for consent

void AppsFlyerService::StartAttributionProvider() {
    // Makes repeated calls harmless: a library that was started before isn't started again, even
    // after the SDK was stopped and initialized anew.
    if (!kit || kept->isStarted) return;
    if (!HasRequiredConsents()) {
        if (auto consent = Core::GetService<IConsentService>()) {
            // Waits for the missing decision. Each consent change repeats the full check, and a
            // further call of this method replaces the waiting handler instead of adding a second
            // one. Without a consent service there is nothing to wait for, and the library isn't
            // started.
            consentChanged = consent->ConsentChanged.Add([this](ConsentType) {
                if (!HasRequiredConsents()) return;
                // Later consent changes need no handling once the conditions are met.
                consentChanged.Disconnect();
                StartAttributionProvider();
            });
        }
        return;
    }
    Log::InfoFormat("{0} :: {1}", ServiceName, "StartAttributionProvider");
    auto analytics = Core::GetService<Firebase::IFirebaseService>();
    // The analytics id stands in as the user id only if the app gave none and the settings don't
    // demand one. An id set by the app is therefore not overwritten here.
    if (!hasCustomUserId && !configNode->startRequiresCustomUserId && analytics) {
        auto id = analytics->AppInstanceId().value_or("");
        if (!id.empty()) kit.load()->SetCustomerUserId(id);
    }
    if (configNode->userInviteAttribution && !configNode->oneLinkId.empty()) {
        Log::InfoFormat("{0} :: {1} :: {2}", ServiceName, "SetUserInviteAttribution", configNode->oneLinkId);
        kit.load()->SetInviteLink(configNode->oneLinkId);
    }
    kit.load()->Start();
    // Set only after Start() has returned. If that throws, the flag stays false and a later call
    // can try again.
    kept->isStarted = true;
    TrackUninstalls();
    AttributionProviderStarted.RaiseLogged(ListenerError);
}

/// Whether the user was asked for all consents, and the decision on the advertising identifier is known. The
/// decision may also be a denial.
bool AppsFlyerService::HasRequiredConsents() const {
    auto consent = Core::GetService<IConsentService>();
    if (!consent || !consent->DidAskForConsent(ConsentType::All)) return false;
    auto consents = consent->GetConsents(ConsentType::AdvertisingIdentifier);
    // Only the first entry is examined. No entry, or an unknown status, keeps the library waiting.
    if (consents.empty() || consents.front().Status == ConsentStatus::Unknown) return false;
    // An unavailable status counts as a decision: it is logged as a warning, but the start goes
    // ahead.
    if (consents.front().Status == ConsentStatus::Unavailable) {
        Log::WarningFormat(
            "{0} :: {1} :: Advertising ID Consent Status Unavailable. Check Consent Service configuration "
            "AppsFlyer required Advertising Id consent for proper working.",
            ServiceName, "HasRequiredConsents");
    }
    return true;
}

/// The vendor detects uninstalls by silent push messages, and needs the push token for them.
void AppsFlyerService::TrackUninstalls() {
    auto messages = Core::GetService<Firebase::IFirebaseMessagingService>();
    if (!messages) return;
    // A token that is already known is passed at once, and no handler is added. Otherwise the
    // handler below waits for it.
    if (auto token = messages->PushToken()) return kit.load()->SetUninstallToken(*token);
    tokenReceived = messages->TokenReceived.Add(
        [this](const std::string& token) { kit.load()->SetUninstallToken(token); });
}

void AppsFlyerService::SetCustomUserId(const std::string& customUserId) {
    // An id given while the service isn't initialized is not remembered; the caller has to pass it
    // again afterwards.
    if (!kit) return;
    hasCustomUserId = true;
    kit.load()->SetCustomerUserId(customUserId);
    // The id was handed over above, so the library already has it when it starts.
    if (configNode->startAutomatically && configNode->startRequiresCustomUserId) StartAttributionProvider();
}

std::string AppsFlyerService::UniqueDeviceId() const { return kit ? kit.load()->DeviceId() : ""; }

// Reporting events, purchases and ad revenue

/// Calls the library. Does nothing if it isn't available. Its exceptions are only logged.
template <class Call>
void AppsFlyerService::Report(Call call) const {
    // The pointer is read once into a local variable. If Deinitialize() clears it on another
    // thread in the meantime, this call still uses the value that it tested.
    if (auto opened = kit.load()) RunLogged([&] { call(*opened); }, "The attribution kit has failed: ");
}

void AppsFlyerService::SendEvent(const std::string& eventName, const Parameters& parameters) {
    Report([&](auto& opened) { opened.SendEvent(eventName, parameters); });
}

/// Reports only purchases that the purchase connector doesn't report by itself. The connector supports just
/// one store on each operating system.
void AppsFlyerService::TrackPurchase(double revenue, const std::string& currency,
                                     const std::string& contentId) {
    if (!kit) return;
    auto store = configNode->storeVariant;
    auto isOtherStore =
        store == Store::amazon || store == Store::samsung || store == Store::huawei || store == Store::xiaomi;
    auto platform = Platform::Current();
    auto isSeen = platform == Platform::iOS || (platform == Platform::Android && !isOtherStore);
    // With the connector on, a purchase on iOS or from google_play on Android is skipped, as it
    // would otherwise be counted twice. One from amazon on Android, or on another platform, is
    // sent. With the connector off, all are sent.
    if (configNode->usePurchaseConnector && isSeen) return;
    SendEvent("af_purchase", {{"af_currency", currency},
                              {"af_revenue", NumberText(revenue)},
                              {"af_quantity", "1"},
                              {"af_content_id", contentId}});
}

void AppsFlyerService::LogAdRevenue(const std::string& monetizationNetwork, AdRevenueMediation mediation,
                                    double revenue, const std::string& revenueCurrency,
                                    const Parameters& revenueParameters) {
    auto code = MediationCode(mediation);
    if (!code) {
        Log::WarningFormat("{0} :: {1} :: AppsFlyer will not log ad revenue for mediation type other.",
                           ServiceName, "LogAdRevenue");
    } else {
        // The number replaces the SDK's own mediation value: AppLovinMax, for example, is sent as
        // 3.
        Report([&](auto& opened) {
            opened.LogAdRevenue({monetizationNetwork, *code, revenueCurrency, revenue}, revenueParameters);
        });
    }
}

void AppsFlyerService::SetAdditionalData(const Parameters& additionalData) {
    // Empty data isn't passed on, so it can't be used to clear what was set before.
    if (additionalData.empty()) {
        Log::WarningFormat("{0} :: {1} :: Additional data is empty.", ServiceName, "SetAdditionalData");
    } else {
        Report([&](auto& opened) { opened.SetAdditionalData(additionalData); });
    }
}

void AppsFlyerService::Describe(TypeBuilder<AppsFlyerService>& type) {
    // The consent, advertising id and metadata services are declared as required. The Firebase
    // services only affect the order: they come first if present, so that their id and token can
    // be read, and the code above copes without them.
    type.With(RequiredServicesAttribute::Of<IConsentService, AdvertisingId::IAdvertisingIdService,
                                            Metadata::IApplicationMetadataService>())
        .With(InitializeAfterServicesAttribute::Of<Firebase::IFirebaseService,
                                                   Firebase::IFirebaseMessagingService>());
}

void RegisterAppsFlyerService(TypeRegistry& types) {
    types.Add<AppsFlyerService, CoreService, IAttributionService>(
        "Veltrane.Attribution.AppsFlyer.AppsFlyerService");
}

}  // namespace Veltrane::Attribution::AppsFlyer
