#pragma once

#include <deque>
#include <functional>
#include <map>

#include "game/monetisation/DisplayAppCrossPromoInfo.h"

namespace Game {

/// The list of our games that this game can advertise without an advertising network. It also contains this
/// game, because links to the other games need its ids: they tell where the player comes from.
class DisplayAppCrossPromoConfig {
public:
    using Info = DisplayAppCrossPromoInfo;
    using Infos = std::vector<Info*>;
    static void Describe(TypeBuilder<DisplayAppCrossPromoConfig>& type);

    static DisplayAppCrossPromoConfig& Instance();

    std::string currentAppID{DisplayAppTypeIDs::NONE};
    std::vector<Info> crossPromoSettings;     ///< the list in the settings file
    std::deque<Info> usedCrossPromoSettings;  ///< the list in use; a deque, so that pointers stay valid

    /// Adds games, or updates those with the same AdsetName.
    void AddAdditionalCrossPromoInfos(const std::vector<Info>& infos);

    /// The entry of this game, or null if it isn't listed. If reading this game's id fails, later calls try
    /// it again, up to five times.
    const Info* CurrentAppSettingsInfo();
    void CurrentAppSettingsInfoIndexDecrease() { ++currentEntry; }  ///< counts a failed try
    DisplayAppEnumType CurrentAppSettingsEnum();
    /// The first entry for `app` that has an icon, or null.
    Info* GetAppSettingsInfo(const DisplayAppType& app);
    static std::string GetAppId();                                 ///< this game's id in the store
    static inline Static<std::function<std::string()>> readAppId;  ///< for tests: used by GetAppId()

    bool IsIconAvailable(const DisplayAppType& app) const { return IsAny(app, &Info::IsIconAvailable); }
    bool IsInterstitialAvailable(const DisplayAppType& app) const {
        return IsAny(app, &Info::IsInterstitialAvailable);
    }
    bool IsRewardVideoAvailable(const DisplayAppType& app) const {
        return IsAny(app, &Info::IsRewardVideoAvailable);
    }

    // Our other games that have an icon, a full-screen picture or a video, as the function's name says.
    // Unless it is empty, the result is kept until ClearCachedValues() is called.
    const Infos& AllAvailableIconInfos();
    const Infos& AllAvailableInterstitialInfos();
    const Infos& AllAvailableRewardVideoInfos();
    void ClearCachedValues();

private:
    /// Special values of `currentEntry`, which is an index otherwise. As long as reading this game's id
    /// fails, `currentEntry` counts the tries, from FirstTry up to LastTry.
    static constexpr int32_t NotListed = -1, FirstTry = -999, LastTry = -995;

    void FindCurrentEntry();
    bool IsAny(std::string_view typeId, bool (Info::*isAvailable)() const) const;
    const Infos& Collect(Infos& known, bool (Info::*isAvailable)() const);

    int32_t currentEntry = FirstTry;  ///< index of this game in the list, or one of the values above
    bool isTryCounted = false;        ///< a failed try will be counted soon; ignore further ones until then
    Infos iconInfos, interstitialInfos, rewardVideoInfos;
    static inline Static<std::shared_ptr<DisplayAppCrossPromoConfig>> instance;
};

/// Links to the store pages of our games. They name this game as their source.
struct DisplayAppCrossPromo {
    /// {0}: store id of the advertised game, {1}: campaign, {2} and {3}: AdsetName and store id of this game.
    static constexpr const char* GenericUrlScheme =
        "https://clicks.veltrane.example/{0}?pid=af_cross_promotion&c={1}&af_click_lookback=7d&af_adset={2}"
        "&af_siteid={3}";

    /// The link to the store page of `targetInfo`. Empty if there can't be one, for example because the game
    /// has no store id.
    static std::string GetGenericCrossPromoUrl(const DisplayAppCrossPromoInfo* currentInfo,
                                               const DisplayAppCrossPromoInfo* targetInfo,
                                               const std::string& campaign);
    /// The link to the store page of `target`. It names this game as its source, or `current` if it is given.
    static std::string GetGenericCrossPromoUrl(const DisplayAppType& target, const std::string& campaign);
    static std::string GetGenericCrossPromoUrl(const DisplayAppType& current, const DisplayAppType& target,
                                               const std::string& campaign);
    static std::string GetCrossPromoUrl(const std::string& typeId, const std::string& campaign) {
        return GetGenericCrossPromoUrl(typeId, campaign);
    }
    static std::string GetCrossPromoUrl(DisplayAppEnumType type, const std::string& campaign);

    using Urls = std::map<DisplayAppEnumType, std::string>;
    static inline Static<Urls> cpURLs;  ///< fixed links; other games get a generic link
    static const Urls& GetCrossPromoUrls() { return cpURLs; }

    // Whether the game can be advertised with an icon, a full-screen picture or a video, as the function's
    // name says. This also needs a link to the game.
    static bool IsUrlIconAvailable(const DisplayAppType& app);
    static bool IsUrlInterstitialAvailable(const DisplayAppType& app);
    static bool IsUrlRewardVideoAvailable(const DisplayAppType& app);
};

}  // namespace Game
