#pragma once

#include <functional>

#include "game/monetisation/DisplayAppCrossPromoConfig.h"
#include "platform/core/Routine.h"
#include "platform/pictures/Picture.h"
#include "sdk/ui/CoverPage.h"

namespace Game {

/// Shows a full-screen advertisement for one of our games: a picture, or a video and then the end card of the
/// game. The running game is paused meanwhile. The player can close the advertisement after some seconds.
/// Only one can be shown at a time.
class DisplayAppPanel : public Component {
public:
    using Info = DisplayAppCrossPromoInfo;
    using Callback = std::function<void(const Info& info)>;
    static void Describe(TypeBuilder<DisplayAppPanel>& type);

    std::vector<Info> customCrossPromo;  ///< games to add to the list in DisplayAppCrossPromoConfig
    /// Seconds until the player can close the advertisement.
    int32_t interstitialTimeToClose = 2, videoTimeToClose = 15;
    bool progressAsLoading = false;         ///< the ring of the countdown fills up instead of emptying
    bool canUseInterstitialAsVideo = true;  ///< shows a picture if there is no video

    // Return false if nothing can be shown now. A click doesn't close the advertisement.
    static bool TryShowInterstitial(Callback onClick, Callback onClose);
    static bool TryShowRewardVideo(Callback onClick, Callback onClose);
    static bool CanShowAnyInterstitial();
    static bool CanShowAnyVideoReward();
    static bool CanBeClosed();  ///< true if an advertisement is shown and the player may close it
    bool CanShowAd() const { return !page; }

    void OnCreate() override;
    void OnDestroy() override;

private:
    static DisplayAppPanel* Ready();  ///< null without a panel, or if our own advertisements are disabled
    bool ShowPicture(Callback onClick, Callback onClose, int32_t seconds);
    bool ShowVideo(Callback onClick, Callback onClose);
    bool Open(Info& info, Callback onClick, Callback onClose);
    void FillIn();
    bool ShowClip(const std::string& path, bool isLooping);
    bool ShowEndCard();
    static Routine CloseTimerCor(DisplayAppPanel& panel, int32_t timeToClose);
    void ButtonClose();

    static inline Static<WeakRef<DisplayAppPanel>> instance;
    Ref<Veltrane::UI::CoverPage> page;  ///< null while nothing is shown
    Info* current = nullptr;
    Callback clicked, closed;
    bool canUseCloseButton = false, isEndCardShowing = false;
};

}  // namespace Game
