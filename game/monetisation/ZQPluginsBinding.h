#pragma once

#include <functional>

#include "game/base/IAdvertisements.h"
#include "platform/audio/Audio.h"
#include "platform/core/Clock.h"

namespace Game {

/// The game's way to advertisements: videos that pay, and the banner below windows that leave it room.
/// Without somebody who plays videos they are refused, as on a phone without a network; a ticket stands in
/// for one all the same.
class ZQPluginsBinding : public Component, public IAdvertisements {
public:
    enum class VideoEnd { Failed, ClosedEarly, Watched };
    /// Shows one and tells once how it ended.
    using VideoPlayer = std::function<void(BonusType bonus, std::function<void(VideoEnd end)> ended)>;

    static void Describe(TypeBuilder<ZQPluginsBinding>&) {}

    static inline Static<VideoPlayer> videoPlayer;  ///< instead of the advertisements service: for tests

    void ShowVideo(BonusType bonus) override;  ///< or takes a ticket, at any time
    bool IsVideoAwaited() const override { return awaited != BonusType::none; }

    // Nothing is shown between games without a service
    void TryShowInterstitialByAdBreak(float /*delay*/) override {}
    bool TryShowInterstitialAd() override { return false; }
    void DisplayAppReviewPage() override {}  ///< needs an id in a store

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

}  // namespace Game
