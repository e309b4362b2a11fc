#include "sdk/host/RegisterTypes.h"

#include "platform/core/TypeSource.h"
#include "sdk/json/RegisterValueTypes.h"
#include "sdk/log/Namespaces.h"
#include "sdk/log/RegisterTypes.h"

namespace Veltrane {

TypeSource RegisterConfig, RegisterCoreService, RegisterCore, RegisterBehaviourWatcher;
namespace FilteredLoggerConfigurator {
TypeSource RegisterLoggerConfigurator;
}
namespace Host {
TypeSource RegisterBehaviourHostService;
}
namespace Initialization {
TypeSource RegisterRemoteConfigHandler;
}
namespace Input {
TypeSource RegisterInputService;
}
namespace Metadata {
TypeSource RegisterApplicationMetadataService;
}
namespace Metadata::Configuration {
TypeSource RegisterApplicationMetadataConfigNode;
}
namespace ModuleInfo {
TypeSource RegisterCoreModuleInfo;
}
namespace Plugins {
TypeSource RegisterPluginsService;
}
namespace States {
TypeSource RegisterStateService;
}
namespace TesterGUI {
TypeSource RegisterApplicationMetadataFoldout;
}
namespace Utility {
TypeSource RegisterFileUtility;
}

void RegisterCoreTypes(TypeRegistry& types) {
    RegisterValueTypes(types);
    RegisterLogTypes(types);
    AddTypes(types, "Core",
             {RegisterConfig, RegisterCoreService, RegisterCore, Host::RegisterBehaviourHostService,
              ModuleInfo::RegisterCoreModuleInfo, Utility::RegisterFileUtility,
              FilteredLoggerConfigurator::RegisterLoggerConfigurator, States::RegisterStateService,
              Plugins::RegisterPluginsService, Initialization::RegisterRemoteConfigHandler,
              Metadata::Configuration::RegisterApplicationMetadataConfigNode,
              Metadata::RegisterApplicationMetadataService, TesterGUI::RegisterApplicationMetadataFoldout,
              Input::RegisterInputService, RegisterBehaviourWatcher});
}

}  // namespace Veltrane
