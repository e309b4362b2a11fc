/*
 * Keeps the list of our games, finds this game in it and builds the links that lead from one game
 * to another. Instance() loads the list on first use and copies it to a deque, and the cached
 * lists and the callers hold pointers to its entries. A generic link needs an entry for its source
 * as well as its target, so the lists of available games stay empty until CurrentAppSettingsInfo()
 * finds this game. ClearCachedValues() makes the next calls search again.
 */
#include "game/monetisation/DisplayAppCrossPromoConfig.h"

#include <algorithm>

#include "game/monetisation/ZQPluginsBinding.h"
#include "platform/core/EngineLog.h"
#include "platform/core/Text.h"
#include "platform/resources/Resources.h"
#include "sdk/core/Core.h"
#include "sdk/host/BehaviourHost.h"

namespace Game {

// The list in use isn't described here, because Instance() fills it from `crossPromoSettings`.
void DisplayAppCrossPromoConfig::Describe(TypeBuilder<DisplayAppCrossPromoConfig>& type) {
    type.Field<&DisplayAppCrossPromoConfig::currentAppID>()
        .Field<&DisplayAppCrossPromoConfig::crossPromoSettings>();
}

DisplayAppCrossPromoConfig& DisplayAppCrossPromoConfig::Instance() {
    if (!*instance) {
        instance =
            Resources::Current().LoadSettings<DisplayAppCrossPromoConfig>("DisplayAppCrossPromoConfig");
        // Without a settings file the list is empty rather than null, so callers can use the
        // reference unchecked, and AddAdditionalCrossPromoInfos() can still fill it.
        if (!*instance) instance = std::make_shared<DisplayAppCrossPromoConfig>();
        auto& loaded = **instance;
        loaded.usedCrossPromoSettings = {loaded.crossPromoSettings.begin(), loaded.crossPromoSettings.end()};
    }
    return **instance;
}

void DisplayAppCrossPromoConfig::AddAdditionalCrossPromoInfos(const std::vector<Info>& infos) {
    for (auto& info : infos) {
        // Searching the list in use, not the one from the file, also merges entries of `infos`
        // that share an AdsetName: the second one updates the first.
        auto known = std::ranges::find(usedCrossPromoSettings, info.AdsetName, &Info::AdsetName);
        if (known == usedCrossPromoSettings.end()) {
            // Appending keeps the index in `currentEntry` right as well as the pointers in the
            // cached lists. Inserting elsewhere or sorting would break both. A cached list that
            // isn't empty won't contain the new game before ClearCachedValues().
            usedCrossPromoSettings.push_back(info);
        } else {
            known->UpdateInfos(info);
        }
    }
}

const DisplayAppCrossPromoInfo* DisplayAppCrossPromoConfig::CurrentAppSettingsInfo() {
    // Values below NotListed mean that the search hasn't succeeded or been given up yet. If it
    // fails again, `currentEntry` stays negative and the result is null.
    if (currentEntry < NotListed) FindCurrentEntry();
    return currentEntry < 0 ? nullptr : &usedCrossPromoSettings[static_cast<size_t>(currentEntry)];
}

std::string DisplayAppCrossPromoConfig::GetAppId() {
    return *readAppId ? (*readAppId)() : ZQPluginsBinding::GetAppId();
}

// Sets `currentEntry` to the index of this game or to NotListed; both are final until
// ClearCachedValues(). An exception while reading the id leaves a counter there instead. It goes
// through -999, -998, -997, -996 and -995, and a failure at -995 gives up with NotListed, which
// makes five tries.
void DisplayAppCrossPromoConfig::FindCurrentEntry() try {
    auto id = GetAppId();
    auto found = std::ranges::find(usedCrossPromoSettings, id, &Info::AppID_GP);
    // An empty id must not be looked up, because it would match the first entry without a store
    // id.
    auto isListed = !id.empty() && found != usedCrossPromoSettings.end();
    currentEntry = isListed ? static_cast<int32_t>(found - usedCrossPromoSettings.begin()) : NotListed;
} catch (const std::exception& error) {
    EngineLog::Error(std::string("[VORNE] [DisplayAppCrossPromoConfig] ex: ") + error.what());
    if (currentEntry == LastTry) {
        // Without a BehaviourHost nothing can be delayed, so the failure isn't counted and the
        // next call simply tries again. The flag is set only if there is a host to reset it.
        currentEntry = NotListed;
    } else if (Core::BehaviourHost && !std::exchange(isTryCounted, true)) {
        // Count the failure a moment later, so that several failures in the same frame count as one try.
        auto count = [] {
            Instance().isTryCounted = false;
            // Another call may have finished the search in the meantime. Counting then would turn
            // NotListed into index 0, or a found index into that of the next game. Despite its
            // name, the function called here adds one.
            if (Instance().currentEntry < NotListed) Instance().CurrentAppSettingsInfoIndexDecrease();
        };
        Core::BehaviourHost->InvokeAfter(count, Clock::FixedStep());
    }
}

DisplayAppEnumType DisplayAppCrossPromoConfig::CurrentAppSettingsEnum() {
    auto current = CurrentAppSettingsInfo();
    return current ? current->AppEnumType() : DisplayAppEnumType::NONE;
}

DisplayAppCrossPromoInfo* DisplayAppCrossPromoConfig::GetAppSettingsInfo(const DisplayAppType& app) {
    // Entries without an icon are skipped, so the functions that look up a game by its type make
    // no generic link for it, even if it has a store id.
    auto found = std::ranges::find_if(usedCrossPromoSettings, [&](auto& info) {
        return info.IsEqualsAppID(app, true) && info.IsIconAvailable();
    });
    return found == usedCrossPromoSettings.end() ? nullptr : &*found;
}

bool DisplayAppCrossPromoConfig::IsAny(std::string_view typeId, bool (Info::*isAvailable)() const) const {
    // The same entry has to match the id and have the resource. Unlike GetAppSettingsInfo(), this
    // doesn't stop at the first entry with an icon.
    return std::ranges::any_of(usedCrossPromoSettings, [&](auto& info) {
        return info.IsEqualsAppID(typeId, true) && (info.*isAvailable)();
    });
}

const DisplayAppCrossPromoConfig::Infos& DisplayAppCrossPromoConfig::Collect(Infos& known,
                                                                             bool (Info::*isAvailable)()
                                                                                 const) {
    // An empty list is built again at each call, since it may be empty only because the id of this
    // game couldn't be read yet.
    if (!known.empty()) return known;
    auto own = CurrentAppSettingsEnum();
    for (auto& info : usedCrossPromoSettings) {
        auto isOther = info.AppEnumType() != own;
        // The last condition makes sure that a click can lead somewhere: it needs an entry for
        // this game and a store id for the other one.
        if (isOther && (info.*isAvailable)() && DisplayAppCrossPromo::IsUrlIconAvailable(info.AppTypeID))
            known.push_back(&info);
    }
    return known;
}

const DisplayAppCrossPromoConfig::Infos& DisplayAppCrossPromoConfig::AllAvailableIconInfos() {
    return Collect(iconInfos, &Info::IsIconAvailable);
}
const DisplayAppCrossPromoConfig::Infos& DisplayAppCrossPromoConfig::AllAvailableInterstitialInfos() {
    return Collect(interstitialInfos, &Info::IsInterstitialAvailable);
}
const DisplayAppCrossPromoConfig::Infos& DisplayAppCrossPromoConfig::AllAvailableRewardVideoInfos() {
    return Collect(rewardVideoInfos, &Info::IsRewardVideoAvailable);
}

// Restarts the search for this game with all five tries. The lists are emptied in place, so
// references that callers got from the AllAvailable functions see them empty until they are built
// again.
void DisplayAppCrossPromoConfig::ClearCachedValues() {
    currentEntry = FirstTry;
    iconInfos.clear();
    interstitialInfos.clear();
    rewardVideoInfos.clear();
}

std::string DisplayAppCrossPromo::GetGenericCrossPromoUrl(const DisplayAppCrossPromoInfo* currentInfo,
                                                          const DisplayAppCrossPromoInfo* targetInfo,
                                                          const std::string& campaign) {
    // A game gets no link to itself, and none without its store id, which is the path of the link.
    if (!currentInfo || !targetInfo || targetInfo->AppID_GP.empty() ||
        currentInfo->IsEqualsAppID(targetInfo->AppTypeID, true))
        return "";
    // For example, campaign "rv_no_fill" from a game with AdsetName "abc" gives "c=rv_no_fill" and
    // "af_adset=abc".
    return Format(GenericUrlScheme, targetInfo->AppID_GP, campaign.empty() ? "empty_campaign" : campaign,
                  currentInfo->AdsetName, currentInfo->AppID_GP);
}

std::string DisplayAppCrossPromo::GetGenericCrossPromoUrl(const DisplayAppType& target,
                                                          const std::string& campaign) {
    auto& config = DisplayAppCrossPromoConfig::Instance();
    return GetGenericCrossPromoUrl(config.CurrentAppSettingsInfo(), config.GetAppSettingsInfo(target),
                                   campaign);
}

std::string DisplayAppCrossPromo::GetGenericCrossPromoUrl(const DisplayAppType& current,
                                                          const DisplayAppType& target,
                                                          const std::string& campaign) {
    auto& config = DisplayAppCrossPromoConfig::Instance();
    // Here the source must have an icon too, because it goes through GetAppSettingsInfo(). The
    // overload above takes the entry of this game as it is.
    return GetGenericCrossPromoUrl(config.GetAppSettingsInfo(current), config.GetAppSettingsInfo(target),
                                   campaign);
}

std::string DisplayAppCrossPromo::GetCrossPromoUrl(DisplayAppEnumType type, const std::string& campaign) {
    auto fixed = cpURLs->find(type);
    // A fixed link wins and is returned unchanged, without the campaign.
    return fixed == cpURLs->end() ? GetGenericCrossPromoUrl(type, campaign) : fixed->second;
}

bool DisplayAppCrossPromo::IsUrlIconAvailable(const DisplayAppType& app) {
    // The campaign doesn't matter here, since only the presence of a link is tested.
    return !GetGenericCrossPromoUrl(app, "character_unlock").empty();
}
bool DisplayAppCrossPromo::IsUrlInterstitialAvailable(const DisplayAppType& app) {
    // Needs an icon as well, because the link does.
    return IsUrlIconAvailable(app) && DisplayAppCrossPromoConfig::Instance().IsInterstitialAvailable(app);
}
bool DisplayAppCrossPromo::IsUrlRewardVideoAvailable(const DisplayAppType& app) {
    return IsUrlIconAvailable(app) && DisplayAppCrossPromoConfig::Instance().IsRewardVideoAvailable(app);
}

void RegisterDisplayAppCrossPromoConfig(TypeRegistry& types) {
    types.Add<DisplayAppResources>("Game.DisplayAppResources");
    types.Add<DisplayAppCrossPromoInfo>("Game.DisplayAppCrossPromoInfo");
    types.Add<DisplayAppCrossPromoConfig>("Game.DisplayAppCrossPromoConfig");
    types.Add<DisplayAppTypeIDs>("Game.DisplayAppTypeIDs");
}

}  // namespace Game
