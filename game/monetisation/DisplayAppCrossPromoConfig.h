#pragma once

#include <deque>
#include <functional>
#include <map>

#include "game/monetisation/DisplayAppCrossPromoInfo.h"

namespace Game {

/// The games that this one may advertise by itself, without anybody's network. It is among them, or no link
/// could tell who sent the player.
class DisplayAppCrossPromoConfig {
public:
    using Info = DisplayAppCrossPromoInfo;
    using Infos = std::vector<Info*>;
    static void Describe(TypeBuilder<DisplayAppCrossPromoConfig>& type);

    static DisplayAppCrossPromoConfig& Instance();

    std::string currentAppID{DisplayAppTypeIDs::NONE};
    std::vector<Info> crossPromoSettings;     ///< as authored
    std::deque<Info> usedCrossPromoSettings;  ///< what everybody asks; none of it ever moves

    void AddAdditionalCrossPromoInfos(const std::vector<Info>& infos);

    /// Of this game; none when it isn't listed. The platform has five tries to tell its id.
    const Info* CurrentAppSettingsInfo();
    void CurrentAppSettingsInfoIndexDecrease() { ++currentEntry; }  ///< that try has failed
    DisplayAppEnumType CurrentAppSettingsEnum();
    Info* GetAppSettingsInfo(const DisplayAppType& app);           ///< the first one that has an icon
    static std::string GetAppId();                                 ///< this game's in the store
    static inline Static<std::function<std::string()>> readAppId;  ///< instead of the device's: for tests

    bool IsIconAvailable(const DisplayAppType& app) const { return IsAny(app, &Info::IsIconAvailable); }
    bool IsInterstitialAvailable(const DisplayAppType& app) const {
        return IsAny(app, &Info::IsInterstitialAvailable);
    }
    bool IsRewardVideoAvailable(const DisplayAppType& app) const {
        return IsAny(app, &Info::IsRewardVideoAvailable);
    }

    // All that can be advertised, but never this game. Once there are some, they stay for good.
    const Infos& AllAvailableIconInfos();
    const Infos& AllAvailableInterstitialInfos();
    const Infos& AllAvailableRewardVideoInfos();
    void ClearCachedValues();

private:
    /// What `currentEntry` is without an entry.
    static constexpr int32_t NotListed = -1, FirstTry = -999, LastTry = -995;

    void FindCurrentEntry();
    bool IsAny(std::string_view typeId, bool (Info::*isAvailable)() const) const;
    const Infos& Collect(Infos& known, bool (Info::*isAvailable)() const);

    int32_t currentEntry = FirstTry;  ///< this game's place in the list
    bool isTryCounted = false;        ///< at the next step
    Infos iconInfos, interstitialInfos, rewardVideoInfos;
    static inline Static<std::shared_ptr<DisplayAppCrossPromoConfig>> instance;
};

/// Links to the stores that tell who sent the player.
struct DisplayAppCrossPromo {
    /// The promoted game, the campaign, and this game's short code and id.
    static constexpr const char* GenericUrlScheme =
        "https://clicks.veltrane.example/{0}?pid=af_cross_promotion&c={1}&af_click_lookback=7d&af_adset={2}"
        "&af_siteid={3}";

    /// Empty when there can be none, as from a game to itself.
    static std::string GetGenericCrossPromoUrl(const DisplayAppCrossPromoInfo* currentInfo,
                                               const DisplayAppCrossPromoInfo* targetInfo,
                                               const std::string& campaign);
    /// From this game, or from another listed one.
    static std::string GetGenericCrossPromoUrl(const DisplayAppType& target, const std::string& campaign);
    static std::string GetGenericCrossPromoUrl(const DisplayAppType& current, const DisplayAppType& target,
                                               const std::string& campaign);
    static std::string GetCrossPromoUrl(const std::string& typeId, const std::string& campaign) {
        return GetGenericCrossPromoUrl(typeId, campaign);
    }
    static std::string GetCrossPromoUrl(DisplayAppEnumType type, const std::string& campaign);

    using Urls = std::map<DisplayAppEnumType, std::string>;
    static inline Static<Urls> cpURLs;  ///< links that take the place of the generic ones
    static const Urls& GetCrossPromoUrls() { return cpURLs; }

    // Whether there is a link to it, and what it takes to advertise it
    static bool IsUrlIconAvailable(const DisplayAppType& app);
    static bool IsUrlInterstitialAvailable(const DisplayAppType& app);
    static bool IsUrlRewardVideoAvailable(const DisplayAppType& app);
};

}  // namespace Game
