/*
 * Sends the player to the store pages of our other games and shows our own interstitials and
 * rewarded videos. DisplayAppPage() starts a visit, and ApplicationPaused() ends it on return and
 * raises the success or failure events; currentOpeningCrossPromoID connects the two and keeps a
 * second visit from starting meanwhile. TryShow() takes both sorts of advertisement through the
 * same functions, with their differences in a Kind. A click runs OpenLink() and then Click(),
 * which reports the id that OpenLink() has stored; Close() reports that id again and clears it.
 */
#include "game/monetisation/DisplayAppController.h"

#include "game/monetisation/DisplayAppCrossPromoConfig.h"
#include "game/monetisation/DisplayAppPanel.h"
#include "game/monetisation/StorePage.h"
#include "platform/core/Clock.h"
#include "platform/core/Text.h"
#include "platform/device/Device.h"
#include "platform/resources/Resources.h"
#include "platform/scene/World.h"
#include "sdk/core/Core.h"
#include "sdk/services/IFirebaseRemoteConfigService.h"
#include "sdk/services/IFirebaseService.h"

namespace Game {
namespace {

constexpr double waitingInBackgroundToAccept = 3;  // seconds; shorter visits to the store count as failed

}  // namespace

/// The differences between interstitials (full-screen advertisements) and rewarded videos.
struct DisplayAppController::Kind {
    bool (*show)(DisplayAppPanel::Callback onClick, DisplayAppPanel::Callback onClose);
    const char *campaign, *linkKey, *openedEvent, *successEvent;
    // These refer to the static members of DisplayAppController, so the shared functions change
    // the state of the right kind even though they get a const Kind.
    StaticEvent<>&displayed, &clicked, &closed;
    Static<bool>& canSendClickEvent;
    Static<std::string>& currentID;
};

const DisplayAppController::Kind DisplayAppController::Interstitial{
    &DisplayAppPanel::TryShowInterstitial,
    "interstitial_no_fill",
    "_GAME_CROSSPROMO_INT_URL_",
    "INT_AD_CP_MULTIPROJ_OPENED",
    "INT_AD_CP_MULTIPROJ_SUCCESS",
    InterstitialDisplayEvent,
    InterstitialClickEvent,
    InterstitialCloseEvent,
    canSendInterstitialClickEvent,
    currentInterstitialID,
};
const DisplayAppController::Kind DisplayAppController::Video{
    &DisplayAppPanel::TryShowRewardVideo,
    "rv_no_fill",
    "_GAME_CROSSPROMO_RV_URL_",
    "VIDEO_AD_CP_MULTIPROJ_OPENED",
    "VIDEO_AD_CP_MULTIPROJ_SUCCESS",
    VideoDisplayEvent,
    VideoClickEvent,
    VideoCloseEvent,
    canSendVideoClickEvent,
    currentVideoID,
};

void DisplayAppPauseHelper::MakeSureThereIsOne() {
    constexpr const char* Name = "[DisplayAppPauseHelper]";
    // The name is the only mark by which an existing helper is recognised, so repeated calls don't
    // create a second one.
    if (World::Current().FindByName(Name)) return;
    auto object = World::Current().Create(Name);
    object->Add<DisplayAppPauseHelper>();
    // If the helper went away with its scene, the return of the player would go unnoticed:
    // currentOpeningCrossPromoID would stay set and DisplayAppPage() would refuse further visits.
    object->KeepThroughLoads();
}

// Remote values

std::string DisplayAppController::GetParameter(const std::string& key, const std::string& defaultValue) {
    // The default applies if the service is absent, not initialised or not loaded yet, or if the
    // key is unknown. A value that is found is returned even if it is empty.
    auto service = Core::GetService<Veltrane::Firebase::IFirebaseRemoteConfigService>();
    auto isThere = service && service->IsRemoteConfigInitialized() && service->IsRemoteConfigLoaded();
    auto found = isThere ? service->RemoteConfig().Find(key) : nullptr;
    return found ? *found : defaultValue;
}

bool DisplayAppController::GetParameter(const std::string& key, bool defaultValue) {
    // A missing value arrives here as an empty word. Only "true" and "false" count, in any case
    // and with spaces around them; anything else gives the default. For example, "1" is false if
    // the default is false, and "no" is true if the default is true.
    auto word = ToLower(Trim(GetParameter(key, std::string())));
    return word == "true" || (word != "false" && defaultValue);
}

// Visits to the store

void DisplayAppController::DisplayAppPage(DisplayAppEnumType type, const std::string& campaignName) {
    auto typeId = DisplayAppTypeIDs::Instance().NameOf(type);
    if (type == DisplayAppEnumType::NONE || typeId.empty() || !currentOpeningCrossPromoID->empty()) return;
    // The generic link is empty if this game or the target isn't listed, or if the target has no
    // icon or store id. In that case the page is opened by its package id instead.
    if (auto link = DisplayAppCrossPromo::GetCrossPromoUrl(typeId, campaignName); !link.empty()) {
        // The visit must begin before the store opens, so that the pause caused by leaving the
        // game already reaches ApplicationPaused().
        BeginVisit(typeId);
        // A remote value can replace the link, but only for a game that has a link in the first
        // place.
        Device::Current().OpenWebAddress(GetParameter("_GAME_CROSSPROMO_URL_" + typeId, link));
    } else if (auto packageId = GetAppID(type); !packageId.empty()) {
        BeginVisit(typeId);
        OpenStorePage(packageId, GetParameter("DISPLAY_APP_PAGE_URL", ""));
    }
}

void DisplayAppController::BeginVisit(const std::string& typeId) {
    DisplayAppPauseHelper::MakeSureThereIsOne();
    currentOpeningCrossPromoID = typeId;
    // A provisional time, in case no pause is reported before the return; a pause sets it anew.
    openingAcceptTime = Clock::Current().RealTime() + waitingInBackgroundToAccept;
    // Removing the handler first keeps it from being registered twice, for example when an earlier
    // visit hasn't ended with a return.
    DisplayAppPauseHelper::ApplicationPausedEvent.Remove(&DisplayAppController::ApplicationPaused);
    DisplayAppPauseHelper::ApplicationPausedEvent.Add(&DisplayAppController::ApplicationPaused);
}

/// The time of the visit is measured from the moment when the player leaves the game.
void DisplayAppController::ApplicationPaused(bool pause) {
    auto now = Clock::Current().RealTime();
    if (pause) {
        // With three seconds to wait, a player who leaves at 100.0 has to return at 103.0 or
        // later; a return at 102.5 counts as failed.
        openingAcceptTime = now + waitingInBackgroundToAccept;
        return;
    }
    DisplayAppPauseHelper::ApplicationPausedEvent.Remove(&DisplayAppController::ApplicationPaused);
    // The id is cleared before the events are raised, so a listener can already open the next page
    // with DisplayAppPage().
    auto visited = std::exchange(*currentOpeningCrossPromoID, "");
    if (visited.empty()) return;
    auto isOnline = Device::Current().facts.reachability != Reachability::None;
    auto hasCounted = now >= openingAcceptTime && isOnline;
    // The events with a type need an id that DisplayAppTypeIDs knows. Those with the id as a
    // string are raised in either case.
    if (auto type = DisplayAppTypeIDs::Instance().Find(visited))
        (hasCounted ? AppDisplayedEvent : AppFailDisplayedEvent).RaiseLogged(ListenerError, *type);
    (hasCounted ? AppDisplayedIDEvent : AppFailDisplayedIDEvent).RaiseLogged(ListenerError, visited);
}

/// The package id of a game, to open its store page if there is no cross-promotion link to it. Empty if the
/// game isn't listed.
std::string DisplayAppController::GetAppID(DisplayAppEnumType type) {
    auto stores = Resources::Current().LoadSettings<DisplayAppStores>("Promo/stores");
    // A negative number would become a huge index here, so the single comparison with the size
    // rejects it too.
    auto row = static_cast<size_t>(type);
    return stores && row < stores->packageIds.size() ? stores->packageIds[row] : "";
}

// Our own advertisements, shown when no partner has one

bool DisplayAppController::TryShowInterstitial() { return TryShow(Interstitial); }
bool DisplayAppController::TryShowRewardVideo() { return TryShow(Video); }

bool DisplayAppController::TryShow(const Kind& kind) {
    // The callbacks run later, when the player clicks or closes. They may keep a reference to
    // `kind` because both kinds are static objects.
    auto isShown = kind.show(
        [&kind](const Info& info) {
            // OpenLink() has to come first: it sets the id that Click() sends to analytics.
            OpenLink(kind, info);
            Click(kind);
        },
        [&kind](const Info&) { Close(kind); });
    if (!isShown) return false;
    // Allows one "opened" event for this advertisement. Click() takes the permission away again.
    kind.canSendClickEvent = true;
    kind.displayed.RaiseLogged(ListenerError);
    return true;
}

void DisplayAppController::OpenLink(const Kind& kind, const Info& info) {
    auto current = DisplayAppCrossPromoConfig::Instance().CurrentAppSettingsInfo();
    auto link = DisplayAppCrossPromo::GetGenericCrossPromoUrl(current, &info, kind.campaign);
    // A link that isn't empty also proves that `current` isn't null, since
    // GetGenericCrossPromoUrl() returns an empty one for a null entry. The next lines rely on
    // this.
    if (link.empty()) return;
    currentAppID = current->AppTypeID;
    kind.currentID = info.AppTypeID;
    Device::Current().OpenWebAddress(GetParameter(kind.linkKey + info.AppTypeID, link));
}

void DisplayAppController::Click(const Kind& kind) {
    // Further clicks on the same advertisement still raise the `clicked` event below, but they
    // aren't sent to analytics again.
    if (std::exchange(*kind.canSendClickEvent, false)) SendEvent(kind.openedEvent, kind.currentID);
    kind.clicked.RaiseLogged(ListenerError);
}

void DisplayAppController::Close(const Kind& kind) {
    // The id must be sent before it is cleared. Clearing it keeps the next advertisement from
    // reporting this game.
    SendEvent(kind.successEvent, kind.currentID);
    kind.currentID = "";
    kind.closed.RaiseLogged(ListenerError);
}

void DisplayAppController::SendEvent(const char* name, const std::string& openedApp) {
    // Without the analytics service the event is dropped. CURRENT_APP is the id that the last
    // successful OpenLink() stored, whichever kind it was for.
    if (auto analytics = Core::GetService<Veltrane::Firebase::IFirebaseService>())
        analytics->LogEvent(name, {{"CURRENT_APP", Value(*currentAppID)}, {"OPENED_APP", Value(openedApp)}});
}

void DisplayAppStores::Describe(TypeBuilder<DisplayAppStores>& type) {
    type.Field<&DisplayAppStores::otherStoreIds>().Field<&DisplayAppStores::packageIds>();
}

// DisplayAppStores is plain data that GetAppID() loads as settings, while the helper is a
// component that MakeSureThereIsOne() attaches to an object.
void RegisterDisplayAppController(TypeRegistry& types) {
    types.Add<DisplayAppStores>("Game.DisplayAppStores");
    AddComponent<DisplayAppPauseHelper>(types, "Game.DisplayAppPauseHelper");
}

}  // namespace Game
