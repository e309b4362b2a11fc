#pragma once

#include <functional>

#include "game/base/Static.h"
#include "platform/audio/Audio.h"
#include "platform/core/Clock.h"
#include "platform/scene/Component.h"

namespace Game {

/// The game's way to advertisements: videos that pay, and the banner below windows that leave it room.
/// Without somebody who plays videos they are refused, as on a phone without a network; a ticket stands in
/// for one all the same.
class ZQPluginsBinding : public Component {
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
    enum class VideoEnd { Failed, ClosedEarly, Watched };
    /// Shows one and tells once how it ended.
    using VideoPlayer = std::function<void(BonusType bonus, std::function<void(VideoEnd end)> ended)>;

    static void Describe(TypeBuilder<ZQPluginsBinding>&) {}

    static ZQPluginsBinding* Instance();  ///< none, with a logged error, in a scene without one
    static bool IsReady();                ///< the remote values are there
    static inline Static<bool> isInReview{true};
    static inline StaticEvent<BonusType> OnVideoWatchedAction;
    static inline StaticEvent<BonusType> OnVideoRefusedAction;  ///< the request ended without a reward
    static inline StaticEvent<> InitializationEvent;  ///< the remote values are there, or won't come

    static inline Static<VideoPlayer> videoPlayer;  ///< instead of the advertisements service: for tests

    void ShowVideo(BonusType bonus);  ///< ignored while another one is awaited, unless there is a ticket
    bool IsVideoAwaited() const { return awaited != BonusType::none; }

    // Nothing is shown between games without a service
    void TryShowInterstitialByAdBreak(float /*delay*/) {}
    bool TryShowInterstitialAd() { return false; }
    void DisplayAppReviewPage() {}  ///< needs an id in a store

    void OnStart() override;
    void OnDestroy() override;

private:
    void FetchRemoteValues();
    static Routine PlayVideo(BonusType bonus, std::function<void(VideoEnd end)> ended);
    void VideoEnded(VideoEnd end);
    static void GrantReward(BonusType bonus);

    BonusType awaited = BonusType::none;
    TimeHold time;
    SilenceHold silence;
    ScopedConnection started, fetched, failed, windowShows, windowHides;
};

/// The advertisements during play, which only a service begins.
struct GameplayInterstitials {
    static void ResetInterval() {}
};

}  // namespace Game
