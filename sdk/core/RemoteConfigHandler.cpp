#include "sdk/core/RemoteConfigHandler.h"

#include "platform/core/TypeOf.h"
#include "platform/core/TypeRegistry.h"
#include "sdk/config/Config.h"
#include "sdk/config/ConfigTools.h"
#include "sdk/core/Core.h"

namespace Veltrane::Initialization {

void PluginsRemoteHandlerConfig::Describe(TypeBuilder<PluginsRemoteHandlerConfig>& type) {
    type.Field<&PluginsRemoteHandlerConfig::coreDiffKey>();
}

void PluginsRemoteConfigHandler::Initialize(std::function<void()> configDownloadedCallback) {
    auto config = Core::Config->GetConfigNode<PluginsRemoteHandlerConfig>();
    coreDiffKey = config->coreDiffKey;
    if (!coreDiffKey.empty()) {
        coreStarted = Core::InitializationSucceeded.Add(this, &PluginsRemoteConfigHandler::OnCoreStarted);
    }
    if (configDownloadedCallback) configDownloadedCallback();
}

void PluginsRemoteConfigHandler::OnCoreStarted() {
    if (!Core::Plugins) return;
    if (Core::Plugins->IsInitialized()) return OnPluginsReady();
    pluginsInitialized = Core::Plugins->Initialized.Add(this, &PluginsRemoteConfigHandler::OnPluginsReady);
}

void PluginsRemoteConfigHandler::OnPluginsReady() {
    pluginsInitialized.Disconnect();
    ApplyRemotePatch();
    newConfigDownloaded =
        Core::Plugins->Config().NewConfigDownloaded.Add(this, &PluginsRemoteConfigHandler::ApplyRemotePatch);
}

void PluginsRemoteConfigHandler::ApplyRemotePatch() {
    auto patch = Core::Plugins->Config().GetParameter(coreDiffKey, "");
    if (!patch.empty()) ConfigTools::ApplyPatch(patch);
}

void PluginsRemoteConfigHandler::Deinitialize(std::function<void()> callback) {
    coreStarted.Disconnect();
    pluginsInitialized.Disconnect();
    newConfigDownloaded.Disconnect();
    if (callback) callback();
}

void RegisterRemoteConfigHandler(TypeRegistry& types) {
    types.AddInterface<IRemoteConfigHandler>("Veltrane.Initialization.IRemoteConfigHandler");
    types.Add<PluginsRemoteConfigHandler, IRemoteConfigHandler>(
        "Veltrane.Initialization.PluginsRemoteConfigHandler");
}

}  // namespace Veltrane::Initialization
