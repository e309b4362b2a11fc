/*
 * Offers an older interface for advertisements, consent and attribution, and forwards its calls to
 * the services of the core. Instance() creates the only object, which connects the services'
 * events to the older events at each start of the core and drops these connections when the core
 * stops. The forwarding calls look up their service or controller each time, so they can be used
 * before the core has started: they then do nothing or return a default. The functions at the end
 * only throw NotSupportedError.
 */
#include "sdk/ads/legacy/RAZIR.h"

#include "platform/android/Android.h"
#include "platform/core/TypeRegistry.h"
#include "platform/scene/World.h"
#include "sdk/core/Core.h"
#include "sdk/core/TesterContract.h"
#include "sdk/host/SystemLocaleProvider.h"
#include "sdk/log/Log.h"
#include "sdk/services/IAdvertisingIdService.h"
#include "sdk/services/IAttributionService.h"
#include "sdk/services/IFacebookService.h"
#include "sdk/services/IFirebaseCrashlyticsService.h"
#include "sdk/util/CoreModuleInfo.h"

using namespace platform;
using Veltrane::Log;
using Veltrane::Attribution::IAttributionService;
using Veltrane::Privacy::ConsentStatus;
using Veltrane::Privacy::ConsentType;

namespace Quillfen::VezorEvidar {
namespace {

/// Raises the older event `to` whenever `from`, an event of a service, is raised.
template <class... Args>
ScopedConnection Relay(Signal<Args...>& from, Signal<>& to) {
    // The listener drops the arguments of the event and holds the target by reference, so the
    // target must outlive the returned connection.
    return from.Add([&to](Args...) { to.Raise(); });
}

// Asking for readiness also starts the loading. It asks again after Prepare(), because a provider
// may be ready at once. Otherwise the caller gets false and can ask again later. A missing
// controller counts as not ready.
template <class Controller>
bool IsReadyOrPrepares(const Controller& controller, const std::string& placement) {
    if (!controller) return false;
    if (!controller->IsReady()) controller->Prepare(placement);
    return controller->IsReady();
}

}  // namespace

/// The methods that scenes can call by name.
void RAZIR::Describe(TypeBuilder<RAZIR>& type) {
    // ShowBanner is registered twice, because a function pointer doesn't carry default arguments:
    // the lambda serves calls without a placement. The plus sign turns the lambda into a plain
    // function pointer.
    type.Method("ShowInterstitial", &RAZIR::ShowInterstitial)
        .Method("StartCachingInterstitial", &RAZIR::StartCachingInterstitial)
        .Method("ShowRewarded", &RAZIR::ShowRewarded)
        .Method(
            "ShowBanner", +[] { ShowBanner(); })
        .Method("ShowBanner", &RAZIR::ShowBanner)
        .Method("HideBanner", &RAZIR::HideBanner)
        .Method("SetCustomUserId", &RAZIR::SetCustomUserId)
        .Method("ShowFPSCounter", &RAZIR::ShowFPSCounter)
        .Method("HideFPSCounter", &RAZIR::HideFPSCounter)
        .Method("ShowWifiSettings", &RAZIR::ShowWifiSettings);
}

// Creating the only object, and connecting the older events to the services

RAZIR* RAZIR::Instance() {
    static Ref<RAZIR> instance;
    // Without a world no object can be created, so the result is null and a later call tries
    // again.
    if (instance || !World::Exists()) return instance;
    InitializationStartEvent.Raise();
    auto object = World::Current().Create("RAZIR");
    object->KeepThroughLoads();
    instance = object->Add<RAZIR>();
    auto facade = instance.Get();
    // If the core is already running, its success signal has passed, so the handler is called
    // directly. The connection below covers later starts.
    if (Core::IsInitialized()) facade->OnCoreInitialization();
    facade->core.emplace_back(Core::InitializationSucceeded.Add(facade, &RAZIR::OnCoreInitialization));
    // Only the connections to service events are dropped here. Those in the other list stay, so
    // that the next start of the core connects the events again.
    facade->core.emplace_back(Core::WillDeinitialize.Add([facade] { facade->events.clear(); }));
    return facade;
}

void RAZIR::OnCoreInitialization() {
    Log::Info("RAZIR :: OnCoreInitialization");
    if (auto reports = Core::GetService<Veltrane::Firebase::IFirebaseCrashlyticsService>()) {
        // Each module's id becomes a key in the crash reports, with the module's version as its
        // value.
        for (auto [id, version] : Veltrane::ModuleInfo::CoreModuleInfo::Versions())
            reports->SetCustomKey(id, version);
    }
    // The handler can run more than once. Without this line, a second run would connect everything
    // twice and each older event would be raised twice.
    events.clear();
    BindAdEvents();
    auto network = Core::GetService<Veltrane::Facebook::IFacebookService>();
    if (!network) return;
    // If the SDK was initialized earlier, its signal won't come again for this start, so the older
    // event is raised at once; otherwise it follows the signal.
    if (network->IsSdkInitialized()) {
        FbInitComplete.Raise();
    } else {
        events.emplace_back(Relay(network->SdkInitialized, FbInitComplete));
    }
}

void RAZIR::BindAdEvents() {
    if (auto interstitial = InterstitialController()) {
        events.emplace_back(interstitial->Finished.Add([](auto& result) {
            // A failed show raises no close event here; InterstitialFailEvent comes from
            // ShowFailed below.
            if (result->WasSuccess) return InterstitialCloseEvent.Raise();
            Log::Info("Not invoking events on finish as the ad failed");
        }));
        events.push_back(Relay(interstitial->Showing, InterstitialDisplayEvent));
        events.push_back(Relay(interstitial->Clicked, InterstitialClickEvent));
        events.push_back(Relay(interstitial->ShowFailed, InterstitialFailEvent));
    }
    if (auto rewarded = RewardedController()) {
        events.emplace_back(rewarded->Finished.Add([](auto& result) {
            // Failure is tested first, so WasRewarded counts only after a successful show. Success
            // with a reward raises VideoSuccessEvent, and success without one, for example after
            // closing early, raises VideoCancelEvent. ShowFailed of this controller isn't relayed,
            // so in this method VideoFailEvent depends on Finished.
            auto& event = !result->WasSuccess   ? VideoFailEvent
                          : result->WasRewarded ? VideoSuccessEvent
                                                : VideoCancelEvent;
            event.Raise();
        }));
        events.push_back(Relay(rewarded->Clicked, VideoClickEvent));
        events.push_back(Relay(rewarded->Showing, VideoDisplayEvent));
    }
    if (auto banner = BannerController()) {
        events.push_back(Relay(banner->Showing, BannerDisplayEvent));
        events.push_back(Relay(banner->ShowFailed, BannerDisplayEvent));
    }
}

void RAZIR::OnApplicationPause(bool isPausing) {
    // Raised before isPaused changes, so listeners that read it during the event still see the
    // earlier value.
    if (!isPausing) BackFromBackgroundEvent.Raise();
    isPaused = isPausing;
}

// Advertisements

bool RAZIR::InitializationComplete() { return Core::IsInitialized(); }

Veltrane::Advertisements::IAdvertisementsService* RAZIR::AdService() {
    return Core::GetService<Veltrane::Advertisements::IAdvertisementsService>();
}

void RAZIR::ShowInterstitial(const std::string& placement) {
    if (auto controller = InterstitialController()) controller->Show(placement);
}

void RAZIR::ShowRewarded(const std::string& placement) {
    if (auto controller = RewardedController()) controller->Show(placement);
}

bool RAZIR::IsInterstitialReady(const std::string& placement) {
    return IsReadyOrPrepares(InterstitialController(), placement);
}

// The unnamed second argument has no effect on the result.
bool RAZIR::IsRewardedReady(const std::string& placement, bool) {
    return IsReadyOrPrepares(RewardedController(), placement);
}

void RAZIR::StartCachingInterstitial() {
    // The method's own name serves as the placement, since the caller gives none.
    if (auto controller = InterstitialController()) controller->Prepare("StartCachingInterstitial");
}

void RAZIR::ShowBanner(const std::string& placement) {
    if (auto controller = BannerController()) controller->Show(placement);
}

void RAZIR::HideBanner() {
    if (auto controller = BannerController()) controller->Hide();
}

// Attribution, consent, and helpers such as the frame counter

void RAZIR::SetCustomUserId(const std::string& customUserId) {
    if (auto attribution = Core::GetService<IAttributionService>())
        attribution->SetCustomUserId(customUserId);
}

bool RAZIR::HasConversionData() {
    auto attribution = Core::GetService<IAttributionService>();
    // True also when the attribution service is missing, so that a caller waiting for data doesn't
    // wait forever. ConversionData() returns null in that case, so check its pointer even after
    // true.
    return !attribution ||
           attribution->ConversionDataStatus() != Veltrane::Attribution::ConversionStatus::Unspecified;
}

const RAZIR::Data* RAZIR::ConversionData() {
    auto attribution = Core::GetService<IAttributionService>();
    return attribution ? attribution->ConversionData() : nullptr;
}

// Ends at once if there is no consent service. Exceptions from the request reach whoever awaits
// the task, unlike in AskForIdentifier.
Task<> RAZIR::ShowConsent() {
    if (auto consent = Core::GetService<Veltrane::Privacy::IConsentService>())
        co_await consent->AskForConsentAsync(ConsentType::All);
}

// The detached task has no one to receive its errors, so AskForIdentifier catches and logs them
// itself.
void RAZIR::ShowIdfaPopupInReview() { AskForIdentifier().Detach(); }

Task<> RAZIR::AskForIdentifier() {
    auto identifier = Core::GetService<Veltrane::AdvertisingId::IAdvertisingIdService>();
    // A cached refusal ends the task without asking again. If the identifier service is missing,
    // there is no cached answer to consult and the question is still asked.
    if (identifier && identifier->GetCachedConsentStatus() == ConsentStatus::Denied) co_return;
    auto consent = Core::GetService<Veltrane::Privacy::IConsentService>();
    if (!consent) co_return;
    try {
        co_await consent->AskForConsentAsync(ConsentType::AdvertisingIdentifier);
    } catch (const std::exception&) {
        EngineLog::Error("Error while showing popup");
    }
}

// Both arguments are ignored; the tester service decides how the counter looks.
void RAZIR::ShowFPSCounter(int, int) {
    if (auto tester = Core::GetService<Veltrane::TesterGUI::ITesterGUIService>()) tester->ShowFPSCounter();
}

void RAZIR::HideFPSCounter() {
    if (auto tester = Core::GetService<Veltrane::TesterGUI::ITesterGUIService>()) tester->HideFPSCounter();
}

std::string RAZIR::GetDeviceRegion() { return Veltrane::Metadata::SystemLocaleProvider::RegionInfo(); }

void RAZIR::ShowWifiSettings() {
    auto& java = Android::Current();
    // The string is the action of the intent, which opens the system's Wi-Fi settings. It is
    // started from the current activity, so Android needs no flag for a new task.
    auto intent = java.New("android.content.Intent", {std::string("android.settings.WIFI_SETTINGS")});
    java.CurrentActivity()->Call("startActivity", {intent});
}

// Functions that are no longer supported

namespace {
constexpr const char* NoConfiguration =
    "Configuration from RAZIR is no longer supported. Use Core.Config instead.";
}

// From here on, callers still compile and link, but each call throws, so the declared return
// values are never produced.
std::string RAZIR::GetParameter(const std::string&) { throw NotSupportedError(NoConfiguration); }
std::string RAZIR::GetLocalParameter(const std::string&) { throw NotSupportedError(NoConfiguration); }
void RAZIR::ShowMoreGames() { throw NotSupportedError("Please use Advertisements"); }
bool RAZIR::IsRewardedShowed() { throw NotSupportedError("If you get this exception, please contact Tech"); }
void RAZIR::TrackNoRewardedVideo(const std::string&) { throw NotSupportedError(""); }
std::string RAZIR::GetAppId() { throw NotSupportedError(""); }

void RegisterRAZIR(TypeRegistry& types) { AddComponent<RAZIR>(types, "Quillfen.VezorEvidar.RAZIR"); }

}  // namespace Quillfen::VezorEvidar
