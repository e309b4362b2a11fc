#pragma once

#include <memory>

#include "sdk/ads/selectors/RazirSelectorConfigNode.h"
#include "sdk/services/IFirebaseRemoteConfigService.h"

namespace Veltrane::Advertisements {

/// Writes what the server wants into the selector's settings for one ad unit.
class RazirFirebaseConfigurationImporter {
public:
    using Values = Firebase::IFirebaseRemoteConfigService::Values;

    explicit RazirFirebaseConfigurationImporter(const Type& unit) : unit(unit) {}
    void ImportConfig(const Configuration::RazirSelectorConfigNode& configNode);
    void GetConfiguration(const Values& remoteConfig);  ///< what can't be read changes nothing
    bool IsWaitingForFirebaseConfig() const;            ///< not for a service that has failed to start

    std::shared_ptr<Configuration::RazirSelectorAdUnitConfig> adUnitConfig;  ///< shared with the selector

private:
    void Fetch();

    const Type& unit;
    bool isWaitingForFirebaseConfig = false;
    ScopedConnection whenInitialized;
    std::shared_ptr<RazirFirebaseConfigurationImporter*> mark =  ///< for answers that come later than the end
        std::make_shared<RazirFirebaseConfigurationImporter*>(this);
};

}  // namespace Veltrane::Advertisements
