#include "sdk/core/RegisterTypes.h"

#include "platform/core/TypeRegistry.h"
#include "sdk/core/ApplicationMetadataFoldout.h"
#include "sdk/core/ApplicationMetadataService.h"
#include "sdk/core/BehaviourWatcher.h"
#include "sdk/core/Core.h"
#include "sdk/core/CoreService.h"
#include "sdk/core/InputService.h"
#include "sdk/core/LogEvents.h"
#include "sdk/core/LoggerConfigurator.h"
#include "sdk/core/LoggerOutputs.h"
#include "sdk/core/RemoteConfigHandler.h"
#include "sdk/core/StateService.h"
#include "sdk/util/RegisterUtilityTypes.h"
#include "sdk/util/RegisterValueTypes.h"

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

    RegisterUtilityTypes(types);
    types.Add<Severity>("Veltrane.FilteredLogger.Severity");
    types.Add<CategoryConfig>("Veltrane.FilteredLogger.CategoryConfig");
    types.AddInterface<ILoggerOutput>("Veltrane.FilteredLogger.ILoggerOutput");
    types.Add<EngineConsoleOutput, ILoggerOutput>("Veltrane.FilteredLogger.Output.EngineConsoleOutput");
    types.Add<ConsoleOutput, ILoggerOutput>("Veltrane.FilteredLogger.Output.ConsoleOutput");
    types.Add<LogEvents>("Veltrane.FilteredLogger.LogEvents");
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
}

}  // namespace Veltrane
