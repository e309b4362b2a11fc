#pragma once

#include <vector>

#include "game/base/IAdvertisements.h"
#include "game/missions/MissionRewards.h"
#include "platform/canvas/TextBox.h"
#include "platform/core/Math.h"
#include "sdk/effects/Effect.h"
#include "sdk/ui/UIElement.h"

namespace Game {

/// The part of a window that pays for a mission. The player gets the plain reward, or a larger one for a
/// video, but only once.
class RewardPage : public MissionRewards {
public:
    bool isWin = false;
    bool noVideoButton = false;  ///< the button for the larger reward works without a video

    void ButtonNormal();
    void ButtonVideoAd();
    void AddVideoReward();
    void VideoAdCancelOrFail() {}
    /// Translated text on how the current mission ended.
    static std::string GetSummaryText(bool missionCompleted);

protected:
    /// The parts of the window that show the offer. Any of them may be null.
    struct Parts {
        Ref<SceneObject> plainKey, videoKey, hand, videoIcon;
        std::vector<Ref<TextBox>> plainLabels, videoLabels;
        Ref<TextBox> plainDiamonds, videoDiamonds;
        Ref<Veltrane::Effects::Effect> plainKeyEffect;
        Color plainKeyColor;  ///< inconspicuous, so that the video button stands out
    };

    /// After the reward for a failed mission, an advertisement shows `breakAfterFailure` seconds later.
    RewardPage(Veltrane::UI::UIElement* window, float breakAfterFailure)
        : window(*window), breakAfterFailure(breakAfterFailure) {}
    virtual ~RewardPage() = default;

    void HearOfVideos();                         ///< call once, before the first offer
    void Offer(bool isWin, const Parts& parts);  ///< also counts the mission as won or lost
    void Withdraw() { ++page; }  ///< ends the offer; call when the window shows something else
    static void ShowOnAll(const std::vector<Ref<TextBox>>& labels, float reward);
    bool IsClaimed() const { return isClaimed; }

    virtual float PlainReward() const = 0;
    virtual float VideoReward() const = 0;
    /// The player has chosen the reward for a video. From now on it must not change.
    virtual void HoldVideoReward() {}
    virtual void CountMission() = 0;  ///< reports the win or failure to the MissionController
    virtual bool ShowsDiamonds() const { return true; }

private:
    void OfferPlainRewardLater(const Parts& parts);
    void ShowDiamonds(const Parts& parts) const;
    void Pay(bool isLarger);
    void GoOn();

    Veltrane::UI::UIElement& window;
    const float breakAfterFailure;
    /// Changes with each Offer() and Withdraw(). The plain reward appears late: if this number has changed
    /// since the offer, it doesn't appear any more.
    int32_t page = 0;
    bool isClaimed = false;    ///< whether the reward was paid
    bool awaitsVideo = false;  ///< whether a video was requested that hasn't ended yet
    ScopedConnection videoWatched, videoRefused;
};

}  // namespace Game
