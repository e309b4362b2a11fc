#pragma once

#include <deque>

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

    const Info* CurrentAppSettingsInfo();               ///< of this game; none when it isn't listed
    Info* GetAppSettingsInfo(std::string_view typeId);  ///< the first one that has an icon

    // All that can be advertised, but never this game. Once there are some, they stay for good.
    const Infos& AllAvailableIconInfos();
    const Infos& AllAvailableInterstitialInfos();
    const Infos& AllAvailableRewardVideoInfos();
    void ClearCachedValues();

private:
    const Infos& Collect(Infos& known, bool (Info::*isAvailable)() const);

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
    static std::string GetCrossPromoUrl(std::string_view typeId, const std::string& campaign);
    static bool IsUrlIconAvailable(std::string_view typeId);
};

}  // namespace Game
