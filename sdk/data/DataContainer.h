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

/// What a conflict shows of its two versions.
class IReadonlyDataContainer {
public:
    virtual ~IReadonlyDataContainer() = default;
    virtual bool IsInitialized() const = 0;
    virtual Task<DataOperationResult> InitializeReadOnly() = 0;

    /// The default value, and a logged error, when there is no such property.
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

/// Turns properties into stored texts and back, in one form. A container controller drives it.
class DataContainer : public IReadonlyDataContainer, public std::enable_shared_from_this<DataContainer> {
public:
    using Result = DataOperationResult;
    using Records = OrderedMap<std::string, PropertyRecord>;
    struct Loaded {
        bool succeeded;
        Records records;
    };
    /// Gets a call that reports an unreadable text, with a copy of it for whoever wants to save it. Absent:
    /// it is reported at once.
    using ErrorHandler = std::function<void(std::function<void()> report)>;

    bool SerializeOnThread = false;  ///< where the serializer can and the caller doesn't need it at once
    Signal<const ContainerConflicts&, const ConflictActions&> DataConflict;

    void SetupProvider(std::string_view uniqueDataIdentifier, std::string_view profileIdentifier,
                       const Configuration::DataContainerDefinition& definition);
    virtual void SetupProvider(std::shared_ptr<IDataProvider> instance, std::string_view formatterTypeName,
                               std::string_view dataSerializerTypeName);

    IDataProvider* Provider() const { return provider.get(); }  ///< none when the set-up failed
    bool IsInitialized() const override { return provider && provider->IsInitialized(); }
    bool IsAvailable() const { return provider && provider->IsAvailable(); }
    Task<Result> Initialize(bool readOnly = false) { return provider->Initialize(readOnly); }
    Task<Result> InitializeReadOnly() override { return Initialize(true); }

    /// As they were loaded or saved last, where the formatter shows them.
    const TextMap* StoredTexts() const;
    void DumpStoredTexts() const;  ///< to a file, before they are replaced

    virtual Loaded TryLoadAll(const ErrorHandler& handler) = 0;
    /// The records are all that the container has from now on.
    virtual Task<Result> SaveAll(Records records, bool forceSynchronousSerialization) = 0;
    virtual Task<Result> SaveProperties(Records records, bool forceSynchronousSerialization) = 0;
    virtual Task<Result> DeleteAll() { return provider->DeleteAll(); }
    virtual Task<Result> DeleteProfileData(std::string profileIdentifier) {
        return provider->DeleteProfileData(std::move(profileIdentifier));
    }

protected:
    /// Fails with what the serializer throws.
    Task<std::string> Serialize(const Type& type, const void* value, bool forceSynchronous);
    std::string SerializeNow(const Type& type, const void* value) const {
        return dataSerializer->Serialize(type, value);
    }
    /// Checks after the reading throw for what must not pass.
    bool TryDeserialize(const Type& type, void* target, const std::string& text, const ErrorHandler& handler,
                        const std::function<void()>& check);
    static void CheckRecord(const std::string& key, const PropertyRecord& record);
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
