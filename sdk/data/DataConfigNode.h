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

/// A configuration section that can be read in the form of an earlier version.
class IVersionedConfigNode {
public:
    virtual ~IVersionedConfigNode() = default;
    virtual bool UpgradeVersion() = 0;  ///< true when it had to change anything
};

namespace Data {

/// When a container is saved without being asked.
enum class SavingMode : int32_t {
    Minimal = 0,    ///< when the application pauses or quits
    Aggresive = 1,  ///< then, and each property when it is created or changes
    ManualOnly = 2,
};
void DescribeType(TypeBuilder<SavingMode>& type);

enum class SerializationFormat : int32_t { Binary = 0, Json = 1 };
void DescribeType(TypeBuilder<SerializationFormat>& type);

}  // namespace Data

namespace Data::Configuration {

/// A property that lives in one container, wherever code asks for it.
struct PropertyDefinition {
    std::string key;
    std::vector<std::string> converters;  ///< classes that bring older values up to date, one after the other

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

/// How a container keeps its data. Classes are given by their full names.
struct DataContainerDefinition {
    std::string providerTypeName;
    std::string formatterTypeName;  ///< also decides the kind of the container
    SerializationFormat serializationFormat = SerializationFormat::Binary;  ///< before version 2
    std::string dataSerializerTypeName = "Veltrane.Data.Serialization.BinaryDataSerializer";
    bool enableProfileSupport = true;  ///< each profile has data of its own
    bool ignoreEmptyPropertiesWhenLoading = false;

    static void Describe(TypeBuilder<DataContainerDefinition>& type);
};

struct DataContainerConfiguration {
    std::string key;
    bool initializeAutomatically = true;
    std::string uniqueDataIdentifier;  ///< part of the keys under which the data is stored
    SavingMode savingMode = SavingMode::Minimal;
    bool enableSaveBatching = false;
    float saveBatchingDuration = 0.0333f;  ///< seconds
    bool serializeOnThread = true;
    bool initializeConflictingContainers = false;
    std::vector<PropertyDefinition> propertiesDefinitions;
    std::vector<GeneratedPropertiesDefinition> generatedPropertiesDefinitions;
    std::vector<DataContainerDefinition> dataContainerDefinitionHistory;  ///< the last one counts

    /// An empty one when there is none.
    DataContainerDefinition CurrentDataContainerDefinition() const {
        return dataContainerDefinitionHistory.empty() ? DataContainerDefinition()
                                                      : dataContainerDefinitionHistory.back();
    }

    static void Describe(TypeBuilder<DataContainerConfiguration>& type);
};
/// What can be set otherwise while the container runs.
struct DataContainerConfigurationChange {
    float SaveBatchingDuration;  ///< seconds
};
struct GeneratedDataContainerConfiguration : DataContainerConfiguration {
    std::string generatorId;

    static void Describe(TypeBuilder<GeneratedDataContainerConfiguration>& type);
};

/// One player's save data among several.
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

/// What save data consists of. Its containers stay the same objects when a patch changes them.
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
    ContainerConfiguration internalDataContainer;  ///< what the service itself keeps
    bool reinitializeCoreOnProfileSwitch = true;
    std::vector<ProfileDefinition> profiles;
    bool saveAllDataOnDeinitialization = false;
    std::vector<FormerTypeNameDefinition> formerTypeNameDefinitions;
    std::string saveRequestBatcherTypeName = "TaskSaveRequestBatcher";

    /// The internal one first, then those listed, then the generated ones.
    std::vector<ContainerConfiguration> Containers() const;
    bool UpgradeVersion() override;
    bool Validate() override;  ///< changes nothing; logs an error when two containers have the same key

    static void Describe(TypeBuilder<DataConfigNode>& type);

protected:
    void OnContentExternallyUpdated() override { UpgradeVersion(); }
};

class DataConfigNodeExtensions {
public:
    /// Those of the first node that was ever asked about, for the whole run.
    static const std::vector<ContainerConfiguration>& GetAllDataContainers(const DataConfigNode* node);
};

}  // namespace Data::Configuration
}  // namespace Veltrane
