#pragma once

#include <string>

#include "game/monetisation/DisplayAppCrossPromoInfo.h"
#include "game/monetisation/PauseWatch.h"

namespace Game {

/// The beginning of log messages about exceptions in handlers of advertisement events, see
/// Signal::RaiseLogged().
constexpr const char* ListenerError = "A listener of advertisements failed: ";

/// Reports when the player leaves the game or returns, as long as the program runs: its object stays when
/// another scene is loaded.
class DisplayAppPauseHelper : public PauseWatch<DisplayAppPauseHelper> {
public:
    static void Describe(TypeBuilder<DisplayAppPauseHelper>&) {}
    static void MakeSureThereIsOne();
};

/// The ids of our games in the stores. The index is the number of the game, see DisplayAppEnumType.
struct DisplayAppStores {
    static void Describe(TypeBuilder<DisplayAppStores>& type);
    std::vector<std::string> otherStoreIds, packageIds;
};

/// Advertises our other games. Opens their pages in the store, and lets DisplayAppPanel show advertisements
/// for them when no advertising partner has one.
class DisplayAppController {
public:
    using Info = DisplayAppCrossPromoInfo;

    // A visit to the store has ended. It is successful if the player has stayed for three seconds or longer
    // and the device is online when he returns. Otherwise, the events with "Fail" are raised.
    static inline StaticEvent<DisplayAppEnumType> AppDisplayedEvent, AppFailDisplayedEvent;
    static inline StaticEvent<const std::string&> AppDisplayedIDEvent, AppFailDisplayedIDEvent;

    static inline StaticEvent<> InterstitialClickEvent, InterstitialCloseEvent, InterstitialDisplayEvent;
    static inline StaticEvent<> VideoClickEvent, VideoCloseEvent, VideoDisplayEvent;

    /// Opens the game's page in the store. Does nothing while the player is still visiting another page.
    static void DisplayAppPage(DisplayAppEnumType type, const std::string& campaignName);

    // Show an advertisement of our own. They return false if there is none.
    static bool TryShowInterstitial();
    static bool TryShowRewardVideo();
    static bool IsCrossPromoNoFillEnabled() {
        return !GetParameter("_GAME_CROSSPROMO_NOFILL_DISABLED", false);
    }
    static bool IsCrossPromoEnabled() { return !GetParameter("_GAME_CROSSPROMO_DISABLED", true); }

    // Remote values, read directly from the SDK: available even before RemoteValue has fetched them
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
    static inline Static<std::string> currentOpeningCrossPromoID;  ///< empty while no store page is open
    /// The visit to the store is successful if the player returns at this real time or later.
    static inline Static<double> openingAcceptTime{0};
    static inline Static<std::string> currentInterstitialID, currentVideoID;
    static inline Static<bool> canSendInterstitialClickEvent{false}, canSendVideoClickEvent{false};
};

}  // namespace Game
