#pragma once

#include <memory>
#include <string>

#include "sdk/data/DataContainer.h"
#include "sdk/data/Properties.h"

namespace Veltrane::Data {

/// Brings a stored value up to date, one version.
class ISmartPropertyConverter {
public:
    virtual ~ISmartPropertyConverter() = default;
    virtual std::shared_ptr<ISmartProperty> ConvertSmartProperty(std::shared_ptr<ISmartProperty> value) = 0;
};

/// What happens to containers, with the container's key.
struct DataContainerEvents {
    Signal<const std::string&> WillInitializeContainer;
    Signal<const std::string&> ContainerInitializationSucceeded;
    Signal<const std::string&> ContainerInitializationFailed;
    Signal<const std::string&> DataFormatError;  ///< what is stored can't be read
    Signal<const std::string&, DataContainer&> ContainerCreated;

    static constexpr std::string_view ListenerError = "Error in what listens to containers: ";
};

/// Runs one configured container: loads what it stores into the registry and saves from there. A container
/// whose data can't be read is never written, so that nothing in it is lost.
class DataContainerController : public std::enable_shared_from_this<DataContainerController> {
public:
    using Result = DataOperationResult;

    DataContainerController(Configuration::ContainerConfiguration configuration,
                            std::string profileIdentifier, std::shared_ptr<Properties> properties,
                            std::shared_ptr<const DataContainerEvents> events);

    const std::string& Key() const { return configuration->key; }
    const Configuration::DataContainerConfiguration& Configuration() const { return *configuration; }
    IDataProvider* DataProvider() const { return container ? container->Provider() : nullptr; }
    bool IsInitialized() const;
    bool IsInitializing() const { return isInitializing; }
    bool IsDataCorrupted() const { return isDataCorrupted; }
    bool IsFallbackProvider() const { return isFallbackProvider; }

    Task<Result> Initialize();
    void Deinitialize();

    Task<Result> CanSave();
    /// Without those that are being deleted, which leave the registry when it has succeeded. Immediate:
    /// serialized on this thread.
    Task<Result> SaveAllProperties(bool isImmediate);
    Task<Result> SaveProperties(std::vector<PropertyRecord> records, bool isImmediate);

    Task<Result> DeleteAllProperties();

    /// Without profiles of its own a container counts as empty, and is never cleared with one.
    Task<ProfileEmptiness> IsProfileEmpty(std::string uniqueIdentifier);
    Task<Result> ClearProfileData(std::string uniqueIdentifier);

private:
    using Records = DataContainer::Records;
    using Definition = Configuration::DataContainerDefinition;

    std::shared_ptr<DataContainer> CreateDataContainer(const Definition& definition) const;
    void CreateContainer();
    Records GetContainerProperties() const;
    Result CheckSaving() const;  ///< a failure when it is not allowed now

    Task<Result> LoadProperties();
    std::shared_ptr<DataContainer> CreateEarlierContainer(const Definition& definition) const;
    struct EarlierData {
        Records records;
        bool isSameData = false;  ///< the texts that the present definition can't read are these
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
    const std::string profileIdentifier;
    const std::shared_ptr<Properties> properties;
    const std::shared_ptr<const DataContainerEvents> events;
    std::shared_ptr<DataContainer> container;  ///< from the first initialisation on
    ScopedConnection dataUpdated, propertyDataUpdated;
    bool isInitializing = false;
    bool isLoadingProperties = false;
    bool isSettingProperties = false;
    bool isDataCorrupted = false;
    bool isFallbackProvider = false;
};

}  // namespace Veltrane::Data
