#pragma once

#include <string>
#include <vector>

#include "platform/core/OrderedMap.h"
#include "platform/core/TypeOf.h"
#include "sdk/config/ConfigNode.h"

namespace Veltrane {

class ServicesFacadeConfigNode : public ConfigNode {
public:
    static constexpr std::string_view ConfigKey = "servicesFacade";
    std::string_view Key() const override { return ConfigKey; }

    bool initializeCoreAutomatically = true;  ///< on the first use of the facade
    std::string remoteConfigHandlerTypeName = "Veltrane.Initialization.PluginsRemoteConfigHandler";
    bool loadRemoteConfigOnInitializationInEditor = true;  ///< for tools only
    bool waitForRemoteConfig = false;  ///< start services once an awaitable handler is ready
    OrderedMap<std::string, std::string> servicesConfig;  ///< classes for the keys of ServiceTypeKeyAttribute
    std::vector<std::string> ignoredInitializationFailureTypes;  ///< classes that never fail the start

    static void Describe(TypeBuilder<ServicesFacadeConfigNode>& type);
};

/// Exceptions follows the tree; this is for those who want to show it.
class DiagnosticsConfig : public ConfigNode {
public:
    static constexpr std::string_view ConfigKey = "diagnostics";
    std::string_view Key() const override { return ConfigKey; }

    bool throwExceptions = true;

    static void Describe(TypeBuilder<DiagnosticsConfig>& type);
};

}  // namespace Veltrane
