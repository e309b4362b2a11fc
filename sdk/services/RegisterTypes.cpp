#include "sdk/services/RegisterTypes.h"

#include "platform/core/TypeRegistry.h"
#include "sdk/core/Core.h"
#include "sdk/core/CoreService.h"
#include "sdk/core/RemoteConfigHandler.h"
#include "sdk/core/StateService.h"
#include "sdk/json/RegisterValueTypes.h"
#include "sdk/json/TextUtility.h"
#include "sdk/log/RegisterTypes.h"
#include "sdk/services/ApplicationMetadataFoldout.h"
#include "sdk/services/ApplicationMetadataService.h"
#include "sdk/services/BehaviourHostService.h"
#include "sdk/services/BehaviourWatcher.h"
#include "sdk/services/InputService.h"
#include "sdk/services/LoggerConfigurator.h"
#include "sdk/util/CoreModuleInfo.h"
#include "sdk/util/FileUtility.h"

namespace Veltrane {
namespace {

void RegisterMetadataTypes(TypeRegistry& types) {
    using namespace Metadata;
    using namespace TesterGUI;
    types.Add<Configuration::LocalizedPrivacyPolicyUrls>(
        "Veltrane.Metadata.Configuration.LocalizedPrivacyPolicyUrls");
    types.Add<Configuration::ApplicationMetadataConfigNode>(
        "Veltrane.Metadata.Configuration.ApplicationMetadataConfigNode");
    types.AddInterface<IApplicationMetadataService, ICoreService>(
        "Veltrane.Metadata.IApplicationMetadataService");
    types.Add<ApplicationMetadataService, CoreService, IApplicationMetadataService>(
        "Veltrane.Metadata.ApplicationMetadataService");
    types.AddInterface<ITesterGUIFoldout>("Veltrane.TesterGUI.ITesterGUIFoldout");
    types.Add<ApplicationMetadataFoldout, ITesterGUIFoldout>("Veltrane.TesterGUI.ApplicationMetadataFoldout");
}

void RegisterInputTypes(TypeRegistry& types) {
    using namespace Veltrane::Input;
    types.Add<InputConfig>("Veltrane.Input.InputConfig");
    types.AddInterface<IInputService, ICoreService>("Veltrane.Input.IInputService");
    types.Add<InputService, CoreService, IInputService>("Veltrane.Input.InputService");
    AddComponent<BehaviourWatcher>(types, "Veltrane.BehaviourWatcher");
}

}  // namespace

void RegisterCoreTypes(TypeRegistry& types) {
    using namespace FilteredLogger;
    using namespace FilteredLoggerConfigurator;
    RegisterValueTypes(types);
    types.InAssembly("Core");
    types.AddInterface<ICoreServiceBase>("Veltrane.ICoreServiceBase");
    types.AddInterface<ICoreService, ICoreServiceBase>("Veltrane.ICoreService");
    types.AddInterface<IAsyncCoreService, ICoreService>("Veltrane.IAsyncCoreService");
    types.Add<CoreService, ICoreService>("Veltrane.CoreService");
    types.Add<AsyncCoreService, IAsyncCoreService>("Veltrane.AsyncCoreService");

    types.AddInterface<Host::IBehaviourHostService, ICoreService>("Veltrane.Host.IBehaviourHostService");
    types.AddInterface<Host::BehaviourHost, Host::IBehaviourHostService>("Veltrane.Host.BehaviourHost");
    types.Add<Host::BehaviourHostService, CoreService, Host::BehaviourHost>(
        "Veltrane.Host.BehaviourHostService");
    AddComponent<Host::HostComponent>(types, "Veltrane.Host.HostComponent");

    types.Add<ModuleInfo::Data::CoreModuleData>("Veltrane.ModuleInfo.Data.CoreModuleData");
    types.Add<Utility::TargetDirectory>("Veltrane.Utility.TargetDirectory");
    types.Add<Utility::TextCaseFormat>("Veltrane.Utility.TextCaseFormat");
    RegisterLogTypes(types);
    types.Add<LoggerConfiguratorConfigNode>(
        "Veltrane.FilteredLoggerConfigurator.LoggerConfiguratorConfigNode");
    types.AddInterface<ILoggerConfiguratorService, ICoreService>("Veltrane.ILoggerConfiguratorService");
    types.Add<LoggerConfiguratorService, AsyncCoreService, ILoggerConfiguratorService>(
        "Veltrane.FilteredLoggerConfigurator.LoggerConfiguratorService");

    using namespace Initialization;
    types.Add<Core>("Core");
    types.AddInterface<States::IStateService, ICoreService>("Veltrane.States.IStateService");
    types.AddInterface<Plugins::IPluginsService, ICoreService>("Veltrane.Plugins.IPluginsService");
    types.AddInterface<IRemoteConfigHandler>("Veltrane.Initialization.IRemoteConfigHandler");
    types.Add<PluginsRemoteConfigHandler, IRemoteConfigHandler>(
        "Veltrane.Initialization.PluginsRemoteConfigHandler");
    RegisterMetadataTypes(types);
    RegisterInputTypes(types);

    Log::ConfigureWith([](Logger& logger) -> std::shared_ptr<void> {
        return std::make_shared<LoggerConfiguratorOutputLoader>(logger);
    });
}

}  // namespace Veltrane
