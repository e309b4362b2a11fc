#pragma once

#include <functional>
#include <string>

#include "sdk/config/ConfigNode.h"
#include "sdk/core/PluginsService.h"
#include "sdk/core/ServiceSlot.h"

namespace Veltrane::Initialization {

/// Fetches configuration patches and hands them to ConfigTools::ApplyPatch(). The configuration names the
/// class; it starts before the services and stops after them.
class IRemoteConfigHandler {
public:
    virtual ~IRemoteConfigHandler() = default;
    virtual bool IsAwaitable() const = 0;  ///< services can wait until it is ready
    /// Each callback may be empty, else it has to be called once: the SDK's start or stop waits for it. The
    /// SDK goes on when a callback is dropped uncalled.
    virtual void Initialize(std::function<void()> configDownloadedCallback) = 0;
    virtual void Deinitialize(std::function<void()> callback) = 0;
};

class PluginsRemoteHandlerConfig : public ConfigNode {
public:
    static constexpr std::string_view ConfigKey = "PluginsRemoteHandlerConfig";
    std::string_view Key() const override { return ConfigKey; }

    std::string coreDiffKey = "CORE_CONFIG_DIFF";  ///< the remote value that is a patch; empty: none

    static void Describe(TypeBuilder<PluginsRemoteHandlerConfig>& type);
};

/// Takes patches from the remote values of the native plug-ins, where there are any.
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
