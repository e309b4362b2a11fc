#pragma once

#include "game/base/Static.h"
#include "platform/scene/Component.h"

namespace Game {

/// Lets all modules of the game show advertisements. Each request for a rewarded video ends with either
/// OnVideoWatchedAction or OnVideoRefusedAction.
class IAdvertisements {
public:
    /// What a rewarded video is for.
    enum class BonusType : int32_t {
        none = -1,
        mission_completed_reward = 0,
        video_button_reward = 1,
        upgrade_button_video_reward = 2,
        ad_breark_video_reward = 3,
        video_atm_reward = 4,
    };

    static IAdvertisements* Instance();  ///< if the scene has none, logs an error and returns null
    static bool IsReady();  ///< true when RemoteValue can read the settings of the advertisements
    /// True while the app store may still be testing this build. Then no interstitials are shown, for
    /// example. A build counts as tested once the version in the store is known, and isn't older than the
    /// build.
    static inline Static<bool> isInReview{true};
    /// True when isInReview is known to be false and won't change any more.
    static inline Static<bool> versionWasReaded{false};
    static void EndReview() { isInReview = false, versionWasReaded = true; }
    static inline StaticEvent<BonusType> OnVideoWatchedAction;
    static inline StaticEvent<BonusType> OnVideoRefusedAction;  ///< the request ended without a reward
    /// Raised when the settings of the advertisements have been fetched from the network, or when this
    /// failed.
    static inline StaticEvent<> InitializationEvent;

    virtual ~IAdvertisements() = default;
    /// Shows a rewarded video. If the player has a ticket, it is spent instead, and he gets the reward at
    /// once. Without a ticket, this does nothing while IsVideoAwaited().
    virtual void ShowVideo(BonusType bonus) = 0;
    virtual void ShowVideoWithoutTicket(BonusType bonus) = 0;  ///< never spends a ticket
    /// True from ShowVideo() until the video was watched or refused.
    virtual bool IsVideoAwaited() const = 0;
    /// Calls TryShowInterstitialAd() after `delay` seconds of real time.
    virtual void TryShowInterstitialByAdBreak(float delay) = 0;
    virtual bool TryShowInterstitialAd() = 0;
    /// True if TryShowInterstitialAd() would try to show an interstitial now. False if it is too early for
    /// the next one, or if advertisements are switched off.
    virtual bool IsInterstitialDue() const = 0;
    virtual void DisplayAppReviewPage() = 0;
};

/// Controls the advertisements that interrupt the game at intervals. Call ResetInterval() after another page
/// has interrupted the player, for example the request to rate the game. The next advertisement then waits
/// for a whole interval.
struct AdBreaks {
    static inline StaticEvent<> OnResetInterval;
    static void ResetInterval() { OnResetInterval.Raise(); }
};

}  // namespace Game
