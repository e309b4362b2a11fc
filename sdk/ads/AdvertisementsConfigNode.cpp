/*
 * Stores the settings of ad units and resolves their selector names to types. Records are matched
 * by the result type's Name(), not its FullName(), and the first match wins. InitializeTypes()
 * fills the gaps in adUnitConfigs, which the lookups then read. An ad unit still without a record
 * gets default settings from GetConfigForAdUnit(), but makes GetSelectorTypeForAdUnit() throw.
 */
#include "sdk/ads/AdvertisementsConfigNode.h"

#include <algorithm>

#include "platform/core/TypeRegistry.h"
#include "sdk/ads/AdResult.h"
#include "sdk/ads/AdUnits.h"
#include "sdk/ads/TypeLabel.h"
#include "sdk/config/Config.h"
#include "sdk/core/Core.h"
#include "sdk/log/Log.h"

namespace Veltrane::Advertisements::Configuration {

void AdvertisementsAdUnitConfiguration::Describe(TypeBuilder<AdvertisementsAdUnitConfiguration>& type) {
    using Record = AdvertisementsAdUnitConfiguration;
    type.Field<&Record::adUnitName>()
        .Field<&Record::adUnitResultType>()
        .Field<&Record::selectorType>()
        .Field<&Record::autoPrepare>()
        .Field<&Record::autoPrepareOnFinished>()
        .Field<&Record::autoRetryOnPrepareFailed>();
}

void AdvertisementsConfigNode::Describe(TypeBuilder<AdvertisementsConfigNode>& type) {
    using Node = AdvertisementsConfigNode;
    type.Field<&Node::adUnitConfigs>()
        .Field<&Node::bannerRefreshTimeMs>()
        .Field<&Node::timeoutPrepareAfterMs>()
        .Field<&Node::useDummyProvidersOnDevice>()
        .Field<&Node::destroyBannersOnFocusLost>()
        .Field<&Node::debugProviderStateChanges>();
}

std::shared_ptr<AdvertisementsConfigNode> AdvertisementsConfigNode::Current() {
    // Created on the first call and shared by all callers that find no configuration, so a change
    // to it is visible to later ones.
    static const auto none = std::make_shared<AdvertisementsConfigNode>();
    return Core::Config ? Core::Config->GetConfigNode<AdvertisementsConfigNode>() : none;
}

const AdvertisementsAdUnitConfiguration* AdvertisementsConfigNode::FindConfig(const Type& resultType) const {
    auto found = std::ranges::find(adUnitConfigs, resultType.Name(),
                                   &AdvertisementsAdUnitConfiguration::adUnitResultType);
    // Points into adUnitConfigs and is valid only until that vector grows or is replaced.
    // GetConfigForAdUnit() hands out a copy instead.
    return found == adUnitConfigs.end() ? nullptr : &*found;
}

AdvertisementsAdUnitConfiguration AdvertisementsConfigNode::GetConfigForAdUnit(const Type& resultType) const {
    if (auto found = FindConfig(resultType)) return *found;
    Log::Info("[AdvertisementsConfigNode] No config found for " + resultType.Name() +
              ", default will be used.");
    return {};
}

const Type* AdvertisementsConfigNode::GetSelectorTypeForAdUnit(const Type& resultType) const {
    auto record = FindConfig(resultType);
    if (!record || record->selectorType.empty()) {
        throw std::runtime_error((record ? "No selector type set for type " : "No config found for type ") +
                                 resultType.FullName() + " in " + std::string(Key()));
    }
    if (auto found = FindGenericType(record->selectorType, resultType)) return found;
    // CreateSelector() may succeed at once with the fallback type returned below, and then logs
    // nothing itself. This message is then the one that names the type that wasn't found.
    Log::ErrorFormat("[Advertisements:{0}] Could not find selector type {1}, returning default {2}",
                     "GetSelectorTypeForAdUnit", record->selectorType, DefaultFallbackSelector);
    return FindGenericType(DefaultFallbackSelector, resultType);
}

void AdvertisementsConfigNode::InitializeTypes() {
    static constexpr std::string_view Renamed[] = {"FirstReadySelector`1", "CrossPromoFirst`1",
                                                   "CrossPromoLast`1"};
    // The flag is set before the loop runs, so records added or changed afterwards are not
    // processed by a later call.
    if (std::exchange(initializeTypesRun, true)) return;
    for (auto unit : GetAdResultTypes()) {
        auto name = unit->Name();
        // FindConfig() would return a pointer to const, but the record found here may be modified.
        auto known =
            std::ranges::find(adUnitConfigs, name, &AdvertisementsAdUnitConfiguration::adUnitResultType);
        if (known != adUnitConfigs.end()) {
            for (auto former : Renamed) {
                // Compares the complete old name: "Veltrane.Advertisements.CrossPromoLast`1"
                // becomes "Veltrane.Advertisements.Selectors.CrossPromoLast`1". A name that
                // already contains "Selectors." matches nothing and stays as it is.
                if (known->selectorType == "Veltrane.Advertisements." + std::string(former))
                    known->selectorType = "Veltrane.Advertisements.Selectors." + std::string(former);
            }
            continue;
        }
        auto isAlwaysOurs = name == "IMoreGamesAdResult" || name == "IEmbeddedSquareAdResult";
        // Fields not set below keep their defaults, so an added ad unit has autoPrepare on.
        AdvertisementsAdUnitConfiguration record;
        record.adUnitName = AdUnitNameOf(*unit);
        record.adUnitResultType = name;
        // DefaultSelector is used only if its type can be found for this unit. The two units named
        // above get the fallback even then.
        record.selectorType = !isAlwaysOurs && FindGenericType(DefaultSelector, *unit)
                                  ? DefaultSelector
                                  : DefaultFallbackSelector;
        // May reallocate the vector and invalidate iterators into it, so `known` must be looked up
        // anew for each unit.
        adUnitConfigs.push_back(std::move(record));
    }
}

void RegisterAdvertisementsConfigNode(TypeRegistry& types) {
    types.Add<AdvertisementsAdUnitConfiguration>(
        "Veltrane.Advertisements.Configuration.AdvertisementsAdUnitConfiguration");
    types.Add<AdvertisementsConfigNode>("Veltrane.Advertisements.Configuration.AdvertisementsConfigNode");
}

}  // namespace Veltrane::Advertisements::Configuration
