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

/// For what was done at once.
inline Task<DataOperationResult> Ended(DataOperationResult result) { co_return result; }

/// The same data in two versions.
struct ConflictingDataProviders {
    std::shared_ptr<IDataProvider> CurrentDataProvider;
    std::shared_ptr<IDataProvider> AlternativeDataProvider;
};

/// One of these ends a conflict.
struct ConflictActions {
    std::function<void()> useCurrent, useAlternative, resolutionFailed;
};

struct ProfileEmptiness {
    bool succeeded;
    bool isEmpty;
};

/// Moves a formatter's texts to and from where they are kept. Made by its type's name, then given its
/// identifiers and its formatter, then initialised. Main thread only.
class IDataProvider {
public:
    using Result = DataOperationResult;
    virtual ~IDataProvider() = default;

    // For providers that keep a second copy somewhere else
    Signal<> DataUpdated;
    Signal<const std::string&> PropertyDataUpdated;  ///< the property's key
    Signal<> WillCheckDataConflict;
    Signal<> DataConflictChecked;
    /// By profile identifier.
    Signal<const OrderedMap<std::string, ConflictingDataProviders>&, const ConflictActions&>
        DataUpdateConflict;
    Signal<bool, const std::string&>
        DataConflictResolutionFinished;  ///< whether the SDK must restart; an error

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
    virtual void LoadAll() = 0;
    virtual void Load(const std::string& key) = 0;
    virtual Task<Result> CanSave() = 0;
    virtual Task<Result> SaveAll() = 0;
    virtual Task<Result> SaveProperties(std::vector<std::string> keys) = 0;
    virtual Task<Result> DeleteAll() = 0;
};

/// A provider over any store of texts. The store need not be able to list its keys: the container's own are
/// kept in an entry beside them, apart for each profile.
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
    virtual std::string GetString(const std::string& key) const = 0;  ///< empty when there is none
    virtual void SetString(const std::string& key, const std::string& value) = 0;
    virtual void DeleteKey(const std::string& key) = 0;
    virtual Task<Result> Persist() = 0;  ///< once the changes are made

private:
    using Keys = std::set<std::string>;

    static std::string ProfileKey(std::string_view profileIdentifier, std::string_view key);
    std::string KeyListKey(std::string_view profileIdentifier) const;
    Keys ReadKeys(std::string_view profileIdentifier) const;
    void WriteKeys();
    Keys& OwnKeys();
    void WriteEntry(const std::string& key, const std::string& value);
    void RemoveUnusedKeys();

    std::shared_ptr<IFormatter> formatterObject;
    IDictionaryProviderFormatter* formatter = nullptr;
    std::optional<Keys> keys;  ///< of the own profile, read when they are first needed
    bool areKeysDirty = false;
    bool isInitialized = false;
};

/// Keeps save data in the device's key-value store.
class PlayerPrefsDataProvider : public DictionaryDataProvider {
public:
    bool IsAvailable() const override { return true; }
    /// Fails when the device keeps something that can't be read now, so that nobody takes it for a new
    /// player's.
    Task<Result> Initialize(bool readOnly) override;
    Task<Result> CanSave() override;

protected:
    std::string GetString(const std::string& key) const override;
    void SetString(const std::string& key, const std::string& value) override;
    void DeleteKey(const std::string& key) override;
    Task<Result> Persist() override;
};

}  // namespace Veltrane::Data
