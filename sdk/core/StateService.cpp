#include "sdk/core/StateService.h"

#include "platform/core/TypeRegistry.h"
#include "sdk/core/ServiceAttributes.h"

namespace Veltrane::States {

void IStateService::Describe(TypeBuilder<IStateService>& type) {
    type.With(ServiceTypeKeyAttribute{"servicesFacade/servicesConfig/stateServiceType",
                                      "Veltrane.States.StateService"})
        .With(ServiceInitializationConfigurationAttribute{true});
}

void RegisterStateService(TypeRegistry& types) {
    types.AddInterface<IStateService, ICoreService>("Veltrane.States.IStateService");
}

}  // namespace Veltrane::States
