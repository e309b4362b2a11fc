#pragma once

#include "game/monetisation/DisplayAppTypeIDs.h"

namespace Game {

/// Pictures or videos of a game, by their paths in the resources.
struct DisplayAppResources {
    static void Describe(TypeBuilder<DisplayAppResources>& type);

    std::vector<std::string> resources;
    int32_t lastIndex = -1;

    bool IsAvailable() const;
    std::string GetRandom();  ///< not the same twice running; empty without any

private:
    std::vector<std::string> Present() const;
};
using DisplayAppInterstitialInfo = DisplayAppResources;
using DisplayAppRewardVideoInfo = DisplayAppResources;

/// A game of the makers that this one may advertise. Two with the same AdsetName are the same.
struct DisplayAppCrossPromoInfo {
    static void Describe(TypeBuilder<DisplayAppCrossPromoInfo>& type);

    std::string AdsetName;  ///< its short code, by which links tell who sent the player
    std::string AppTypeID;
    std::string AppID_GP, AppID_iOS;  ///< in the stores
    std::string AppName;
    std::string AppIcon;  ///< a picture; without one it is never advertised
    std::string endCard;  ///< a video that repeats itself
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
    void UpdateInfos(const DisplayAppCrossPromoInfo& newInfo);  ///< with what that one has
};

}  // namespace Game
