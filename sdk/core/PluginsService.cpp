#include "sdk/core/PluginsService.h"

#include "sdk/core/ServiceAttributes.h"

namespace Veltrane::Plugins {

void IPluginsService::Describe(TypeBuilder<IPluginsService>& type) {
    type.With(ServiceTypeKeyAttribute{"servicesFacade/servicesConfig/pluginsServiceType",
                                      "Veltrane.TestPlugins.TestPluginsService"});
}

}  // namespace Veltrane::Plugins
