#include "sdk/host/InputService.h"

#include "platform/canvas/StandardInput.h"
#include "platform/core/TypeRegistry.h"
#include "platform/scene/World.h"
#include "sdk/config/Config.h"
#include "sdk/core/Core.h"
#include "sdk/core/ServiceAttributes.h"
#include "sdk/host/LoggerConfigurator.h"

namespace Veltrane::Input {

void InputConfig::Describe(TypeBuilder<InputConfig>& type) { type.Field<&InputConfig::createEventSystem>(); }

void IInputService::Describe(TypeBuilder<IInputService>& type) {
    type.With(ServiceTypeKeyAttribute{"servicesFacade/servicesConfig/inputServiceType",
                                      "Veltrane.Input.InputService"})
        .With(ServiceInitializationConfigurationAttribute{true});
}

void InputService::Describe(TypeBuilder<InputService>& type) {
    type.With(RequiredServicesAttribute())
        .With(InitializeAfterServicesAttribute::Of<ILoggerConfiguratorService>());
}

void InputService::Initialize() {
    if (!Core::Config->GetConfigNode<InputConfig>()->createEventSystem) return;
    auto object = World::Current().Create("Event System");
    object->KeepThroughLoads();
    eventSystem = object->Add<platform::EventSystem>();
    object->Add<StandardInput>();
}

void InputService::Deinitialize() {
    if (eventSystem) eventSystem->Owner().Destroy();
    eventSystem = nullptr;
}

void RegisterInputService(TypeRegistry& types) {
    types.Add<InputConfig>("Veltrane.Input.InputConfig");
    types.AddInterface<IInputService, ICoreService>("Veltrane.Input.IInputService");
    types.Add<InputService, CoreService, IInputService>("Veltrane.Input.InputService");
}

}  // namespace Veltrane::Input
