#pragma once

#include <functional>
#include <string>

#include "sdk/config/ConfigNode.h"
#include "sdk/core/PluginsService.h"
#include "sdk/core/ServiceSlot.h"

namespace Veltrane::Initialization {

/// Fetches patches for the configuration and passes them to ConfigTools::ApplyPatch(). The configuration
/// names the class to use. The handler starts before all services and stops after them.
class IRemoteConfigHandler {
public:
    virtual ~IRemoteConfigHandler() = default;
    virtual bool IsAwaitable() const = 0;  ///< whether services can wait until the patches are fetched
    /// Initialize() and Deinitialize() must call their callback once when they are done, unless it is empty.
    /// The start or stop of the SDK waits for this call. If the callback is destroyed without being called,
    /// the SDK continues without it.
    virtual void Initialize(std::function<void()> configDownloadedCallback) = 0;
    virtual void Deinitialize(std::function<void()> callback) = 0;
};

/// Settings of PluginsRemoteConfigHandler.
class PluginsRemoteHandlerConfig : public ConfigNode {
public:
    static constexpr std::string_view ConfigKey = "PluginsRemoteHandlerConfig";
    std::string_view Key() const override { return ConfigKey; }

    /// Name of the remote value with the patch; if empty, no patches are used.
    std::string coreDiffKey = "CORE_CONFIG_DIFF";

    static void Describe(TypeBuilder<PluginsRemoteHandlerConfig>& type);
};

/// Takes patches from the remote values of Core::Plugins. Does nothing if there is no such service.
class PluginsRemoteConfigHandler : public IRemoteConfigHandler {
public:
    bool IsAwaitable() const override { return false; }
    void Initialize(std::function<void()> configDownloadedCallback) override;
    void Deinitialize(std::function<void()> callback) override;

private:
    void OnCoreStarted();
    void OnPluginsReady();
    void ApplyRemotePatch();

    std::string coreDiffKey;
    ScopedConnection coreStarted, pluginsInitialized, newConfigDownloaded;
};

}  // namespace Veltrane::Initialization

namespace Core {
inline Veltrane::ServiceSlot<Veltrane::Initialization::IRemoteConfigHandler> RemoteConfigHandler;
}
