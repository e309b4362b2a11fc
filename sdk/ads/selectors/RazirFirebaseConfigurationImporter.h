#pragma once

#include <memory>

#include "sdk/ads/selectors/RazirSelectorConfigNode.h"
#include "sdk/services/IFirebaseRemoteConfigService.h"

namespace Veltrane::Advertisements {

/// Writes remote values (IFirebaseRemoteConfigService) into the RazirSelector's settings for one ad unit.
class RazirFirebaseConfigurationImporter {
public:
    using Values = Firebase::IFirebaseRemoteConfigService::Values;

    explicit RazirFirebaseConfigurationImporter(const Type& unit) : unit(unit) {}
    void ImportConfig(const Configuration::RazirSelectorConfigNode& configNode);
    void GetConfiguration(const Values& remoteConfig);  ///< writes valid values to adUnitConfig
    /// False when the remote values have arrived. Also false when it's no use to wait, for example because
    /// fetching them has failed.
    bool IsWaitingForFirebaseConfig() const;

    std::shared_ptr<Configuration::RazirSelectorAdUnitConfig> adUnitConfig;  ///< the selector reads it

private:
    void Fetch();

    const Type& unit;
    bool isWaitingForFirebaseConfig = false;
    ScopedConnection whenInitialized;
    /// Callbacks hold a weak_ptr to it. It expires with this object, and late answers are then ignored.
    std::shared_ptr<RazirFirebaseConfigurationImporter*> mark =
        std::make_shared<RazirFirebaseConfigurationImporter*>(this);
};

}  // namespace Veltrane::Advertisements
