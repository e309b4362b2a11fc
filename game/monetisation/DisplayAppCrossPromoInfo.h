#pragma once

#include "game/monetisation/DisplayAppTypeIDs.h"

namespace Game {

/// Pictures or videos that advertise a game.
struct DisplayAppResources {
    static void Describe(TypeBuilder<DisplayAppResources>& type);

    std::vector<std::string> resources;  ///< their paths
    int32_t lastIndex = -1;              ///< of the path that GetRandom() returned last; -1: none yet

    bool IsAvailable() const;
    std::string GetRandom();  ///< never the same twice in a row; empty if there is none

private:
    std::vector<std::string> Present() const;  ///< without empty paths
};
using DisplayAppInterstitialInfo = DisplayAppResources;
using DisplayAppRewardVideoInfo = DisplayAppResources;

/// One of our games, as it can be advertised. The AdsetName identifies it.
struct DisplayAppCrossPromoInfo {
    static void Describe(TypeBuilder<DisplayAppCrossPromoInfo>& type);

    std::string AdsetName;  ///< short code, by which links name the game as their source
    std::string AppTypeID;
    std::string AppID_GP, AppID_iOS;  ///< ids in the stores
    std::string AppName;
    std::string AppIcon;  ///< path of a picture; if empty, the game is never advertised
    std::string endCard;  ///< path of a video, which is repeated after the advertisement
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
    /// Copies what `newInfo` has, except for its AdsetName and AppTypeID. Its empty fields change nothing.
    void UpdateInfos(const DisplayAppCrossPromoInfo& newInfo);
};

}  // namespace Game
