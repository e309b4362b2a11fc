/*
 * Builds the default save data configuration, converts older ones and describes the configuration
 * types to the type registry. A new node has the current version, one local container and an
 * internal one. UpgradeVersion() edits the definitions inside the containers in place, while
 * Validate() rejects repeated keys in dataContainers. The Describe functions list the fields of
 * the types, and RegisterDataConfigNode() adds the types under their full names.
 */
#include "sdk/data/DataConfigNode.h"

#include <algorithm>

#include "platform/core/TypeOf.h"
#include "platform/core/TypeRegistry.h"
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

// Fields that aren't set here keep their defaults: the container is saved in Minimal mode,
// serialized on a thread by the binary serializer, and has separate data for each profile.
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

// Unlike the local container, this one uses the ManualOnly mode, isn't serialized on a thread, is
// stored as JSON and has the same data for all profiles.
ContainerConfiguration MakeInternalContainer() {
    auto container = std::make_shared<DataContainerConfiguration>();
    container->key = "Internal";
    container->uniqueDataIdentifier = "-1";
    container->savingMode = SavingMode::ManualOnly;
    container->serializeOnThread = false;
    DataContainerDefinition definition;
    definition.providerTypeName = "Veltrane.Data.PlayerPrefsDataProvider";
    definition.formatterTypeName = "Veltrane.Data.DictionaryContainerFormatter";
    // The format agrees with the serializer below, so an upgrade of this definition would choose
    // the same class again.
    definition.serializationFormat = SerializationFormat::Json;  // only UpgradeSerializer() reads this value
    definition.dataSerializerTypeName = JsonSerializerName;
    definition.enableProfileSupport = false;
    container->dataContainerDefinitionHistory = {definition};
    return container;
}

/// Replaces a former name of the data provider's class by the present one.
void UpgradeProvider(DataContainerDefinition& definition) {
    auto& name = definition.providerTypeName;
    // A name that resolves directly is already the present one and stays. If the second lookup
    // finds nothing either, the unknown name is kept unchanged.
    if (ReflectionUtility::GetType(name)) return;
    if (auto type = ReflectionUtility::GetTypeIncludingFormerNames(name)) name = type->FullName();
}

/// Sets the serializer's class by `serializationFormat`, because older configurations have only this field.
void UpgradeSerializer(const std::string& containerKey, DataContainerDefinition& definition) {
    Log::InfoFormat("Changing serialization format for Data Container '{0}'", containerKey);
    auto change = [&](std::string_view format, const char* serializer) {
        definition.dataSerializerTypeName = serializer;
        Log::InfoFormat("Found current format to be {0}. Changing serializer type to '{1}'", format,
                        serializer);
    };
    // There is no default case: a number outside the enumeration leaves dataSerializerTypeName as
    // it was.
    switch (definition.serializationFormat) {
        case SerializationFormat::Binary:
            return change("Binary", BinarySerializerName);
        case SerializationFormat::Json:
            return change("JSON", JsonSerializerName);
    }
}

}  // namespace

// The body runs after both members are initialized, so front() is the local container. Both
// default keys become "Local", and the default cloud key stays empty.
DataConfigNode::DataConfigNode()
    : dataContainers{MakeLocalContainer()}, internalDataContainer(MakeInternalContainer()) {
    defaultDataContainerKey = defaultLocalDataContainerKey = dataContainers.front()->key;
}

// The returned list is new, but its pointers refer to the node's own configurations, so a change
// made through them is seen by the node. Null entries are dropped from the new list only.
std::vector<ContainerConfiguration> DataConfigNode::Containers() const {
    std::vector<ContainerConfiguration> all{internalDataContainer};
    all.insert(all.end(), dataContainers.begin(), dataContainers.end());
    all.insert(all.end(), generatedDataContainers.begin(), generatedDataContainers.end());
    std::erase(all, nullptr);
    return all;
}

// Version 0 or lower gets both conversions, version 1 only that of the serializer, and version 2
// returns at once. Without the early return, a current definition with the default Binary format
// and the JSON serializer would be set back to the binary one, because UpgradeSerializer() goes by
// serializationFormat alone.
bool DataConfigNode::UpgradeVersion() {
    if (version >= CurrentVersion) return false;
    // This copies pointers, not configurations. Adding and erasing entries below therefore doesn't
    // touch dataContainers, while the changes to definitions reach the node's own objects.
    auto containers = dataContainers;
    containers.push_back(internalDataContainer);
    std::erase(containers, nullptr);
    for (auto& container : containers) {
        // The whole history is converted, not just its last entry, because data stored under
        // former definitions can still be loaded.
        for (auto& definition : container->dataContainerDefinitionHistory) {
            if (version <= 0) UpgradeProvider(definition);
            UpgradeSerializer(container->key, definition);
        }
    }
    // Without this, a later call, such as the one in OnContentExternallyUpdated(), would convert
    // the definitions again.
    version = CurrentVersion;
    return true;
}

// Collects the keys of dataContainers, skipping null entries, then lists each repeated key once,
// in order of first appearance. The keys A, B, A, C, B, A give "A, B".
bool DataConfigNode::Validate() {
    std::vector<std::string> keys;
    for (auto& container : dataContainers) {
        if (container) keys.push_back(container->key);
    }
    std::string repeated;
    for (auto key = keys.begin(); key != keys.end(); ++key) {
        // A key counts only at its first position, and only if it occurs again later. At the last
        // element the second search covers an empty range.
        auto isFirst = std::find(keys.begin(), key, *key) == key;
        if (!isFirst || std::find(key + 1, keys.end(), *key) == keys.end()) continue;
        repeated += (repeated.empty() ? "" : ", ") + *key;
    }
    if (repeated.empty()) return ConfigNode::Validate();
    Log::ErrorFormat(
        "DataConfigNode: Data Container keys must be unique. Found duplicated Data Container keys: {0}",
        repeated);
    return false;
}

