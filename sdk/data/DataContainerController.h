#pragma once

#include <memory>
#include <string>

#include "sdk/data/DataContainer.h"
#include "sdk/data/Properties.h"

namespace Veltrane::Data {

/// Converts a stored property from one version to the next. A property's converters are listed in its
/// PropertyDefinition.
class ISmartPropertyConverter {
public:
    virtual ~ISmartPropertyConverter() = default;
    /// Returns the converted property, or null if that failed.
    virtual std::shared_ptr<ISmartProperty> ConvertSmartProperty(std::shared_ptr<ISmartProperty> value) = 0;
};

/// Signals about containers. The first parameter is the container's key.
struct DataContainerEvents {
    Signal<const std::string&> WillInitializeContainer;
    Signal<const std::string&> ContainerInitializationSucceeded;
    Signal<const std::string&> ContainerInitializationFailed;
    Signal<const std::string&> DataFormatError;  ///< the stored data can't be read
    Signal<const std::string&, DataContainer&> ContainerCreated;

    static constexpr std::string_view ListenerError = "Error in what listens to containers: ";
};

/// Manages one configured container: loads its stored properties into a `Properties` object, and saves them
/// from there. If the stored data can't be read, the container is never saved, so that the data isn't lost.
class DataContainerController : public std::enable_shared_from_this<DataContainerController> {
public:
    using Result = DataOperationResult;

    using History = std::vector<Configuration::DataContainerDefinition>;

    /// `history` replaces the `dataContainerDefinitionHistory` of `configuration`, see ShippedDefinitions.
    DataContainerController(Configuration::ContainerConfiguration configuration, History history,
                            std::string profileIdentifier, std::shared_ptr<Properties> properties,
                            std::shared_ptr<const DataContainerEvents> events);

    const std::string& Key() const { return configuration->key; }
    const Configuration::DataContainerConfiguration& Configuration() const { return *configuration; }
    IDataProvider* DataProvider() const { return container ? container->Provider() : nullptr; }
    bool IsInitialized() const;
    bool IsInitializing() const { return isInitializing; }
    bool IsDataCorrupted() const { return isDataCorrupted; }
    /// Whether the configured data provider isn't available, so that the device's storage is used instead.
    bool IsFallbackProvider() const { return isFallbackProvider; }

    Task<Result> Initialize();
    void Deinitialize();

    Task<Result> CanSave();
    /// Saves all properties of the container. Properties that are being deleted aren't saved, and a
    /// successful save also removes them from memory. If `isImmediate` is true, serializes on the calling
    /// thread.
    Task<Result> SaveAllProperties(bool isImmediate);
    Task<Result> SaveProperties(std::vector<PropertyRecord> records, bool isImmediate);

    Task<Result> DeleteAllProperties();

    /// If `enableProfileSupport` is off, all profiles share the container's data. Then IsProfileEmpty()
    /// reports every profile as empty, and ClearProfileData() does nothing.
    Task<ProfileEmptiness> IsProfileEmpty(std::string uniqueIdentifier);
    Task<Result> ClearProfileData(std::string uniqueIdentifier);

private:
    using Records = DataContainer::Records;
    using Definition = Configuration::DataContainerDefinition;

    Definition CurrentDefinition() const { return history.empty() ? Definition() : history.back(); }
    std::shared_ptr<DataContainer> CreateDataContainer(const Definition& definition) const;
    void CreateContainer();
    Records GetContainerProperties() const;
    Result CheckSaving() const;  ///< a failure if saving isn't possible now

    Task<Result> LoadProperties();
    std::shared_ptr<DataContainer> CreateEarlierContainer(const Definition& definition) const;
    struct EarlierData {
        Records records;
        /// True if the current and the earlier definition store their texts in the same place, for example
        /// because only the serializer has changed. Then it is no error if the current one can't read them.
        bool isSameData = false;
    };
    Task<EarlierData> LoadEarlierData() const;
    Task<> DeleteEarlierData(std::optional<std::string> onlyProfile);
    void MarkCorrupted(const std::string& error);
    void SetProperties(const Records& records);
    void SetProperty(const std::string& key, const PropertyRecord& record);
    void UpdateFormat(PropertyData& record, const std::vector<std::string>& converters) const;
    void OnDataUpdated();
    void OnPropertyDataUpdated(const std::string& propertyKey);
    void RemoveOwnProperties();

    const Configuration::ContainerConfiguration configuration;
    const History history;  ///< all definitions that the container has had; the last one is in use
    const std::string profileIdentifier;
    const std::shared_ptr<Properties> properties;
    const std::shared_ptr<const DataContainerEvents> events;
    std::shared_ptr<DataContainer> container;  ///< null before the first initialization
    ScopedConnection dataUpdated, propertyDataUpdated;
    bool isInitializing = false;
    bool isLoadingProperties = false;
    bool isSettingProperties = false;
    bool isDataCorrupted = false;
    bool isFallbackProvider = false;
};

}  // namespace Veltrane::Data
