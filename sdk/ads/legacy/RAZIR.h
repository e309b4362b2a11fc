#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/core/OrderedMap.h"
#include "platform/core/Value.h"
#include "platform/scene/Component.h"
#include "sdk/ads/IAdvertisementsService.h"
#include "sdk/services/IConsentService.h"

namespace Quillfen::VezorEvidar {

/// The SDK's older programming interface, for code that still uses it. It passes all calls on to the
/// services. The first call of Instance() creates the only object, which stays when scenes change. Before
/// that call, no events are raised.
class RAZIR : public platform::Component {
public:
    using Controllers = Veltrane::Advertisements::AdvertisementsServiceExtensions;
    using Data = platform::OrderedMap<std::string, platform::Value>;

    static inline platform::Signal<> VideoSuccessEvent;
    static inline platform::Signal<> VideoCancelEvent;  ///< the video was closed before the reward was earned
    static inline platform::Signal<> VideoFailEvent;
    static inline platform::Signal<> VideoDisplayEvent;
    static inline platform::Signal<> VideoClickEvent;
    static inline platform::Signal<> InterstitialCloseEvent;
    static inline platform::Signal<> InterstitialDisplayEvent;
    static inline platform::Signal<> InterstitialClickEvent;
    static inline platform::Signal<> InterstitialFailEvent;
    static inline platform::Signal<> BannerDisplayEvent;  ///< also raised when the banner could not be shown
    static inline platform::Signal<> InitializationStartEvent;
    static inline platform::Signal<> BackFromBackgroundEvent;
    static inline platform::Signal<> FbInitComplete;
    /// Never raised. It exists only so that older code compiles.
    static inline platform::Signal<const Data&> ReceivedConversionData;

    static void Describe(platform::TypeBuilder<RAZIR>& type);

    static RAZIR* Instance();
    static bool InitializationComplete();
    static Veltrane::Advertisements::IAdvertisementsService* AdService();
    static auto InterstitialController() { return Controllers::GetInterstitialController(AdService()); }
    static auto RewardedController() { return Controllers::GetRewardedController(AdService()); }
    static auto BannerController() { return Controllers::GetBannerController(AdService()); }

    static void ShowInterstitial(const std::string& placement);
    static void ShowRewarded(const std::string& placement);
    /// If no interstitial is ready, begins to prepare one.
    static bool IsInterstitialReady(const std::string& placement);
    static bool IsRewardedReady(const std::string& placement, bool withCP = true);
    static void StartCachingInterstitial();
    static void ShowBanner(const std::string& placement = "default_banner");
    static void HideBanner();

    static void SetCustomUserId(const std::string& customUserId);
    /// False while the attribution service still waits for its data on how the user found the game. True if
    /// the data has arrived or can't be had, for example because getting it has failed.
    static bool HasConversionData();
    static const Data* ConversionData();    ///< null if the data hasn't arrived
    static platform::Task<> ShowConsent();  ///< ends when the consent screens have closed
    static void ShowIdfaPopupInReview();
    static void ShowFPSCounter(int x = 0, int y = 0);
    static void HideFPSCounter();
    static std::string GetDeviceRegion();
    static void ShowWifiSettings();
    static void SetReviewMode(bool) {}

    // No longer supported: these functions throw NotSupportedError.
    [[noreturn]] static std::string GetParameter(const std::string& key);
    [[noreturn]] static std::string GetLocalParameter(const std::string& key);
    [[noreturn]] static void ShowMoreGames();
    [[noreturn]] static bool IsRewardedShowed();
    [[noreturn]] static void TrackNoRewardedVideo(const std::string& placement);
    [[noreturn]] static std::string GetAppId();

    void OnApplicationPause(bool isPausing) override;

private:
    static platform::Task<> AskForIdentifier();
    void OnCoreInitialization();
    void BindAdEvents();

    std::vector<platform::ScopedConnection> core;  ///< connections to Core's events
    /// Connections to events of the services. They are renewed when the SDK restarts.
    std::vector<platform::ScopedConnection> events;
    bool isPaused = false;
};

}  // namespace Quillfen::VezorEvidar
