#pragma once

#include "game/monetisation/DisplayAppTypeIDs.h"

namespace Game {

/// Pictures or videos that advertise a game.
struct DisplayAppResources {
    static void Describe(TypeBuilder<DisplayAppResources>& type);

    std::vector<std::string> resources;  ///< their paths
    int32_t lastIndex = -1;              ///< index in Present() of the last GetRandom(), or -1

    bool IsAvailable() const;
    std::string GetRandom();  ///< not the same twice in a row if there are several; empty if none

private:
    std::vector<std::string> Present() const;  ///< `resources` without empty paths
};
using DisplayAppInterstitialInfo = DisplayAppResources;
using DisplayAppRewardVideoInfo = DisplayAppResources;

/// What is needed to advertise one of our games: its ids, name, pictures and videos.
struct DisplayAppCrossPromoInfo {
    static void Describe(TypeBuilder<DisplayAppCrossPromoInfo>& type);

    /// Short, unique code of the game. A link from one of our games to another contains the code of the
    /// first, to tell where the player comes from.
    std::string AdsetName;
    std::string AppTypeID;
    std::string AppID_GP, AppID_iOS;  ///< ids in the stores
    std::string AppName;
    std::string AppIcon;  ///< path of a picture; if empty, the game is never advertised
    std::string endCard;  ///< path of a video that runs in a loop after the advertisement
    DisplayAppInterstitialInfo interstitialInfos;
    DisplayAppRewardVideoInfo rewardVideoInfos;

    DisplayAppEnumType AppEnumType() const;
    const std::string& PlatformAppID() const { return AppID_GP; }
    bool IsAvailableInRemoteConfig() const;
    bool IsIconAvailable() const;
    bool IsInterstitialAvailable() const;
    bool IsRewardVideoAvailable() const;
    bool IsEqualsAppID(std::string_view typeId, bool preventAppWhenNONE) const {
        return DisplayAppTypeIDs::EqualsAppID(typeId, AppTypeID, preventAppWhenNONE);
    }
    /// Copies all fields of `newInfo` that aren't empty, except for AdsetName and AppTypeID.
    void UpdateInfos(const DisplayAppCrossPromoInfo& newInfo);
};

}  // namespace Game
