#include "sdk/data/DataConfigNode.h"

#include <algorithm>

#include "platform/core/TypeOf.h"
#include "sdk/json/JsonMarkers.h"
#include "sdk/json/ReflectionUtility.h"
#include "sdk/log/Log.h"
#include "sdk/util/SimpleGuid.h"

namespace Veltrane::Data {

void DescribeType(TypeBuilder<SavingMode>& type) {
    type.Row("Minimal", SavingMode::Minimal)
        .Row("Aggresive", SavingMode::Aggresive)
        .Row("ManualOnly", SavingMode::ManualOnly);
}

void DescribeType(TypeBuilder<SerializationFormat>& type) {
    type.Row("Binary", SerializationFormat::Binary).Row("Json", SerializationFormat::Json);
}

}  // namespace Veltrane::Data

namespace Veltrane::Data::Configuration {
namespace {

constexpr auto BinarySerializerName = "Veltrane.Data.Serialization.BinaryDataSerializer";
constexpr auto JsonSerializerName = "Veltrane.Data.Serialization.JsonDataSerializer";

ContainerConfiguration MakeLocalContainer() {
    auto container = std::make_shared<DataContainerConfiguration>();
    container->key = "Local";
    container->uniqueDataIdentifier = Utility::SimpleGuid::FirstGuid(1);
    DataContainerDefinition definition;
    definition.providerTypeName = "Veltrane.Data.PlayerPrefsDataProvider";
    definition.formatterTypeName = "Veltrane.Data.StringContainerToDictionaryProviderFormatter";
    container->dataContainerDefinitionHistory = {definition};
    return container;
}

ContainerConfiguration MakeInternalContainer() {
    auto container = std::make_shared<DataContainerConfiguration>();
    container->key = "Internal";
    container->uniqueDataIdentifier = "-1";
    container->savingMode = SavingMode::ManualOnly;
    container->serializeOnThread = false;
    DataContainerDefinition definition;
    definition.providerTypeName = "Veltrane.Data.PlayerPrefsDataProvider";
    definition.formatterTypeName = "Veltrane.Data.DictionaryContainerFormatter";
    definition.dataSerializerTypeName = JsonSerializerName;
    definition.enableProfileSupport = false;
    container->dataContainerDefinitionHistory = {definition};
    return container;
}

/// Renamed classes are written with their present name.
void UpgradeProvider(DataContainerDefinition& definition) {
    auto& name = definition.providerTypeName;
    if (ReflectionUtility::GetType(name)) return;
    if (auto type = ReflectionUtility::GetTypeIncludingFormerNames(name)) name = type->FullName();
}

/// The serializer was once told by the format alone.
void UpgradeSerializer(const std::string& containerKey, DataContainerDefinition& definition) {
    Log::InfoFormat("Changing serialization format for Data Container '{0}'", containerKey);
    auto change = [&](std::string_view format, const char* serializer) {
        definition.dataSerializerTypeName = serializer;
        Log::InfoFormat("Found current format to be {0}. Changing serializer type to '{1}'", format,
                        serializer);
    };
    switch (definition.serializationFormat) {
        case SerializationFormat::Binary:
            return change("Binary", BinarySerializerName);
        case SerializationFormat::Json:
            return change("JSON", JsonSerializerName);
    }
}

}  // namespace

DataConfigNode::DataConfigNode()
    : dataContainers{MakeLocalContainer()}, internalDataContainer(MakeInternalContainer()) {
    defaultDataContainerKey = defaultLocalDataContainerKey = dataContainers.front()->key;
}

std::vector<ContainerConfiguration> DataConfigNode::Containers() const {
    std::vector<ContainerConfiguration> all{internalDataContainer};
    all.insert(all.end(), dataContainers.begin(), dataContainers.end());
    all.insert(all.end(), generatedDataContainers.begin(), generatedDataContainers.end());
    std::erase(all, nullptr);
    return all;
}

bool DataConfigNode::UpgradeVersion() {
    if (version >= CurrentVersion) return false;
    auto containers = dataContainers;
    containers.push_back(internalDataContainer);
    std::erase(containers, nullptr);
    for (auto& container : containers) {
        for (auto& definition : container->dataContainerDefinitionHistory) {
            if (version <= 0) UpgradeProvider(definition);
            UpgradeSerializer(container->key, definition);
        }
    }
    version = CurrentVersion;
    return true;
}

bool DataConfigNode::Validate() const {
    std::vector<std::string> keys;
    for (auto& container : dataContainers) {
        if (container) keys.push_back(container->key);
    }
    std::string repeated;
    for (auto key = keys.begin(); key != keys.end(); ++key) {
        auto isFirst = std::find(keys.begin(), key, *key) == key;
        if (!isFirst || std::find(key + 1, keys.end(), *key) == keys.end()) continue;
        repeated += (repeated.empty() ? "" : ", ") + *key;
    }
    if (repeated.empty()) return true;
    Log::ErrorFormat(
        "DataConfigNode: Data Container keys must be unique. Found duplicated Data Container keys: {0}",
        repeated);
    return false;
}

const std::vector<ContainerConfiguration>& DataConfigNodeExtensions::GetAllDataContainers(
    const DataConfigNode* node) {
    static const std::vector<ContainerConfiguration> none;
    if (!node) return none;
    static auto& all = *new std::vector<ContainerConfiguration>(node->Containers());
    return all;
}

void PropertyDefinition::Describe(TypeBuilder<PropertyDefinition>& type) {
    type.Field("key", &PropertyDefinition::key).Field("converters", &PropertyDefinition::converters);
}

void GeneratedPropertiesDefinition::Describe(TypeBuilder<GeneratedPropertiesDefinition>& type) {
    using Serialization::DontSerializeToJson;
    type.Field("generatorId", &GeneratedPropertiesDefinition::generatorId, DontSerializeToJson())
        .Field("propertiesDefinitions", &GeneratedPropertiesDefinition::propertiesDefinitions);
}

void DataContainerDefinition::Describe(TypeBuilder<DataContainerDefinition>& type) {
    using Definition = DataContainerDefinition;
    type.Field("providerTypeName", &Definition::providerTypeName)
        .Field("formatterTypeName", &Definition::formatterTypeName)
        .Field("serializationFormat", &Definition::serializationFormat)
        .Field("dataSerializerTypeName", &Definition::dataSerializerTypeName)
        .Field("enableProfileSupport", &Definition::enableProfileSupport)
        .Field("ignoreEmptyPropertiesWhenLoading", &Definition::ignoreEmptyPropertiesWhenLoading);
}

void DataContainerConfiguration::Describe(TypeBuilder<DataContainerConfiguration>& type) {
    using Container = DataContainerConfiguration;
    type.Field("key", &Container::key)
        .Field("initializeAutomatically", &Container::initializeAutomatically)
        .Field("uniqueDataIdentifier", &Container::uniqueDataIdentifier)
        .Field("savingMode", &Container::savingMode)
        .Field("enableSaveBatching", &Container::enableSaveBatching)
        .Field("saveBatchingDuration", &Container::saveBatchingDuration)
        .Field("serializeOnThread", &Container::serializeOnThread)
        .Field("initializeConflictingContainers", &Container::initializeConflictingContainers)
        .Field("propertiesDefinitions", &Container::propertiesDefinitions)
        .Field("generatedPropertiesDefinitions", &Container::generatedPropertiesDefinitions)
        .Field("dataContainerDefinitionHistory", &Container::dataContainerDefinitionHistory);
}

void GeneratedDataContainerConfiguration::Describe(TypeBuilder<GeneratedDataContainerConfiguration>& type) {
    type.Field("generatorId", &GeneratedDataContainerConfiguration::generatorId,
               Serialization::DontSerializeToJson());
}

void ProfileDefinition::Describe(TypeBuilder<ProfileDefinition>& type) {
    type.Field("key", &ProfileDefinition::key)
        .Field("uniqueIdentifier", &ProfileDefinition::uniqueIdentifier);
}

void FormerTypeNameDefinition::Describe(TypeBuilder<FormerTypeNameDefinition>& type) {
    type.Field("typeName", &FormerTypeNameDefinition::typeName)
        .Field("formerTypeName", &FormerTypeNameDefinition::formerTypeName);
}

void DataConfigNode::Describe(TypeBuilder<DataConfigNode>& type) {
    type.Field("version", &DataConfigNode::version)
        .Field("allowClear", &DataConfigNode::allowClear)
        .Field("defaultDataContainerKey", &DataConfigNode::defaultDataContainerKey)
        .Field("defaultLocalDataContainerKey", &DataConfigNode::defaultLocalDataContainerKey)
        .Field("defaultCloudDataContainerKey", &DataConfigNode::defaultCloudDataContainerKey)
        .Field("dataContainers", &DataConfigNode::dataContainers)
        .Field("generatedDataContainers", &DataConfigNode::generatedDataContainers)
        .Field("internalDataContainer", &DataConfigNode::internalDataContainer)
        .Field("reinitializeCoreOnProfileSwitch", &DataConfigNode::reinitializeCoreOnProfileSwitch)
        .Field("profiles", &DataConfigNode::profiles)
        .Field("saveAllDataOnDeinitialization", &DataConfigNode::saveAllDataOnDeinitialization)
        .Field("formerTypeNameDefinitions", &DataConfigNode::formerTypeNameDefinitions)
        .Field("saveRequestBatcherTypeName", &DataConfigNode::saveRequestBatcherTypeName)
        .FormerlyKnownAs("Veltrane.Data.Config.DataConfigNode");
}

}  // namespace Veltrane::Data::Configuration
