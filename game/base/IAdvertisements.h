#pragma once

#include "game/base/Static.h"
#include "platform/scene/Component.h"

namespace Game {

/// What is shown for money, for those who ask for it or earn by it. Each request for a rewarded video ends in
/// one of the two events.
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

    static IAdvertisements* Instance();  ///< none, with a logged error, in a scene without them
    static bool IsReady();               ///< the remote values are there
    /// The build is newer than what the store has: whoever tests it for the store is shown the game alone.
    static inline Static<bool> isInReview{true};
    static inline Static<bool> versionWasReaded{false};  ///< it is over for good
    static void EndReview() { isInReview = false, versionWasReaded = true; }
    static inline StaticEvent<BonusType> OnVideoWatchedAction;
    static inline StaticEvent<BonusType> OnVideoRefusedAction;  ///< the request ended without a reward
    static inline StaticEvent<> InitializationEvent;  ///< the remote values are there, or won't come

    virtual ~IAdvertisements() = default;
    virtual void ShowVideo(BonusType bonus) = 0;  ///< ignored while another one is awaited
    virtual bool IsVideoAwaited() const = 0;
    virtual void TryShowInterstitialByAdBreak(float delay) = 0;
    virtual bool TryShowInterstitialAd() = 0;
    virtual bool IsInterstitialDue() const = 0;  ///< the pace lets the next request through
    virtual void DisplayAppReviewPage() = 0;
};

/// The advertisements during play: whoever has just shown a page asks them to wait their time anew.
struct AdBreaks {
    static inline StaticEvent<> OnResetInterval;
    static void ResetInterval() { OnResetInterval.Raise(); }
};

}  // namespace Game
