#pragma once

#include <functional>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/Task.h"
#include "sdk/data/DataConfigNode.h"
#include "sdk/data/DataOperationResult.h"
#include "sdk/data/Formatters.h"

namespace Veltrane::Data {

class IDataProvider;

/// A task that has already ended with this result.
inline Task<DataOperationResult> FinishedTask(DataOperationResult result) { co_return result; }

/// Two providers with different versions of the same data.
struct ConflictingDataProviders {
    std::shared_ptr<IDataProvider> CurrentDataProvider;
    std::shared_ptr<IDataProvider> AlternativeDataProvider;
};

/// Call one of these functions to end a conflict.
struct ConflictActions {
    std::function<void()> useCurrent, useAlternative, resolutionFailed;
};

struct ProfileEmptiness {
    bool succeeded;
    bool isEmpty;
};

/// Reads and writes the texts of a container in a storage, for example on the device. The container and the
/// provider exchange the texts through a formatter. DataContainer creates the provider from the class name in
/// the configuration, and initializes it. Call all methods on the main thread.
class IDataProvider {
public:
    using Result = DataOperationResult;
    virtual ~IDataProvider() = default;

    // Signals of providers that keep a second copy of the data, for example in a cloud
    Signal<> DataUpdated;  ///< raised when the container has to load all data again
    /// Raised when the container has to load one property again. Passes the property's key.
    Signal<const std::string&> PropertyDataUpdated;
    Signal<> WillCheckDataConflict;
    /// Raised at the end of each check. If there is a conflict, DataUpdateConflict is raised before.
    Signal<> DataConflictChecked;
    /// Raised when there are two different versions of the data. Passes both versions, by profile identifier,
    /// and the functions that end the conflict.
    Signal<const OrderedMap<std::string, ConflictingDataProviders>&, const ConflictActions&>
        DataUpdateConflict;
    /// Passes whether the SDK has to be restarted, and an error message, which is empty after a success.
    Signal<bool, const std::string&> DataConflictResolutionFinished;

    std::string DataIdentifier;
    std::string ProfileIdentifier;
    Data::SerializationFormat SerializationFormat = Data::SerializationFormat::Binary;

    virtual bool IsInitialized() const = 0;
    virtual bool IsAvailable() const = 0;
    virtual std::shared_ptr<IFormatter> FormatterObject() const = 0;
    virtual void SetFormatterObject(std::shared_ptr<IFormatter> formatter) = 0;

    virtual Task<Result> Initialize(bool readOnly) = 0;
    virtual void Deinitialize() = 0;
    virtual Task<ProfileEmptiness> IsProfileEmpty(std::string profileIdentifier) = 0;
    virtual Task<Result> DeleteProfileData(std::string profileIdentifier) = 0;
    virtual void LoadAll() = 0;  ///< loads all texts into the formatter
    virtual void Load(const std::string& key) = 0;
    virtual Task<Result> CanSave() = 0;
    virtual Task<Result> SaveAll() = 0;
    virtual Task<Result> SaveProperties(std::vector<std::string> keys) = 0;
    virtual Task<Result> DeleteAll() = 0;
};

/// Base class for providers that use a key-value store of texts. The store doesn't have to list its keys: the
/// provider keeps a list of its own keys as an entry of the store, one for each profile.
class DictionaryDataProvider : public IDataProvider {
public:
    static constexpr std::string_view ProfileStringSeparator = "#";

    bool IsInitialized() const override { return isInitialized; }
    std::shared_ptr<IFormatter> FormatterObject() const override { return formatterObject; }
    void SetFormatterObject(std::shared_ptr<IFormatter> formatter) override;

    Task<Result> Initialize(bool readOnly) override;
    void Deinitialize() override { isInitialized = false; }
    Task<ProfileEmptiness> IsProfileEmpty(std::string profileIdentifier) override;
    Task<Result> DeleteProfileData(std::string profileIdentifier) override;
    void LoadAll() override;
    void Load(const std::string& key) override;
    Task<Result> SaveAll() override;
    Task<Result> SaveProperties(std::vector<std::string> keys) override;
    Task<Result> DeleteAll() override;

protected:
    virtual std::string GetString(const std::string& key) const = 0;  ///< empty if there is no such key
    virtual void SetString(const std::string& key, const std::string& value) = 0;
    virtual void DeleteKey(const std::string& key) = 0;
    virtual Task<Result> Persist() = 0;  ///< writes all changes to the disk

private:
    using Keys = std::set<std::string>;

    static std::string ProfileKey(std::string_view profileIdentifier, std::string_view key);
    std::string KeyListKey(std::string_view profileIdentifier) const;
    Keys ReadKeys(std::string_view profileIdentifier) const;
    void WriteKeys(const Keys& keys);

    std::shared_ptr<IFormatter> formatterObject;
    IDictionaryProviderFormatter* formatter = nullptr;
    bool isInitialized = false;
};

/// Keeps save data in the device's key-value store.
class PlayerPrefsDataProvider : public DictionaryDataProvider {
public:
    bool IsAvailable() const override { return true; }
    /// Fails if the device's storage can't be read. Otherwise the player would start with empty data, as if
    /// he were new.
    Task<Result> Initialize(bool readOnly) override;
    Task<Result> CanSave() override;

protected:
    std::string GetString(const std::string& key) const override;
    void SetString(const std::string& key, const std::string& value) override;
    void DeleteKey(const std::string& key) override;
    Task<Result> Persist() override;
};

}  // namespace Veltrane::Data
