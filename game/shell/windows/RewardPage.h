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
    /// The parts of the window that show the offer. Any of them may be null. A "key" is a button.
    struct Parts {
        Ref<SceneObject> plainKey, videoKey, hand, videoIcon;
        std::vector<Ref<TextBox>> plainLabels, videoLabels;
        Ref<TextBox> plainDiamonds, videoDiamonds;
        Ref<Veltrane::Effects::Effect> plainKeyEffect;
        Color plainKeyColor;  ///< should be inconspicuous, so that videoKey stands out
    };

    /// `breakAfterFailure`: seconds between claiming the reward for a failed mission and an advertisement.
    RewardPage(Veltrane::UI::UIElement* window, float breakAfterFailure)
        : window(*window), breakAfterFailure(breakAfterFailure) {}
    virtual ~RewardPage() = default;

    /// Subscribes to the events of videos, which pay the larger reward. Call once, before the first Offer().
    void HearOfVideos();
    void Offer(bool isWin, const Parts& parts);  ///< also counts the mission as won or lost
    void Withdraw() { ++page; }  ///< ends the offer; call when the window shows something else
    static void ShowOnAll(const std::vector<Ref<TextBox>>& labels, float reward);
    bool IsClaimed() const { return isClaimed; }

    virtual float PlainReward() const = 0;
    virtual float VideoReward() const = 0;
    /// Called when the player chooses the larger reward. From then on, VideoReward() must not change.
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
    /// Number of the current offer; changes with each Offer() and Withdraw(). The button for the plain reward
    /// appears some seconds after Offer(), but only if this number is still the same.
    int32_t page = 0;
    bool isClaimed = false;    ///< whether the reward was paid
    bool awaitsVideo = false;  ///< whether a video was requested that hasn't ended yet
    ScopedConnection videoWatched, videoRefused;
};

}  // namespace Game
