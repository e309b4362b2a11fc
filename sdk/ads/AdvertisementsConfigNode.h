#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/TypeOf.h"
#include "sdk/config/ConfigNode.h"

namespace Veltrane::Advertisements::Configuration {

struct AdvertisementsAdUnitConfiguration {
    static constexpr const char* DefaultSelector = "Veltrane.Advertisements.Selectors.RazirSelector`1";
    static void Describe(TypeBuilder<AdvertisementsAdUnitConfiguration>& type);

    std::string adUnitName;                      ///< for people
    std::string adUnitResultType;                ///< the result interface's simple name: "IRewardedAdResult"
    std::string selectorType = DefaultSelector;  ///< the full name of a generic class
    bool autoPrepare = true;                     ///< when the unit starts, and in both cases below
    bool autoPrepareOnFinished = true;
    bool autoRetryOnPrepareFailed = true;

    bool AutoPrepareOnFinished() const { return autoPrepare || autoPrepareOnFinished; }
    bool AutoPrepareOnPrepareFailed() const { return autoPrepare || autoRetryOnPrepareFailed; }
};

class AdvertisementsConfigNode : public ConfigNode {
public:
    static constexpr std::string_view ConfigKey = "AdvertisementsConfigNode";
    static constexpr auto DefaultSelector = AdvertisementsAdUnitConfiguration::DefaultSelector;
    static constexpr const char* DefaultFallbackSelector =
        "Veltrane.Advertisements.Selectors.FirstReadySelector`1";
    static void Describe(TypeBuilder<AdvertisementsConfigNode>& type);
    /// The one in force; with its defaults while the SDK has no configuration.
    static std::shared_ptr<AdvertisementsConfigNode> Current();

    std::string_view Key() const override { return ConfigKey; }

    std::vector<AdvertisementsAdUnitConfiguration> adUnitConfigs;
    int32_t bannerRefreshTimeMs = 25000;
    int32_t timeoutPrepareAfterMs = 10000;  ///< for one provider, also to begin its show
    bool useDummyProvidersOnDevice = false;
    bool destroyBannersOnFocusLost = false;
    bool debugProviderStateChanges = false;

    /// A record with the defaults for a unit that has none.
    AdvertisementsAdUnitConfiguration GetConfigForAdUnit(const Type& resultType) const;
    /// The selector class for the unit. Throws when no record names one; the fallback when there is no such
    /// class; none when that is missing, too.
    const Type* GetSelectorTypeForAdUnit(const Type& resultType) const;
    /// Gives a record to each ad unit without one, and selectors their new names. Once.
    void InitializeTypes();

private:
    const AdvertisementsAdUnitConfiguration* FindConfig(const Type& resultType) const;

    bool initializeTypesRun = false;
};

}  // namespace Veltrane::Advertisements::Configuration
