#include "sdk/core/StateService.h"

#include "sdk/core/ServiceAttributes.h"

namespace Veltrane::States {

void IStateService::Describe(TypeBuilder<IStateService>& type) {
    type.With(ServiceTypeKeyAttribute{"servicesFacade/servicesConfig/stateServiceType",
                                      "Veltrane.States.StateService"})
        .With(ServiceInitializationConfigurationAttribute{true});
}

}  // namespace Veltrane::States
