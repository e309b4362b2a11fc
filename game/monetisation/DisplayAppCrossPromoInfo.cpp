/*
 * Holds what is known about a game that can be advertised, and decides which sorts of
 * advertisement it has material for. Each availability check combines the paths in the entry with
 * a remote switch for the game. GetRandom() picks a path and remembers it to avoid a repetition,
 * and UpdateInfos() merges a newer entry into an existing one.
 */
#include "game/monetisation/DisplayAppCrossPromoInfo.h"

#include <algorithm>

#include "game/monetisation/DisplayAppController.h"
#include "platform/core/Random.h"

namespace Game {

void DisplayAppResources::Describe(TypeBuilder<DisplayAppResources>& type) {
    // `lastIndex` is left out, as it only matters while the game runs.
    type.Field<&DisplayAppResources::resources>();
}

std::vector<std::string> DisplayAppResources::Present() const {
    auto present = resources;
    std::erase(present, "");
    return present;
}

bool DisplayAppResources::IsAvailable() const { return !Present().empty(); }

std::string DisplayAppResources::GetRandom() {
    auto present = Present();
    auto count = static_cast<int32_t>(present.size());
    // Both small cases must return early. With one path and `lastIndex` 0, the code below would
    // choose index 1, past the end.
    if (count == 0) return "";
    if (count == 1) return present[0];
    // Choose any path except the one that was returned last time, with equal chances
    auto isRepeat = lastIndex >= 0 && lastIndex < count;
    // The upper bound is exclusive. With four paths and `lastIndex` 1, the range gives 0, 1 or 2,
    // and the next line turns these into 0, 2 or 3.
    auto index = Random::Current().Range(0, isRepeat ? count - 1 : count);
    if (isRepeat && index >= lastIndex) ++index;
    lastIndex = index;
    return present[static_cast<size_t>(index)];
}

void DisplayAppCrossPromoInfo::Describe(TypeBuilder<DisplayAppCrossPromoInfo>& type) {
    using T = DisplayAppCrossPromoInfo;
    type.Field<&T::AdsetName>()
        .Field<&T::AppTypeID>()
        .Field<&T::AppID_GP>()
        .Field<&T::AppID_iOS>()
        .Field<&T::AppName>()
        .Field<&T::AppIcon>()
        .Field<&T::endCard>()
        .Field<&T::interstitialInfos>()
        .Field<&T::rewardVideoInfos>();
}

DisplayAppEnumType DisplayAppCrossPromoInfo::AppEnumType() const {
    // An id that isn't known gives NONE, just as a missing one does for callers.
    return DisplayAppTypeIDs::Instance().Find(AppTypeID).value_or(DisplayAppEnumType::NONE);
}

bool DisplayAppCrossPromoInfo::IsAvailableInRemoteConfig() const {
    // As the default is true, only the remote value "false" switches a game off.
    return DisplayAppController::GetParameter("_GAME_CROSSPROMO_AVAILABLE_" + AppTypeID, true);
}

bool DisplayAppCrossPromoInfo::IsIconAvailable() const {
    return !AppTypeID.empty() && !AppIcon.empty() && IsAvailableInRemoteConfig();
}

bool DisplayAppCrossPromoInfo::IsInterstitialAvailable() const {
    // The end card alone is enough, even without any full-screen pictures.
    return !AppTypeID.empty() && (interstitialInfos.IsAvailable() || !endCard.empty()) &&
           IsAvailableInRemoteConfig();
}

bool DisplayAppCrossPromoInfo::IsRewardVideoAvailable() const {
    return !AppTypeID.empty() && rewardVideoInfos.IsAvailable() && IsAvailableInRemoteConfig();
}

void DisplayAppCrossPromoInfo::UpdateInfos(const DisplayAppCrossPromoInfo& newInfo) {
    for (auto field : {&DisplayAppCrossPromoInfo::AppID_GP, &DisplayAppCrossPromoInfo::AppID_iOS,
                       &DisplayAppCrossPromoInfo::AppName, &DisplayAppCrossPromoInfo::AppIcon,
                       &DisplayAppCrossPromoInfo::endCard}) {
        // An empty field means "no news" and keeps the old value, so an update can't erase a
        // field.
        if (!(newInfo.*field).empty()) this->*field = newInfo.*field;
    }
    // A list is replaced as a whole, together with its `lastIndex`. One that has only empty paths
    // counts as empty and changes nothing.
    if (newInfo.interstitialInfos.IsAvailable()) interstitialInfos = newInfo.interstitialInfos;
    if (newInfo.rewardVideoInfos.IsAvailable()) rewardVideoInfos = newInfo.rewardVideoInfos;
}

}  // namespace Game
