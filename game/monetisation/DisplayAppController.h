#pragma once

#include <string>

#include "game/monetisation/DisplayAppCrossPromoInfo.h"
#include "game/monetisation/PauseWatch.h"

namespace Game {

/// Behind these words the log tells what a listener has thrown: the others must hear of it all the same.
constexpr const char* ListenerError = "A listener of advertisements failed: ";

/// Hears of pauses for as long as the program runs, whatever scenes come and go.
class DisplayAppPauseHelper : public PauseWatch<DisplayAppPauseHelper> {
public:
    static void Describe(TypeBuilder<DisplayAppPauseHelper>&) {}
    static void MakeSureThereIsOne();
};

/// Ids in the stores, by the games' numbers.
struct DisplayAppStores {
    static void Describe(TypeBuilder<DisplayAppStores>& type);
    std::vector<std::string> otherStoreIds, packageIds;
};

/// Our own advertisements for our other games: the way to the store, and what DisplayAppPanel shows when no
/// partner has anything.
class DisplayAppController {
public:
    using Info = DisplayAppCrossPromoInfo;

    // A visit to a store counts from three seconds on, with a network at its end.
    static inline StaticEvent<DisplayAppEnumType> AppDisplayedEvent, AppFailDisplayedEvent;
    static inline StaticEvent<const std::string&> AppDisplayedIDEvent, AppFailDisplayedIDEvent;

    static inline StaticEvent<> InterstitialClickEvent, InterstitialCloseEvent, InterstitialDisplayEvent;
    static inline StaticEvent<> VideoClickEvent, VideoCloseEvent, VideoDisplayEvent;

    /// Opens the game's page in the store; nothing while another visit goes on.
    static void DisplayAppPage(DisplayAppEnumType type, const std::string& campaignName);

    // Whether one is on screen now
    static bool TryShowInterstitial();
    static bool TryShowRewardVideo();
    static bool IsCrossPromoNoFillEnabled() {
        return !GetParameter("_GAME_CROSSPROMO_NOFILL_DISABLED", false);
    }
    static bool IsCrossPromoEnabled() { return !GetParameter("_GAME_CROSSPROMO_DISABLED", true); }

    // Remote values as the SDK has them, without waiting for the game's own fetch
    static std::string GetParameter(const std::string& key, const std::string& defaultValue);
    static std::string GetParameter(const std::string& key, const char* defaultValue) {
        return GetParameter(key, std::string(defaultValue));
    }
    static bool GetParameter(const std::string& key, bool defaultValue);

private:
    struct Kind;
    static const Kind Interstitial, Video;

    static bool TryShow(const Kind& kind);
    static void OpenLink(const Kind& kind, const Info& info);
    static void Click(const Kind& kind);
    static void Close(const Kind& kind);

    static void BeginVisit(const std::string& typeId);
    static void ApplicationPaused(bool pause);
    static std::string GetAppID(DisplayAppEnumType type);
    static void SendEvent(const char* name, const std::string& openedApp);

    static inline Static<std::string> currentAppID;
    static inline Static<std::string> currentOpeningCrossPromoID;  ///< empty: no visit goes on
    static inline Static<double> openingAcceptTime{0};             ///< real time from which it counts
    static inline Static<std::string> currentInterstitialID, currentVideoID;
    static inline Static<bool> canSendInterstitialClickEvent{false}, canSendVideoClickEvent{false};
};

}  // namespace Game