const std::vector<ContainerConfiguration>& DataConfigNodeExtensions::GetAllDataContainers(
    const DataConfigNode* node) {
    static const std::vector<ContainerConfiguration> none;
    if (!node) return none;
    // The list is on the heap and is never destroyed, so the reference stays valid even while
    // static objects are destroyed at exit. Its entries are shared with the node: new field values
    // show up here, but containers added to the node later don't.
    static auto& all = *new std::vector<ContainerConfiguration>(node->Containers());
    return all;
}

void PropertyDefinition::Describe(TypeBuilder<PropertyDefinition>& type) {
    type.Field<&PropertyDefinition::key>().Field<&PropertyDefinition::converters>();
}

void GeneratedPropertiesDefinition::Describe(TypeBuilder<GeneratedPropertiesDefinition>& type) {
    using Serialization::DontSerializeToJson;
    type.Field<&GeneratedPropertiesDefinition::generatorId>(DontSerializeToJson())
        .Field<&GeneratedPropertiesDefinition::propertiesDefinitions>();
}

void DataContainerDefinition::Describe(TypeBuilder<DataContainerDefinition>& type) {
    using Definition = DataContainerDefinition;
    type.Field<&Definition::providerTypeName>()
        .Field<&Definition::formatterTypeName>()
        .Field<&Definition::serializationFormat>()
        .Field<&Definition::dataSerializerTypeName>()
        .Field<&Definition::enableProfileSupport>()
        .Field<&Definition::ignoreEmptyPropertiesWhenLoading>();
}

void DataContainerConfiguration::Describe(TypeBuilder<DataContainerConfiguration>& type) {
    using Container = DataContainerConfiguration;
    type.Field<&Container::key>()
        .Field<&Container::initializeAutomatically>()
        .Field<&Container::uniqueDataIdentifier>()
        .Field<&Container::savingMode>()
        .Field<&Container::enableSaveBatching>()
        .Field<&Container::saveBatchingDuration>()
        .Field<&Container::serializeOnThread>()
        .Field<&Container::initializeConflictingContainers>()
        .Field<&Container::propertiesDefinitions>()
        .Field<&Container::generatedPropertiesDefinitions>()
        .Field<&Container::dataContainerDefinitionHistory>();
}

void GeneratedDataContainerConfiguration::Describe(TypeBuilder<GeneratedDataContainerConfiguration>& type) {
    // Only the added field is described here. The others belong to DataContainerConfiguration,
    // which RegisterDataConfigNode() names as the base class.
    type.Field<&GeneratedDataContainerConfiguration::generatorId>(Serialization::DontSerializeToJson());
}

void ProfileDefinition::Describe(TypeBuilder<ProfileDefinition>& type) {
    type.Field<&ProfileDefinition::key>().Field<&ProfileDefinition::uniqueIdentifier>();
}

void FormerTypeNameDefinition::Describe(TypeBuilder<FormerTypeNameDefinition>& type) {
    type.Field<&FormerTypeNameDefinition::typeName>().Field<&FormerTypeNameDefinition::formerTypeName>();
}

void DataConfigNode::Describe(TypeBuilder<DataConfigNode>& type) {
    type.Field<&DataConfigNode::version>()
        .Field<&DataConfigNode::allowClear>()
        .Field<&DataConfigNode::defaultDataContainerKey>()
        .Field<&DataConfigNode::defaultLocalDataContainerKey>()
        .Field<&DataConfigNode::defaultCloudDataContainerKey>()
        .Field<&DataConfigNode::dataContainers>()
        .Field<&DataConfigNode::generatedDataContainers>()
        .Field<&DataConfigNode::internalDataContainer>()
        .Field<&DataConfigNode::reinitializeCoreOnProfileSwitch>()
        .Field<&DataConfigNode::profiles>()
        .Field<&DataConfigNode::saveAllDataOnDeinitialization>()
        .Field<&DataConfigNode::formerTypeNameDefinitions>()
        .Field<&DataConfigNode::saveRequestBatcherTypeName>()
        .FormerlyKnownAs("Veltrane.Data.Config.DataConfigNode");
}

void RegisterDataConfigNode(TypeRegistry& types) {
    types.Add<SavingMode>("Veltrane.Data.SavingMode");
    types.Add<SerializationFormat>("Veltrane.Data.SerializationFormat");
    types.Add<PropertyDefinition>("Veltrane.Data.Configuration.PropertyDefinition");
    // The second template argument is the base class. GeneratedPropertyDefinition describes no
    // fields of its own, so it depends on this link for those of PropertyDefinition.
    types.Add<GeneratedPropertyDefinition, PropertyDefinition>(
        "Veltrane.Data.Configuration.GeneratedPropertyDefinition");
    types.Add<GeneratedPropertiesDefinition>("Veltrane.Data.Configuration.GeneratedPropertiesDefinition");
    types.Add<DataContainerDefinition>("Veltrane.Data.Configuration.DataContainerDefinition");
    types.Add<DataContainerConfiguration>("Veltrane.Data.Configuration.DataContainerConfiguration");
    types.Add<GeneratedDataContainerConfiguration, DataContainerConfiguration>(
        "Veltrane.Data.Configuration.GeneratedDataContainerConfiguration");
    types.Add<ProfileDefinition>("Veltrane.Data.Configuration.ProfileDefinition");
    types.Add<FormerTypeNameDefinition>("Veltrane.Data.Configuration.FormerTypeNameDefinition");
    types.Add<DataConfigNode>("Veltrane.Data.Configuration.DataConfigNode");
}

}  // namespace Veltrane::Data::Configuration
