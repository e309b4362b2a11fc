#include "sdk/data/DataContainerUtility.h"

#include "sdk/config/Config.h"
#include "sdk/core/Core.h"
#include "sdk/data/DictionaryDataContainer.h"
#include "sdk/data/ShippedDefinitions.h"
#include "sdk/data/StringSerializedDataContainer.h"
#include "sdk/json/ReflectionUtility.h"

namespace Veltrane::Data {

std::shared_ptr<DataContainer> DataContainerUtility::CreateDataContainer(std::string_view formatterTypeName) {
    auto type = ReflectionUtility::GetTypeIncludingFormerNames(formatterTypeName);
    if (!type) {
        Log::Error("Invalid formatter type.");
        return nullptr;
    }
    if (type->IsAssignableTo(TypeOf<IStringContainerFormatter>()))
        return std::make_shared<StringSerializedDataContainer>();
    if (type->IsAssignableTo(TypeOf<IDictionaryContainerFormatter>()))
        return std::make_shared<DictionaryDataContainer>();
    return nullptr;
}

std::shared_ptr<IReadonlyDataContainer> DataContainerUtility::CreateAndSetupDataContainer(
    std::string_view dataContainerKey, std::shared_ptr<IDataProvider> provider) {
    using Configuration::DataConfigNode;
    auto all = Core::Config->GetConfigNode<DataConfigNode>(DataConfigNode::ConfigKey)->Containers();
    auto found =
        std::ranges::find(all, dataContainerKey, [](auto& each) { return std::string_view(each->key); });
    if (found == all.end()) {
        Log::ErrorFormat("Data Container Config with key '{0}' not found.", dataContainerKey);
        return nullptr;
    }
    auto history = ShippedDefinitions().HistoryOf(**found);
    auto definition = history.empty() ? Configuration::DataContainerDefinition() : history.back();
    auto container = CreateDataContainer(definition.formatterTypeName);
    if (container) {
        container->SetupProvider(std::move(provider), definition.formatterTypeName,
                                 definition.dataSerializerTypeName);
    } else {
        Log::Error("Could not create data container from provided config.");
    }
    return container;
}

DataContainerUtility::Containers DataContainerUtility::SelectUninitializedDataContainers(
    const ContainerConflicts& conflicts) {
    Containers containers;
    for (auto [profileIdentifier, pair] : conflicts) {
        for (auto& container : {pair.AlternativeDataContainer, pair.CurrentDataContainer}) {
            if (container && !container->IsInitialized()) containers.push_back(container);
        }
    }
    return containers;
}

Task<DataOperationResult> DataContainerUtility::InitializeContainersSequentially(Containers containers) {
    for (auto& container : containers) {
        if (!container) continue;
        auto result = co_await container->InitializeReadOnly();
        if (!result.IsSuccess()) co_return result;
    }
    co_return DataOperationResult::Success();
}

}  // namespace Veltrane::Data
