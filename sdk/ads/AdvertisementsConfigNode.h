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

    std::string adUnitName;        ///< a label for people who read the configuration; not used by the program
    std::string adUnitResultType;  ///< name of the result interface, for example "IRewardedAdResult"
    std::string selectorType = DefaultSelector;  ///< full name, without the template argument
    bool autoPrepare = true;  ///< prepare an advertisement at the start; also turns on both settings below
    bool autoPrepareOnFinished = true;     ///< prepare the next advertisement after each show
    bool autoRetryOnPrepareFailed = true;  ///< prepare again after a failed preparation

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
    /// The current configuration. If the SDK has none yet, a node with default values.
    static std::shared_ptr<AdvertisementsConfigNode> Current();

    std::string_view Key() const override { return ConfigKey; }

    std::vector<AdvertisementsAdUnitConfiguration> adUnitConfigs;
    int32_t bannerRefreshTimeMs = 25000;
    /// Time limit for a provider to load an advertisement. The same limit applies from the call of the
    /// provider's Show() until the advertisement appears.
    int32_t timeoutPrepareAfterMs = 10000;
    bool useDummyProvidersOnDevice = false;
    bool destroyBannersOnFocusLost = false;
    bool debugProviderStateChanges = false;

    /// The settings of an ad unit. `resultType` identifies it, for example IRewardedAdResult for rewarded
    /// videos. Returns default values if the configuration has none.
    AdvertisementsAdUnitConfiguration GetConfigForAdUnit(const Type& resultType) const;
    /// The selector class for the ad unit. If the configured class doesn't exist, DefaultFallbackSelector is
    /// used; if that doesn't exist either, the result is null. Throws if the configuration names no selector
    /// for the ad unit.
    const Type* GetSelectorTypeForAdUnit(const Type& resultType) const;
    /// Adds default settings for ad units that have none, and replaces outdated names of selector classes.
    /// Only the first call has an effect.
    void InitializeTypes();

private:
    const AdvertisementsAdUnitConfiguration* FindConfig(const Type& resultType) const;

    bool initializeTypesRun = false;
};

}  // namespace Veltrane::Advertisements::Configuration
