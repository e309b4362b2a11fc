#pragma once

#include <functional>

#include "game/monetisation/DisplayAppCrossPromoConfig.h"
#include "platform/core/Routine.h"
#include "platform/pictures/Picture.h"
#include "sdk/ui/CoverPage.h"

namespace Game {

/// Shows an advertisement of our own over the whole screen, the game standing still behind it: a picture, or
/// a video and then the game's end card. It can be closed after some seconds. One at a time.
class DisplayAppPanel : public Component {
public:
    using Info = DisplayAppCrossPromoInfo;
    using Callback = std::function<void(const Info& info)>;
    static void Describe(TypeBuilder<DisplayAppPanel>& type);

    std::vector<Info> customCrossPromo;                          ///< besides the makers' list
    int32_t interstitialTimeToClose = 2, videoTimeToClose = 15;  ///< seconds
    bool progressAsLoading = false;                              ///< the ring fills instead of running out
    bool canUseInterstitialAsVideo = true;

    // Whether one is on screen now. A click doesn't close it.
    static bool TryShowInterstitial(Callback onClick, Callback onClose);
    static bool TryShowRewardVideo(Callback onClick, Callback onClose);
    static bool CanShowAnyInterstitial();
    static bool CanShowAnyVideoReward();
    bool CanShowAd() const { return !page; }

    void OnCreate() override;
    void OnDestroy() override;

private:
    static DisplayAppPanel* Ready();  ///< none when our own advertisements are off
    bool ShowPicture(Callback onClick, Callback onClose, int32_t seconds);
    bool ShowVideo(Callback onClick, Callback onClose);
    bool Open(Info& info, Callback onClick, Callback onClose);
    void FillIn();
    bool ShowClip(const std::string& path, bool isLooping);
    bool ShowEndCard();
    static Routine CloseTimerCor(DisplayAppPanel& panel, int32_t timeToClose);
    void ButtonClose();

    static inline Static<WeakRef<DisplayAppPanel>> instance;
    Ref<Veltrane::UI::CoverPage> page;  ///< none: nothing is on screen
    Info* current = nullptr;
    Callback clicked, closed;
    bool canUseCloseButton = false, isEndCardShowing = false;
};

}  // namespace Game
