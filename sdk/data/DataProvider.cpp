#include "sdk/data/DataProvider.h"

#include "platform/core/TypeOf.h"
#include "platform/core/TypeRegistry.h"
#include "platform/storage/Storage.h"
#include "sdk/json/Exceptions.h"
#include "sdk/log/Log.h"

namespace Veltrane::Data {
namespace {

constexpr char KeySeparator = ';';

}  // namespace

void DictionaryDataProvider::SetFormatterObject(std::shared_ptr<IFormatter> object) {
    auto found = dynamic_cast<IDictionaryProviderFormatter*>(object.get());
    if (!found) {
        Exceptions::Throw(ArgumentError(
            "Invalid formatter type. Formatter has to implement IDictionaryProviderFormatter interface"));
        return;
    }
    formatterObject = std::move(object);
    formatter = found;
}

Task<DataOperationResult> DictionaryDataProvider::Initialize(bool) {
    Log::InfoFormat("Initialize Dictionary Data Provider with identifier '{0}' and profile '{1}'",
                    DataIdentifier, ProfileIdentifier);
    isInitialized = true;
    co_return Result::Success();
}

// Keys of the entries in the store. The list is read from the store each time, and not kept in memory: other
// code can delete everything in the store, for example by Storage::DeleteAll().

std::string DictionaryDataProvider::ProfileKey(std::string_view profileIdentifier, std::string_view key) {
    if (profileIdentifier.empty()) return std::string(key);
    return std::string(profileIdentifier).append(ProfileStringSeparator).append(key);
}

std::string DictionaryDataProvider::KeyListKey(std::string_view profileIdentifier) const {
    return ProfileKey(profileIdentifier, "dict_formatter_meta_" + DataIdentifier);
}

DictionaryDataProvider::Keys DictionaryDataProvider::ReadKeys(std::string_view profileIdentifier) const {
    Keys found;
    auto list = GetString(KeyListKey(profileIdentifier));
    for (size_t begin = 0; begin < list.size();) {
        auto end = std::min(list.find(KeySeparator, begin), list.size());
        if (end > begin) found.insert(list.substr(begin, end - begin));
        begin = end + 1;
    }
    return found;
}

void DictionaryDataProvider::WriteKeys(const Keys& keys) {
    std::string list;
    for (auto& key : keys) {
        if (!list.empty()) list += KeySeparator;
        list += key;
    }
    auto place = KeyListKey(ProfileIdentifier);
    list.empty() ? DeleteKey(place) : SetString(place, list);
}

// Loading texts from the store into the formatter

void DictionaryDataProvider::LoadAll() {
    TextMap data;
    for (auto& key : ReadKeys(ProfileIdentifier))
        data.AddNew(key, GetString(ProfileKey(ProfileIdentifier, key)));
    formatter->SetLoadedData(std::move(data));
}

void DictionaryDataProvider::Load(const std::string& key) {
    formatter->SetData(key, GetString(ProfileKey(ProfileIdentifier, key)));
}

// Saving. All changes are made in memory, and then Persist() writes them to the disk at once.

Task<DataOperationResult> DictionaryDataProvider::SaveAll() {
    auto keys = ReadKeys(ProfileIdentifier);
    for (auto [key, value] : formatter->GetAllData()) {
        SetString(ProfileKey(ProfileIdentifier, key), value);
        keys.insert(key);
    }
    for (auto& key : std::exchange(formatter->KeysToRemove, {})) {
        DeleteKey(ProfileKey(ProfileIdentifier, key));
        keys.erase(key);
    }
    WriteKeys(keys);
    return Persist();
}

Task<DataOperationResult> DictionaryDataProvider::SaveProperties(std::vector<std::string> selected) {
    auto keys = ReadKeys(ProfileIdentifier);
    for (auto& key : selected) {
        auto value = formatter->GetAllData().Find(key);
        if (!value) continue;
        SetString(ProfileKey(ProfileIdentifier, key), *value);
        keys.insert(key);
    }
    WriteKeys(keys);
    return Persist();
}

Task<DataOperationResult> DictionaryDataProvider::DeleteAll() {
    for (auto& key : ReadKeys(ProfileIdentifier)) DeleteKey(ProfileKey(ProfileIdentifier, key));
    WriteKeys({});
    formatter->SetLoadedData({});
    formatter->KeysToRemove.clear();
    return Persist();
}

// Checking and deleting the data of a profile

Task<ProfileEmptiness> DictionaryDataProvider::IsProfileEmpty(std::string profileIdentifier) {
    co_return ProfileEmptiness{true, GetString(KeyListKey(profileIdentifier)).empty()};
}

Task<DataOperationResult> DictionaryDataProvider::DeleteProfileData(std::string profileIdentifier) {
    if (profileIdentifier == ProfileIdentifier) return DeleteAll();
    for (auto& key : ReadKeys(profileIdentifier)) DeleteKey(ProfileKey(profileIdentifier, key));
    DeleteKey(KeyListKey(profileIdentifier));
    return Persist();
}

// PlayerPrefsDataProvider: uses the device's storage

Task<DataOperationResult> PlayerPrefsDataProvider::Initialize(bool readOnly) {
    if (Storage::Current().CouldBeRead()) return DictionaryDataProvider::Initialize(readOnly);
    return FinishedTask(
        Result::Failure(DataErrorCodes::InitializationFailed, "The device's storage can't be read."));
}

Task<DataOperationResult> PlayerPrefsDataProvider::CanSave() { co_return Result::Success(); }

std::string PlayerPrefsDataProvider::GetString(const std::string& key) const {
    return Storage::Current().GetString(key);
}
void PlayerPrefsDataProvider::SetString(const std::string& key, const std::string& value) {
    Storage::Current().SetString(key, value);
}
void PlayerPrefsDataProvider::DeleteKey(const std::string& key) { Storage::Current().Delete(key); }

Task<DataOperationResult> PlayerPrefsDataProvider::Persist() {
    if (Storage::Current().Save()) co_return Result::Success();
    co_return Result::Failure(DataErrorCodes::CannotSaveData, "The device's storage can't be written.");
}

void RegisterDataProvider(TypeRegistry& types) {
    types.AddInterface<IDataProvider>("Veltrane.Data.IDataProvider");
    types.Add<PlayerPrefsDataProvider, IDataProvider>("Veltrane.Data.PlayerPrefsDataProvider");
}

}  // namespace Veltrane::Data
