#pragma once

#include <optional>
#include <string>

#include "platform/core/Reachable.h"
#include "platform/core/Signal.h"

namespace platform {

/// Interface to a vendor's library that chooses an advertising network for each advertisement. It raises all
/// signals on the main thread, except Impression.
class MediationKit : public Reachable<MediationKit> {
public:
    struct Ad {
        std::string network, format, instance, placement;
        /// US dollars, for showing this advertisement once; nullopt if unknown.
        std::optional<double> revenue;

        std::string ToString() const;
    };
    struct Error {
        int32_t code = 0;
        std::string description;
    };
    struct Reward {
        std::string name;
        int32_t amount = 0;
    };

    virtual ~MediationKit() = default;

    // Initialization and settings, for all kinds of advertisements
    Signal<> Initialized;
    Signal<const Ad&> Impression;  ///< an advertisement was shown and paid for; raised on another thread
    virtual void ValidateIntegration() = 0;
    virtual void LaunchTestSuite() = 0;  ///< shows the library's own test pages
    /// Turns off the automatic loading of rewarded videos. From then on, call LoadRewarded() for each video.
    virtual void LoadRewardedByHand() = 0;
    virtual void SetAdaptersDebug(bool isOn) = 0;
    virtual void SetMetaData(const std::string& key, const std::string& value) = 0;
    virtual void SetSegment(const std::string& name) = 0;
    virtual void TrackNetworkState(bool isOn) = 0;
    virtual void SetUserId(const std::string& id) = 0;
    virtual void SetConsent(bool isGranted) = 0;
    virtual void Initialize(const std::string& appKey) = 0;

    // Interstitials: full-screen advertisements without a reward
    struct InterstitialEvents {
        Signal<const Ad&> Ready;
        Signal<const Error&> LoadFailed;
        Signal<const Ad&> ShowSucceeded;
        Signal<const Error&, const Ad&> ShowFailed;
        Signal<const Ad&> Clicked;
        Signal<const Ad&> Opened;
        Signal<const Ad&> Closed;
    } interstitial;
    virtual void LoadInterstitial() = 0;
    virtual bool IsInterstitialReady() = 0;
    virtual void ShowInterstitial(const std::string& placement) = 0;
    virtual bool IsInterstitialCapped(const std::string& placement) = 0;

    // Rewarded videos: the player gets a reward for watching one
    struct RewardedEvents {
        Signal<const Ad&> Opened;
        Signal<const Ad&> Closed;
        Signal<const Ad&> Ready;
        Signal<const Ad&> Available;
        Signal<const Reward&, const Ad&> Rewarded;
        Signal<const Error&, const Ad&> ShowFailed;
        Signal<const Reward&, const Ad&> Clicked;
    } rewarded;
    virtual void LoadRewarded() = 0;
    virtual bool IsRewardedAvailable() = 0;
    virtual void ShowRewarded(const std::string& placement) = 0;
    virtual bool IsRewardedCapped(const std::string& placement) = 0;

    // The banner: there is only one, at the bottom of the screen
    struct BannerEvents {
        Signal<const Ad&> Loaded;
        Signal<const Error&> LoadFailed;
        Signal<const Ad&> Clicked;
        Signal<const Ad&> ScreenPresented;
        Signal<const Ad&> ScreenDismissed;
        Signal<const Ad&> LeftApplication;
    } banner;
    virtual void LoadBanner(const std::string& placement) = 0;
    virtual void HideBanner() = 0;
    virtual void DisplayBanner() = 0;
    virtual void DestroyBanner() = 0;
};

}  // namespace platform
