#include "sdk/ads/mediation/MediationUtils.h"

#include <algorithm>

#include "platform/android/Android.h"
#include "platform/vendors/MediationKit.h"
#include "sdk/ads/IAdvertisementsService.h"
#include "sdk/ads/mediation/MediationConfigNode.h"
#include "sdk/ads/mediation/UserJourneyService.h"
#include "sdk/core/Core.h"
#include "sdk/log/Log.h"
#include "sdk/services/IAttributionService.h"
#include "sdk/services/IConsentService.h"

// How the mediation library is started. Two conditions must be met, in any order:
//
//     settings ─┬─ user was asked for consent ─┬─ user journey ─ library starts ─ callbacks are called
//               └─ attribution has started ────┘
//
// "User journey" is StartUserJourney(): it starts a library that watches the quality of advertisements.
//
// When the user changes the consent later, the library is notified. After a restart of the SDK, both
// conditions are checked again, because its services are new objects. The library itself keeps running.

namespace Veltrane::Advertisements::Mediation {
namespace {

using Privacy::ConsentStatus;
using Privacy::ConsentType;

struct MediationState {
    bool isBound = false;      ///< connected to the services of the running SDK
    bool isRequested = false;  ///< the start of the library was requested
    bool isInitialized = false;
    bool isConsentKnown = false, isAttributionKnown = false;
    std::vector<std::function<void()>> waiting;
    std::shared_ptr<MediationConfigNode> config;
    ScopedConnection identifierConsent, legalConsent, failedConsent, attribution;
    ScopedConnection initialized, impressions, sdkEnd;
};

MediationState& State() {
    static MediationState state;
    return state;
}

/// Clears the data-processing options of Facebook's library. They limit what it may do with the user's data
/// under the Californian privacy law (CCPA).
void SetFacebookCcpa() {
    try {
        auto& java = Android::Current();
        auto noOptions = java.Class("java.lang.reflect.Array")
                             ->Call("newInstance", {java.Class("java.lang.String"), int32_t(0)});
        java.Class("com.facebook.ads.AdSettings")
            ->Call("setDataProcessingOptions", {noOptions, int32_t(0), int32_t(0)});
    } catch (const std::exception& error) {
        Log::ErrorFormat("[{0}] Exception in SetFacebookCcpa {1}", MediationUtils::MediationName,
                         error.what());
    }
}

/// Called on a thread of the mediation library. The listeners of AdImpression are called on it, too.
void ImpressionDataReadyEvent(const MediationKit::Ad& ad) {
    auto info =
        std::make_shared<const AdImpressionInfo>(MediationUtils::MediationName, ad.placement,
                                                 ad.revenue.value_or(0), ad.network, ad.format, ad.instance);
    if (auto ads = Core::ShareService<IAdvertisementsService>())
        ads->AdImpression.RaiseLogged("Error in a paid impression: ", info);
}

void OnInitialized() {
    auto& state = State();
    state.isInitialized = true;
    for (auto& call : std::exchange(state.waiting, {}))
        RunLogged(call, "Error after the start of mediation: ");
    state.impressions = MediationKit::Current().Impression.Add(&ImpressionDataReadyEvent);
}

void InitializeWhenAllIsKnown() {
    auto& state = State();
    if (!state.isConsentKnown || !state.isAttributionKnown || std::exchange(state.isRequested, true)) return;
    auto& kit = MediationKit::Current();
    state.initialized = kit.Initialized.Add(&OnInitialized);
    if (auto journey = Core::GetService<MediationUserJourneyService>()) {
        RunLogged([&] { journey->StartUserJourney(state.config->appKey); },
                  "The quality of advertisements is not watched: ");
    }
    kit.Initialize(state.config->appKey);
}

void ConsentChanged(bool isGranted) {
    State().isConsentKnown = true;
    if (isGranted) SetFacebookCcpa();
    auto& kit = MediationKit::Current();
    kit.SetMetaData("do_not_sell", isGranted ? "false" : "true");
    kit.SetMetaData("Moloco_COPPA", isGranted ? "true" : "false");
    kit.SetConsent(isGranted);
    InitializeWhenAllIsKnown();
}

/// Called when the user has decided about a consent. Ignores all types except AdvertisingIdentifier. After
/// that decision, tells the mediation library whether the user has given the legal consent: at once if he was
/// already asked for it, and again whenever it changes.
void OnIdentifierConsent(Privacy::IConsentService& consent, ConsentType type) {
    if (type != ConsentType::AdvertisingIdentifier) return;
    auto& state = State();
    auto tell = [&consent] {
        ConsentChanged(consent.GetConsentStatus(State().config->serviceId) == ConsentStatus::Granted);
    };
    state.legalConsent = consent.ConsentChanged.Add([tell](ConsentType changed) {
        if (changed == ConsentType::Legal) tell();
    });
    state.failedConsent = consent.AskForConsentFailed.Add([tell, &consent](const std::string&) {
        if (consent.DidAskForConsent(ConsentType::Legal)) tell();
    });
    if (consent.GetConsentStatus(state.config->serviceId) != ConsentStatus::Unknown ||
        consent.DidAskForConsent(ConsentType::Legal)) {
        tell();
    }
}

void FollowConsent() {
    auto consent = Core::GetService<Privacy::IConsentService>();
    if (!consent) return ConsentChanged(false);
    auto known = consent->GetConsents(ConsentType::AdvertisingIdentifier);
    if (!known.empty() && known.front().Status != ConsentStatus::Unknown) {
        OnIdentifierConsent(*consent, ConsentType::AdvertisingIdentifier);
    } else {
        State().identifierConsent =
            consent->ConsentChanged.Add([consent](ConsentType type) { OnIdentifierConsent(*consent, type); });
    }
}

void FollowAttribution() {
    auto attribution = Core::GetService<Attribution::IAttributionService>();
    auto go = [attribution] {
        if (attribution) MediationKit::Current().SetUserId(attribution->UniqueDeviceId());
        State().isAttributionKnown = true;
        InitializeWhenAllIsKnown();
    };
    if (!attribution || attribution->IsAttributionProviderStarted()) {
        go();
    } else {
        State().attribution = attribution->AttributionProviderStarted.Add(go);
    }
}

/// Called when the SDK has stopped. Drops the waiting callbacks and the connections to the SDK's services. If
/// the start of the library was already requested, it continues.
void ForgetSdk() {
    auto& state = State();
    state.isBound = state.isConsentKnown = state.isAttributionKnown = false;
    state.waiting.clear();
    state.config = nullptr;
    for (auto connection :
         {&state.identifierConsent, &state.legalConsent, &state.failedConsent, &state.attribution}) {
        connection->Disconnect();
    }
}

void Bind() {
    auto& state = State();
    state.isBound = true;
    state.sdkEnd = Core::Deinitialized.Add(&ForgetSdk);
    state.config = MediationConfigNode::Current();
    auto& kit = MediationKit::Current();
    kit.ValidateIntegration();
    FollowConsent();
    if (!state.config->automaticRewardedLoading) kit.LoadRewardedByHand();
    kit.SetAdaptersDebug(state.config->enableMediationLogs);
    if (state.config->enableTestSuite) kit.SetMetaData("is_test_suite", "enable");
    kit.SetSegment(state.config->segmentName);
    kit.TrackNetworkState(state.config->shouldTrackNetworkState);
    FollowAttribution();
}

}  // namespace

void MediationUtils::EnsureMediationIsInitialized(std::function<void()> onInitialized) {
    if (!MediationKit::Exists()) return;
    auto& state = State();
    if (!state.isInitialized && onInitialized) state.waiting.push_back(onInitialized);
    auto wasInitialized = state.isInitialized;
    if (!state.isBound) Bind();
    if (wasInitialized && onInitialized) onInitialized();
}

bool MediationUtils::IsInitialized() { return State().isInitialized; }

void MediationUtils::UnbindImpressionReadyEvent() {
    auto& state = State();
    state.impressions.Disconnect();
    state.isBound = state.isRequested = state.isInitialized = false;
}

void MediationUtils::Reset() { State() = {}; }

}  // namespace Veltrane::Advertisements::Mediation
