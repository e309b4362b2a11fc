#pragma once

#include <functional>

#include "game/base/IAdvertisements.h"
#include "game/base/Stored.h"
#include "platform/audio/Audio.h"
#include "platform/core/Clock.h"
#include "sdk/ads/IAdvertisementsService.h"
#include "sdk/core/BackKeyHold.h"

namespace Game {

/// Connects the game with advertisements. Each scene has one such object. It starts the SDK, reads remote
/// values, and then shows three kinds of advertisements:
///
///     interstitials     full-screen, between missions       ZQPluginsInterstitials.cpp
///     rewarded videos   when the player asks for a reward   ZQPluginsVideos.cpp
///     banners           below windows                       ZQPluginsBinding.cpp, used by BannerController
///
/// The counters and times since the last advertisement are static, so that they continue in the next scene.
class ZQPluginsBinding : public Component, public IAdvertisements {
public:
    static void Describe(TypeBuilder<ZQPluginsBinding>& type);

    static constexpr const char* INTERSTITIAL_PLACEMENT = "GAME";
    static constexpr const char* VERSION_ON_STORE_KEY = "_GAME_VERSION_ON_STORE";

    bool disableAllAds = false;                  ///< disables all except rewarded videos
    Ref<SceneObject> blockInputForInterstitial;  ///< active while the player waits for an interstitial
    // Defaults, which remote values replace. A request is a call of TryShowInterstitialAd().
    int32_t END_AD_FREE_GAMES = 1;         ///< requests until the first interstitial; 0 if not set remotely
    int32_t END_AD_INTERVAL = 1;           ///< requests from one interstitial to the next
    float END_AD_TIME_INTERVAL = 65;       ///< seconds from one interstitial to the next
    float END_AD_START_TIME_INTERVAL = 0;  ///< seconds until the first interstitial; ignored if below 0.5
    /// If the remote value "_GAME_INTERSTITIAL_INTERVAL_DEPENDENCY" is "AND" or missing, interstitials wait
    /// for both intervals, requests and seconds. Otherwise one of them is enough. This flag only makes the
    /// comparison with "AND" ignore case.
    bool END_AD_DEPENDENCY = true;
    bool END_AD_BLOCK_BANNER = true;  ///< no banner before the first interstitial
    /// After the player has watched so many videos on results pages, ItsFreeRV() returns true: he may get the
    /// next reward without a video. 0 disables this.
    int32_t RV_FREE_REWARD_INTERVAL = 0;
    bool firstRVForFree = false;

    static inline Static<bool> IsInitialized{false};  ///< whether the SDK is initialized
    static inline Static<bool> BANNERS_ENABLED{false}, GAMEPLAY_BANNERS_ENABLED{false};
    /// `itsFreeOfInterstitials` is true while the first requests of the session still show no interstitial.
    /// `isInterstitialsInited` is true once the remote values were read.
    static inline Static<bool> itsFreeOfInterstitials{true}, isInterstitialsInited{false};
    /// The number of requests since the last interstitial, and the earliest real time of the next one.
    static inline Static<int32_t> interstitialIntervalShowCounter{0};
    static inline Static<double> interstitialIntervalShowTime{0};
    static inline Static<bool> interstitialShownAtLeastOnce{false};
    static inline Static<int32_t> resultScreenRewardVideoCounter{0};
    static inline StaticEvent<> BannerDisplayEvent, BannerHideEvent;
    static inline Static<bool> isBannerSeen{false};

    static std::string GetAppId();
    /// Makes a text readable for Version: "1,4" becomes "1.4", and "2" becomes "2.0".
    static std::string PrepareStringForVersion(std::string text);

    // Interstitials
    bool TryShowInterstitialAd() override;
    void TryShowInterstitialByAdBreak(float delay) override;
    bool IsInterstitialDue() const override;
    bool CanShowInterstitial() const;
    void ForceInterstitialOnNextShow(bool resetAlsoTime);
    bool ShowInterstitialAd(bool showWaitingScreen);
    bool IsInterstitialReady();
    void ResetInterstitial(bool counter, bool time);

    // Rewarded videos
    enum class VideoEnd { Failed, ClosedEarly, Watched };
    /// Shows a video and calls `ended` once.
    using VideoPlayer = std::function<void(BonusType bonus, std::function<void(VideoEnd end)> ended)>;
    static inline Static<VideoPlayer> videoPlayer;  ///< for tests: replaces the advertisements service

    /// Shows a video, and grants the reward if the player watches it. If he has a ticket, takes that instead
    /// and grants the reward at once, even while another video is awaited.
    void ShowVideo(BonusType bonus) override;
    void ShowVideoWithoutTicket(BonusType bonus) override;
    bool IsVideoAwaited() const override { return bonusType != BonusType::none; }
    bool IsVideoAvailable(BonusType bonus) { return bonus != BonusType::none && IsAnyVideoAdAvaileable(); }
    bool IsAnyVideoAdAvaileable();
    bool ItsFreeRV() const;
    static void ResetResultScreenVideoCounter() { resultScreenRewardVideoCounter = 0; }

    // Banners, see BannerController
    bool ShowBanner();  ///< false if banners aren't allowed now
    void HideBanner();

    void DisplayAppReviewPage() override;
    static void RegisterPush();
    static void ShowRODO();  ///< opens the page for the player's consent to the use of his data

    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;  ///< gives a ticket when the awaited video's reward is earned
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
    using Video = std::shared_ptr<Veltrane::Advertisements::IRewardedAdResult>;
    static void CreditLateVideo(const Video& video);
    static void RefuseReward(BonusType bonus, VideoEnd end);

    std::shared_ptr<InterstitialController> _ic;
    std::shared_ptr<RewardedController> _rvc;
    std::shared_ptr<BannerServiceController> _bc;
    std::vector<ScopedConnection> controllers, others;

    bool interstitialIntervalDependencyAND = true;  ///< wait for both intervals, see END_AD_DEPENDENCY
    bool wasShowedInterstitial = false;  ///< whether an interstitial was requested and hasn't ended yet
    bool isInterstitialSeen = false;
    bool isInterstitialWaitingScreen = false;
    Routine waitingScreen;
    SilenceHold interstitialSilence;

    BonusType bonusType = BonusType::none;  ///< what the awaited video is for; none: no video is awaited
    uint32_t videoRequests = 0;      ///< number of the latest request; answers to earlier ones are ignored
    bool hasTicketForVideo = false;  ///< a ticket stands for the awaited video's reward
    Routine videoWait;               ///< runs while a video is getting ready
    Connection ownVideo;             ///< waits for the end of our own video
    /// The result of the awaited video, once a partner shows it. Null for our own videos.
    Video shownVideo;
    /// The latest video of a partner for which the player got a ticket. Static because the video may end in
    /// the next scene.
    static inline Static<Video> creditedVideo;
    TimeHold videoTime;
    SilenceHold videoSilence;
    Veltrane::UI::BackKeyHold videoBackKey;  ///< windows don't get the back key during a video
};

/// Names the values. The advertisements service gets the same names, which tell it what a video is for.
void DescribeType(TypeBuilder<IAdvertisements::BonusType>& type);

}  // namespace Game
