#pragma once

#include <string>
#include <vector>

#include "platform/core/OrderedMap.h"
#include "platform/core/TypeOf.h"
#include "sdk/config/ConfigNode.h"

namespace Veltrane {

/// Settings for the start of the SDK, and the classes of its services.
class ServicesFacadeConfigNode : public ConfigNode {
public:
    static constexpr std::string_view ConfigKey = "servicesFacade";
    std::string_view Key() const override { return ConfigKey; }

    bool initializeCoreAutomatically = true;  ///< start the SDK on the first access to a member of Core
    std::string remoteConfigHandlerTypeName = "Veltrane.Initialization.PluginsRemoteConfigHandler";
    bool loadRemoteConfigOnInitializationInEditor = true;  ///< only used by tools
    /// If set, services start after the remote configuration handler is ready. Only works with handlers whose
    /// IsAwaitable() returns true.
    bool waitForRemoteConfig = false;
    /// Full names of the services' classes. The keys, for example "audioServiceType", are defined by
    /// ServiceTypeKeyAttribute.
    OrderedMap<std::string, std::string> servicesConfig;
    /// Full names of service classes. If one of these services fails, the SDK starts all the same.
    std::vector<std::string> ignoredInitializationFailureTypes;

    static void Describe(TypeBuilder<ServicesFacadeConfigNode>& type);
};

class [[deprecated(
    "ModulesFacadeConfig is obsolete. User ServicesFacadeConfigNode instead.")]] ModulesFacadeConfig {};

/// The settings of the class Exceptions, for tools that display them. Exceptions itself reads them from the
/// configuration's property tree.
class DiagnosticsConfig : public ConfigNode {
public:
    static constexpr std::string_view ConfigKey = "diagnostics";
    std::string_view Key() const override { return ConfigKey; }

    bool throwExceptions = true;

    static void Describe(TypeBuilder<DiagnosticsConfig>& type);
};

}  // namespace Veltrane
