#include "game/monetisation/DisplayAppCrossPromoConfig.h"

#include <algorithm>

#include "game/monetisation/ZQPluginsBinding.h"
#include "platform/core/Text.h"
#include "platform/resources/Resources.h"

namespace Game {

void DisplayAppCrossPromoConfig::Describe(TypeBuilder<DisplayAppCrossPromoConfig>& type) {
    type.Field<&DisplayAppCrossPromoConfig::currentAppID>()
        .Field<&DisplayAppCrossPromoConfig::crossPromoSettings>();
}

DisplayAppCrossPromoConfig& DisplayAppCrossPromoConfig::Instance() {
    if (!*instance) {
        instance =
            Resources::Current().LoadSettings<DisplayAppCrossPromoConfig>("DisplayAppCrossPromoConfig");
        if (!*instance) instance = std::make_shared<DisplayAppCrossPromoConfig>();
        auto& loaded = **instance;
        loaded.usedCrossPromoSettings = {loaded.crossPromoSettings.begin(), loaded.crossPromoSettings.end()};
    }
    return **instance;
}

void DisplayAppCrossPromoConfig::AddAdditionalCrossPromoInfos(const std::vector<Info>& infos) {
    for (auto& info : infos) {
        auto known = std::ranges::find(usedCrossPromoSettings, info.AdsetName, &Info::AdsetName);
        if (known == usedCrossPromoSettings.end()) {
            usedCrossPromoSettings.push_back(info);
        } else {
            known->UpdateInfos(info);
        }
    }
}

const DisplayAppCrossPromoInfo* DisplayAppCrossPromoConfig::CurrentAppSettingsInfo() {
    auto id = ZQPluginsBinding::GetAppId();
    auto found = std::ranges::find(usedCrossPromoSettings, id, &Info::AppID_GP);
    return id.empty() || found == usedCrossPromoSettings.end() ? nullptr : &*found;
}

DisplayAppCrossPromoInfo* DisplayAppCrossPromoConfig::GetAppSettingsInfo(std::string_view typeId) {
    auto found = std::ranges::find_if(usedCrossPromoSettings, [&](auto& info) {
        return info.IsEqualsAppID(typeId, true) && info.IsIconAvailable();
    });
    return found == usedCrossPromoSettings.end() ? nullptr : &*found;
}

const DisplayAppCrossPromoConfig::Infos& DisplayAppCrossPromoConfig::Collect(Infos& known,
                                                                             bool (Info::*isAvailable)()
                                                                                 const) {
    if (!known.empty()) return known;
    auto current = CurrentAppSettingsInfo();
    auto own = current ? current->AppEnumType() : DisplayAppEnumType::NONE;
    for (auto& info : usedCrossPromoSettings) {
        auto isOther = info.AppEnumType() != own;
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

void DisplayAppCrossPromoConfig::ClearCachedValues() {
    iconInfos.clear();
    interstitialInfos.clear();
    rewardVideoInfos.clear();
}

std::string DisplayAppCrossPromo::GetGenericCrossPromoUrl(const DisplayAppCrossPromoInfo* currentInfo,
                                                          const DisplayAppCrossPromoInfo* targetInfo,
                                                          const std::string& campaign) {
    if (!currentInfo || !targetInfo || targetInfo->AppID_GP.empty() ||
        currentInfo->IsEqualsAppID(targetInfo->AppTypeID, true))
        return "";
    return Format(GenericUrlScheme, targetInfo->AppID_GP, campaign.empty() ? "empty_campaign" : campaign,
                  currentInfo->AdsetName, currentInfo->AppID_GP);
}

std::string DisplayAppCrossPromo::GetCrossPromoUrl(std::string_view typeId, const std::string& campaign) {
    auto& config = DisplayAppCrossPromoConfig::Instance();
    return GetGenericCrossPromoUrl(config.CurrentAppSettingsInfo(), config.GetAppSettingsInfo(typeId),
                                   campaign);
}

bool DisplayAppCrossPromo::IsUrlIconAvailable(std::string_view typeId) {
    return !GetCrossPromoUrl(typeId, "character_unlock").empty();
}

void RegisterDisplayAppCrossPromoConfig(TypeRegistry& types) {
    types.Add<DisplayAppResources>("Game.DisplayAppResources");
    types.Add<DisplayAppCrossPromoInfo>("Game.DisplayAppCrossPromoInfo");
    types.Add<DisplayAppCrossPromoConfig>("Game.DisplayAppCrossPromoConfig");
    types.Add<DisplayAppTypeIDs>("Game.DisplayAppTypeIDs");
}

}  // namespace Game
