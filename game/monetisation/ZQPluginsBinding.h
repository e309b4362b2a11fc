#pragma once

#include <functional>

#include "game/base/IAdvertisements.h"
#include "game/base/Stored.h"
#include "platform/audio/Audio.h"
#include "platform/core/Clock.h"
#include "sdk/ads/IAdvertisementsService.h"
#include "sdk/core/BackKeyHold.h"

namespace Game {

/// The game's way to advertisements, one in each scene. It starts the SDK, reads what the makers decide from
/// afar, and then shows
///
///     between games   ZQPluginsInterstitials.cpp   one that covers the screen, paced
///     when asked      ZQPluginsVideos.cpp          a video that pays
///     below windows   here, for BannerController   a banner
///
/// What counts how long ago the last one was outlives the scene.
class ZQPluginsBinding : public Component, public IAdvertisements {
public:
    static void Describe(TypeBuilder<ZQPluginsBinding>& type);

    static constexpr const char* INTERSTITIAL_PLACEMENT = "GAME";
    static constexpr const char* VERSION_ON_STORE_KEY = "_GAME_VERSION_ON_STORE";

    bool disableAllAds = false;  ///< but for videos
    Ref<SceneObject> blockInputForInterstitial;
    // Remote values come before these.
    int32_t END_AD_FREE_GAMES = 1;         ///< the first games of a session end without one
    int32_t END_AD_INTERVAL = 1;           ///< requests until the next one
    float END_AD_TIME_INTERVAL = 65;       ///< seconds until the next one
    float END_AD_START_TIME_INTERVAL = 0;  ///< seconds until the first one, from half a second on
    bool END_AD_DEPENDENCY = true;         ///< "and" is as good as "AND"
    bool END_AD_BLOCK_BANNER = true;       ///< no banner before the first one
    int32_t RV_FREE_REWARD_INTERVAL = 0;   ///< every so many a results page pays without a video; 0: never
    bool firstRVForFree = false;

    static inline Static<bool> IsInitialized{false};  ///< the SDK is up
    static inline Static<bool> BANNERS_ENABLED{false}, GAMEPLAY_BANNERS_ENABLED{false};
    static inline Static<bool> itsFreeOfInterstitials{true}, isInterstitialsInited{false};
    static inline Static<int32_t> interstitialIntervalShowCounter{0};  ///< requests since the last one
    static inline Static<double> interstitialIntervalShowTime{0};      ///< real time from which one may come
    static inline Static<bool> interstitialShownAtLeastOnce{false};
    static inline Static<int32_t> resultScreenRewardVideoCounter{0};
    static inline StaticEvent<> BannerDisplayEvent, BannerHideEvent;
    static inline Static<bool> isBannerSeen{false};

    static std::string GetAppId();
    /// "1,4" is 1.4, and "2" is 2.0.
    static std::string PrepareStringForVersion(std::string text);

    // Between games
    bool TryShowInterstitialAd() override;
    void TryShowInterstitialByAdBreak(float delay) override;
    bool IsInterstitialDue() const override;
    bool CanShowInterstitial() const;
    void ForceInterstitialOnNextShow(bool resetAlsoTime);
    bool ShowInterstitialAd(bool showWaitingScreen);
    bool IsInterstitialReady();
    void ResetInterstitial(bool counter, bool time);

    // Videos
    enum class VideoEnd { Failed, ClosedEarly, Watched };
    /// Shows one and tells once how it ended.
    using VideoPlayer = std::function<void(BonusType bonus, std::function<void(VideoEnd end)> ended)>;
    static inline Static<VideoPlayer> videoPlayer;  ///< instead of the advertisements service: for tests

    void ShowVideo(BonusType bonus) override;  ///< or takes a ticket, also meanwhile
    bool IsVideoAwaited() const override { return bonusType != BonusType::none; }
    bool IsVideoAvailable(BonusType bonus) { return bonus != BonusType::none && IsAnyVideoAdAvaileable(); }
    bool IsAnyVideoAdAvaileable();
    bool ItsFreeRV() const;
    static void ResetResultScreenVideoCounter() { resultScreenRewardVideoCounter = 0; }

    // Banners, see BannerController
    bool ShowBanner();  ///< false: there may be none now
    void HideBanner();

    void DisplayAppReviewPage() override;
    static void RegisterPush();
    static void ShowRODO();  ///< the player's say about data

    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

private:
    using InterstitialController = Veltrane::Advertisements::IInterstitialController;
    using RewardedController = Veltrane::Advertisements::IRewardedController;
    using BannerServiceController = Veltrane::Advertisements::IBannerController;

    void StartRAZIR();
    void ForgetSdk();
    void ListenToControllers();
    static Routine FetchAtEndOfFrame();
    static void FetchRemoteValues();
    void InitializationEventHandler();
    void ReadInterstitialValues();
    static void ReadVersionValues();

    bool AllowsInterstitial(bool hasWaitedForGames) const;
    void BeforeInterstitial(bool showWaitingScreen);
    void InterstitialIsSeen();
    bool EndInterstitial();
    void InterstitialShowFail();
    void InternalInterstitialClose();
    void ShowInterstitialWaitingScreen();
    void HideInterstitialWaitingScreen();
    static Routine InterstitialWaitingScreen(ZQPluginsBinding& self);

    static Routine CacheVideoAdAndShow(ZQPluginsBinding& self, std::function<void(VideoEnd end)> ended);
    void VideoDisplayed();
    void LetGameGoOn();
    void VideoEnded(VideoEnd end);
    void GrantReward(BonusType bonus);
    static void CreditLateVideo();
    static void RefuseReward(BonusType bonus, VideoEnd end);

    std::shared_ptr<InterstitialController> _ic;
    std::shared_ptr<RewardedController> _rvc;
    std::shared_ptr<BannerServiceController> _bc;
    std::vector<ScopedConnection> controllers, others;

    bool interstitialIntervalDependencyAND = true;
    bool wasShowedInterstitial = false;  ///< one that was asked for here is on screen, or on its way
    bool isInterstitialSeen = false;
    bool isInterstitialWaitingScreen = false;
    Routine waitingScreen;
    SilenceHold interstitialSilence;

    BonusType bonusType = BonusType::none;  ///< of the video that is awaited
    uint32_t videoRequests = 0;
    Routine videoWait;    ///< for it to get ready
    Connection ownVideo;  ///< to one of ours in its place
    TimeHold videoTime;
    SilenceHold videoSilence;
    Veltrane::UI::BackKeyHold videoBackKey;  ///< no window acts on it meanwhile
};

/// A row's name is the placement under which the video is asked for.
void DescribeType(TypeBuilder<IAdvertisements::BonusType>& type);

}  // namespace Game
