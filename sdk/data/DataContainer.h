#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "sdk/data/DataConfigNode.h"
#include "sdk/data/DataProvider.h"
#include "sdk/data/DataSerializers.h"
#include "sdk/data/PropertyData.h"
#include "sdk/log/Log.h"

namespace Veltrane::Data {

class DataContainer;

/// Read access to a container's data. Used to compare the two versions in a conflict.
class IReadonlyDataContainer {
public:
    virtual ~IReadonlyDataContainer() = default;
    virtual bool IsInitialized() const = 0;
    virtual Task<DataOperationResult> InitializeReadOnly() = 0;

    /// Returns the default value, and logs an error, if there is no such property.
    template <class T>
    T GetPropertyValue(std::string_view key, T defaultValue = T()) {
        if (auto record = TryLoad(std::string(key))) return record->Property->UntypedValue().As<T>();
        Log::ErrorFormat("Property not found: {0}", key);
        return defaultValue;
    }
    virtual PropertyRecord TryLoad(const std::string& key) = 0;
};

struct ConflictingDataContainers {
    std::shared_ptr<DataContainer> CurrentDataContainer;
    std::shared_ptr<DataContainer> AlternativeDataContainer;
};
using ContainerConflicts = OrderedMap<std::string, ConflictingDataContainers>;  ///< by profile identifier

/// Loads and saves properties: converts them to texts for its data provider, and back. The derived classes
/// store them in different forms. Used by DataContainerController.
class DataContainer : public IReadonlyDataContainer, public std::enable_shared_from_this<DataContainer> {
public:
    using Result = DataOperationResult;
    using Records = OrderedMap<std::string, PropertyRecord>;
    struct Loaded {
        bool succeeded;
        Records records;
    };
    /// Called when a stored text can't be read. `report` logs the error and writes a copy of the text to a
    /// file; the handler may also call it later, or not at all. Without a handler, `report` is called at
    /// once.
    using ErrorHandler = std::function<void(std::function<void()> report)>;

    /// If true, values are serialized on another thread, provided that the serializer supports it. Immediate
    /// saves always serialize on the calling thread.
    bool SerializeOnThread = false;
    Signal<const ContainerConflicts&, const ConflictActions&> DataConflict;

    void SetupProvider(std::string_view uniqueDataIdentifier, std::string_view profileIdentifier,
                       const Configuration::DataContainerDefinition& definition);
    virtual void SetupProvider(std::shared_ptr<IDataProvider> instance, std::string_view formatterTypeName,
                               std::string_view dataSerializerTypeName);

    IDataProvider* Provider() const { return provider.get(); }  ///< null if SetupProvider() failed
    bool IsInitialized() const override { return provider && provider->IsInitialized(); }
    bool IsAvailable() const { return provider && provider->IsAvailable(); }
    Task<Result> Initialize(bool readOnly = false) { return provider->Initialize(readOnly); }
    Task<Result> InitializeReadOnly() override { return Initialize(true); }

    /// The stored texts by key, as last loaded or saved. Null if the formatter isn't an
    /// IDictionaryProviderFormatter.
    const TextMap* StoredTexts() const;
    void DumpStoredTexts() const;  ///< writes the stored texts to a file

    virtual Loaded TryLoadAll(const ErrorHandler& handler) = 0;
    /// Saves the records, and removes all other properties from the container.
    virtual Task<Result> SaveAll(Records records, bool forceSynchronousSerialization) = 0;
    virtual Task<Result> SaveProperties(Records records, bool forceSynchronousSerialization) = 0;
    virtual Task<Result> DeleteAll() { return provider->DeleteAll(); }
    virtual Task<Result> DeleteProfileData(std::string profileIdentifier) {
        return provider->DeleteProfileData(std::move(profileIdentifier));
    }

protected:
    /// Serializes on another thread if SerializeOnThread is set. The task fails with the serializer's
    /// exception.
    Task<std::string> Serialize(const Type& type, const void* value, bool forceSynchronous);
    std::string SerializeNow(const Type& type, const void* value) const {
        return dataSerializer->Serialize(type, value);
    }
    /// Reads `text` into `target`, then calls `check`, which throws if the result isn't acceptable. Returns
    /// false if the text is empty, can't be read or isn't accepted.
    bool TryDeserialize(const Type& type, void* target, const std::string& text, const ErrorHandler& handler,
                        const std::function<void()>& check);
    /// Throws if the record has no value.
    static void CheckRecord(const std::string& key, const PropertyRecord& record);
    /// A key must not contain ';', because this character separates the keys in the provider's list of keys.
    static bool IsStorableKey(std::string_view key) { return key.find(';') == std::string_view::npos; }

    Configuration::DataContainerDefinition containerDefinition;

private:
    void SignalSerializationError(const std::string& error, const std::string& text) const;
    void DumpInvalidData(const std::string& text) const;
    void OnDataUpdateConflict(const OrderedMap<std::string, ConflictingDataProviders>& providers,
                              const ConflictActions& actions);
    std::shared_ptr<DataContainer> CreateDataContainer(std::shared_ptr<IDataProvider> sibling) const;

    std::shared_ptr<IDataProvider> provider;
    std::shared_ptr<Serialization::IDataSerializer> dataSerializer;
    ScopedConnection conflicts;
};

}  // namespace Veltrane::Data
