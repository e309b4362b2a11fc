#pragma once

#include <vector>

#include "game/base/IAdvertisements.h"
#include "game/missions/MissionRewards.h"
#include "platform/canvas/TextBox.h"
#include "platform/core/Math.h"
#include "sdk/effects/Effect.h"
#include "sdk/ui/UIElement.h"

namespace Game {

/// The half of a page that pays for a mission: plainly, or many times over for a video, and only once.
class RewardPage : public MissionRewards {
public:
    bool isWin = false;
    bool noVideoButton = false;  ///< the key for the larger reward pays without a video

    void ButtonNormal();
    void ButtonVideoAd();
    void AddVideoReward();
    void VideoAdCancelOrFail() {}
    static std::string GetSummaryText(bool missionCompleted);  ///< of the current mission, translated

protected:
    /// What shows the offer. Each may be missing.
    struct Parts {
        Ref<SceneObject> plainKey, videoKey, hand, videoIcon;
        std::vector<Ref<TextBox>> plainLabels, videoLabels;
        Ref<TextBox> plainDiamonds, videoDiamonds;
        Ref<Veltrane::Effects::Effect> plainKeyEffect;
        Color plainKeyColor;  ///< so that it stands back behind the other
    };

    /// An advertisement comes so many seconds after a failure.
    RewardPage(Veltrane::UI::UIElement* window, float breakAfterFailure)
        : window(*window), breakAfterFailure(breakAfterFailure) {}
    virtual ~RewardPage() = default;

    void HearOfVideos();                         ///< once
    void Offer(bool isWin, const Parts& parts);  ///< and counts the mission
    void Withdraw() { ++page; }                  ///< the window shows something else
    static void ShowOnAll(const std::vector<Ref<TextBox>>& labels, float reward);
    bool IsClaimed() const { return isClaimed; }

    virtual float PlainReward() const = 0;
    virtual float VideoReward() const = 0;
    virtual void HoldVideoReward() {}  ///< the player has decided for it: it changes no more
    virtual void CountMission() = 0;   ///< for the chain of missions
    virtual bool ShowsDiamonds() const { return true; }

private:
    void OfferPlainRewardLater(const Parts& parts);
    void ShowDiamonds(const Parts& parts) const;
    void Pay(bool isLarger);
    void GoOn();

    Veltrane::UI::UIElement& window;
    const float breakAfterFailure;
    int32_t page = 0;          ///< how many there have been
    bool isClaimed = false;    ///< the page has paid
    bool awaitsVideo = false;  ///< that it has asked for
    ScopedConnection videoWatched, videoRefused;
};

}  // namespace Game
