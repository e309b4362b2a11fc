#include "sdk/data/DataService.h"

#include "sdk/config/Config.h"
#include "sdk/core/Core.h"
#include "sdk/core/ServiceAttributes.h"
#include "sdk/services/BehaviourHost.h"
#include "sdk/services/LoggerConfigurator.h"

namespace Veltrane::Data {

void IDataService::Describe(TypeBuilder<IDataService>& type) {
    type.With(ServiceTypeKeyAttribute{"servicesFacade/servicesConfig/dataServiceType",
                                      "Veltrane.Data.DataService"})
        .With(ServiceInitializationConfigurationAttribute{true});
}

void DataService::Describe(TypeBuilder<DataService>& type) {
    auto after = InitializeAfterServicesAttribute::Of<ILoggerConfiguratorService>();
    after.ServicesTypeNames.push_back("Veltrane.CloudSave.ICloudSaveService");
    type.With(RequiredServicesAttribute::Of<Host::IBehaviourHostService>())
        .With(after)
        .FormerlyKnownAs("Veltrane.Data.Data");
}

ContainerKey DataService::DefaultContainerKey() const { return properties.GetDefaultDataContainerKey(); }
ContainerKey DataService::DefaultLocalContainerKey() const {
    return node ? ContainerKey(node->defaultLocalDataContainerKey) : ContainerKey();
}
ContainerKey DataService::DefaultCloudContainerKey() const {
    return node ? ContainerKey(node->defaultCloudDataContainerKey) : ContainerKey();
}
ContainerKey DataService::InternalContainerKey() const {
    return node && node->internalDataContainer ? ContainerKey(node->internalDataContainer->key)
                                               : ContainerKey();
}

void DataService::Initialize(std::function<void(bool)> callback) {
    node =
        Core::Config->GetConfigNode<Configuration::DataConfigNode>(Configuration::DataConfigNode::ConfigKey);
    properties.Initialize(node);
    callback(true);
}

void DataService::Deinitialize(std::function<void()> callback) { callback(); }

}  // namespace Veltrane::Data
