#include "sdk/core/PluginsService.h"

#include "platform/core/TypeRegistry.h"
#include "sdk/core/ServiceAttributes.h"

namespace Veltrane::Plugins {

void IPluginsService::Describe(TypeBuilder<IPluginsService>& type) {
    type.With(ServiceTypeKeyAttribute{"servicesFacade/servicesConfig/pluginsServiceType",
                                      "Veltrane.TestPlugins.TestPluginsService"});
}

void RegisterPluginsService(TypeRegistry& types) {
    types.AddInterface<IPluginsService, ICoreService>("Veltrane.Plugins.IPluginsService");
}

}  // namespace Veltrane::Plugins
