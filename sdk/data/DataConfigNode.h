#pragma once

#include <memory>
#include <string>
#include <vector>

#include "sdk/config/ConfigNode.h"

namespace platform {
template <class T>
class TypeBuilder;
}

namespace Veltrane {

/// A configuration section that can convert itself from an older version.
class IVersionedConfigNode {
public:
    virtual ~IVersionedConfigNode() = default;
    virtual bool UpgradeVersion() = 0;  ///< returns whether it changed anything
};

namespace Data {

/// When a container is saved automatically.
enum class SavingMode : int32_t {
    Minimal = 0,    ///< saved when the application pauses or quits
    Aggresive = 1,  ///< like Minimal; each property is also saved when it is created or changes
    ManualOnly = 2,
};
void DescribeType(TypeBuilder<SavingMode>& type);

enum class SerializationFormat : int32_t { Binary = 0, Json = 1 };
void DescribeType(TypeBuilder<SerializationFormat>& type);

}  // namespace Data

namespace Data::Configuration {

/// Assigns a property to the container whose configuration contains this definition. The property is stored
/// there even if the code requests another container.
struct PropertyDefinition {
    std::string key;
    std::vector<std::string> converters;  ///< classes that convert older values, in this order

    static void Describe(TypeBuilder<PropertyDefinition>& type);
};
struct GeneratedPropertyDefinition : PropertyDefinition {
    static void Describe(TypeBuilder<GeneratedPropertyDefinition>&) {}
};
struct GeneratedPropertiesDefinition {
    std::string generatorId;
    std::vector<GeneratedPropertyDefinition> propertiesDefinitions;

    static void Describe(TypeBuilder<GeneratedPropertiesDefinition>& type);
};

/// How a container stores its data. Type names are full names of classes.
struct DataContainerDefinition {
    std::string providerTypeName;
    /// Class of the formatter. It also decides whether the container stores one text for each tag of
    /// properties, or one for each property.
    std::string formatterTypeName;
    /// Only for older configurations: since version 2, dataSerializerTypeName is used instead.
    SerializationFormat serializationFormat = SerializationFormat::Binary;
    std::string dataSerializerTypeName = "Veltrane.Data.Serialization.BinaryDataSerializer";
    bool enableProfileSupport = true;  ///< if true, each profile has its own data
    /// If true, properties whose stored text is empty are skipped. Otherwise they are reported as errors.
    bool ignoreEmptyPropertiesWhenLoading = false;

    bool operator==(const DataContainerDefinition&) const = default;
    static void Describe(TypeBuilder<DataContainerDefinition>& type);
};

struct DataContainerConfiguration {
    std::string key;
    bool initializeAutomatically = true;
    std::string uniqueDataIdentifier;  ///< part of the keys under which the data is stored
    SavingMode savingMode = SavingMode::Minimal;
    bool enableSaveBatching = false;
    /// Seconds for which save requests are collected, if enableSaveBatching is true. Then they are carried
    /// out as one save.
    float saveBatchingDuration = 0.0333f;
    bool serializeOnThread = true;
    /// If true, both versions of the data are loaded before the application is told about a conflict.
    bool initializeConflictingContainers = false;
    std::vector<PropertyDefinition> propertiesDefinitions;
    std::vector<GeneratedPropertiesDefinition> generatedPropertiesDefinitions;
    /// All definitions that the container has had, oldest first. The last one is in use; data of the others
    /// can still be loaded. Patches can't change this, see ShippedDefinitions.
    std::vector<DataContainerDefinition> dataContainerDefinitionHistory;

    /// The last definition in the history, or one with default values if the history is empty.
    DataContainerDefinition CurrentDataContainerDefinition() const {
        return dataContainerDefinitionHistory.empty() ? DataContainerDefinition()
                                                      : dataContainerDefinitionHistory.back();
    }

    static void Describe(TypeBuilder<DataContainerConfiguration>& type);
};
/// Settings that can be changed while the container is in use.
struct DataContainerConfigurationChange {
    float SaveBatchingDuration;  ///< seconds, see DataContainerConfiguration
};
struct GeneratedDataContainerConfiguration : DataContainerConfiguration {
    std::string generatorId;

    static void Describe(TypeBuilder<GeneratedDataContainerConfiguration>& type);
};

/// A profile has separate save data, for example for each of several players.
struct ProfileDefinition {
    std::string key;
    std::string uniqueIdentifier;  ///< part of the keys under which the data is stored

    static void Describe(TypeBuilder<ProfileDefinition>& type);
};

struct FormerTypeNameDefinition {
    std::string typeName;
    std::string formerTypeName;

    static void Describe(TypeBuilder<FormerTypeNameDefinition>& type);
};

using ContainerConfiguration = std::shared_ptr<DataContainerConfiguration>;

/// The configuration of save data. When it changes at run time, the objects in `dataContainers` aren't
/// replaced: their fields get the new values.
class DataConfigNode : public ConfigNode, public IVersionedConfigNode {
public:
    static constexpr std::string_view ConfigKey = "data";
    static constexpr int32_t CurrentVersion = 2;

    DataConfigNode();
    std::string_view Key() const override { return ConfigKey; }

    int32_t version = CurrentVersion;
    bool allowClear = true;
    std::string defaultDataContainerKey;
    std::string defaultLocalDataContainerKey;
    std::string defaultCloudDataContainerKey;
    std::vector<ContainerConfiguration> dataContainers;
    std::vector<std::shared_ptr<GeneratedDataContainerConfiguration>> generatedDataContainers;
    ContainerConfiguration internalDataContainer;  ///< container for the data service's own data
    bool reinitializeCoreOnProfileSwitch = true;
    std::vector<ProfileDefinition> profiles;
    bool saveAllDataOnDeinitialization = false;
    std::vector<FormerTypeNameDefinition> formerTypeNameDefinitions;
    std::string saveRequestBatcherTypeName = "TaskSaveRequestBatcher";

    /// All containers: first the internal one, then `dataContainers`, then `generatedDataContainers`.
    std::vector<ContainerConfiguration> Containers() const;
    bool UpgradeVersion() override;
    bool Validate() override;  ///< logs an error if two containers have the same key

    static void Describe(TypeBuilder<DataConfigNode>& type);

protected:
    void OnContentExternallyUpdated() override { UpgradeVersion(); }
};

class DataConfigNodeExtensions {
public:
    /// The containers of the node, or an empty list if `node` is null. The list is created for the first node
    /// and kept: later calls return the same list, even for another node.
    static const std::vector<ContainerConfiguration>& GetAllDataContainers(const DataConfigNode* node);
};

}  // namespace Data::Configuration
}  // namespace Veltrane
