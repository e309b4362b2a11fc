#include "sdk/data/StringSerializedDataContainer.h"

#include "platform/core/TypeRegistry.h"
#include "sdk/json/Exceptions.h"

namespace Veltrane::Data {

void StringSerializedDataContainer::SetupProvider(std::shared_ptr<IDataProvider> instance,
                                                  std::string_view formatterTypeName,
                                                  std::string_view dataSerializerTypeName) {
    DataContainer::SetupProvider(std::move(instance), formatterTypeName, dataSerializerTypeName);
    if (!Provider()) return;
    formatter = dynamic_cast<IStringContainerFormatter*>(Provider()->FormatterObject().get());
    if (formatter) return;
    Exceptions::Throw(ArgumentError(
        Format("Invalid Formatter type '{0}'. Possible invalid config manipulation.", formatterTypeName)));
}

// Loading properties

DataContainer::Loaded StringSerializedDataContainer::TryLoadAll(const ErrorHandler& handler) {
    Provider()->LoadAll();
    cache.clear();
    for (auto& [tag, text] : formatter->PullData(Provider()->DataIdentifier)) {
        if (text.empty()) continue;
        Records group;
        auto check = [&group] {
            for (auto [key, record] : group) CheckRecord(key, record);
        };
        if (!TryDeserialize(TypeOf<Records>(), &group, text, handler, check)) return {false, cache};
        for (auto [key, record] : group) {
            record->LoadingTag = tag;
            cache[key] = record;
        }
    }
    return {true, cache};
}

PropertyRecord StringSerializedDataContainer::TryLoad(const std::string& key) {
    if (cache.empty() && !TryLoadAll(nullptr).succeeded) return nullptr;
    auto found = cache.Find(key);
    return found ? *found : nullptr;
}

// Saving. The new values go to the cache first, and each write includes the whole cache. So each write
// contains everything that earlier writes had.

Task<DataOperationResult> StringSerializedDataContainer::SaveAll(Records records,
                                                                 bool forceSynchronousSerialization) {
    cache = std::move(records);
    return Write("SaveAll", forceSynchronousSerialization);
}

Task<DataOperationResult> StringSerializedDataContainer::SaveProperties(Records records,
                                                                        bool forceSynchronousSerialization) {
    if (cache.empty() && !TryLoadAll(nullptr).succeeded) {
        return FinishedTask(Result::Failure(DataErrorCodes::CannotSaveData, "What is stored can't be read."));
    }
    for (auto [key, record] : records) cache[key] = record;
    return Write(records.size() == 1 ? "SaveProperty" : "SaveProperties", forceSynchronousSerialization);
}

/// Groups the properties by their tags. If a tag contains ';', its properties are saved without a tag: tags
/// are part of the keys in the store, and ';' separates the keys in the list of keys.
OrderedMap<std::string, DataContainer::Records> StringSerializedDataContainer::GroupByTags() const {
    OrderedMap<std::string, Records> groups;
    for (auto [key, record] : cache) {
        auto tag = record->Tag();
        if (!IsStorableKey(tag)) {
            Log::ErrorFormat("Property '{0}' is saved without its tag '{1}', which holds a ';'.", key, tag);
            tag.clear();
        }
        groups[tag].AddNew(key, record);
    }
    return groups;
}

Task<DataOperationResult> StringSerializedDataContainer::Write(std::string_view operation,
                                                               bool forceSynchronousSerialization) {
    auto self = shared_from_this();
    auto number = order.Begin();
    std::vector<std::pair<std::string, Task<std::string>>> texts;
    for (auto [tag, records] : GroupByTags()) {
        texts.emplace_back(tag, Serialize(TypeOf<Records>(), &records, forceSynchronousSerialization));
    }
    std::vector<TagGroup> groups;
    std::string errors;
    for (auto& [tag, task] : texts) {
        try {
            auto text = co_await task;
            groups.push_back({tag, std::move(text)});
        } catch (const TaskCancelled&) {
            throw;
        } catch (const std::exception& error) {
            Log::ErrorFormat("StringSerializedDataContainer failed to serialize properties for tag '{0}'.",
                             tag);
            errors += Format("Failed serialization for tag: '{0}' with error: {1}\n", tag, error.what());
        }
    }
    if (!errors.empty()) {
        Log::ErrorFormat("StringSerializedDataContainer {0} failed to serialize data.", operation);
        co_return Result::Failure(DataErrorCodes::SerializationError, errors);
    }
    if (order.IsOvertaken(number)) {
        auto newer = co_await order.Newest();
        co_return newer;
    }
    formatter->PushData(groups, Provider()->DataIdentifier);
    auto result = co_await order.Write(number, Provider()->SaveAll());
    co_return result;
}

// Deleting the stored data

void StringSerializedDataContainer::Forget() {
    order.Clear();
    cache.clear();
}

Task<DataOperationResult> StringSerializedDataContainer::DeleteAll() {
    Forget();
    return DataContainer::DeleteAll();
}

Task<DataOperationResult> StringSerializedDataContainer::DeleteProfileData(std::string profileIdentifier) {
    if (profileIdentifier == Provider()->ProfileIdentifier) Forget();
    return DataContainer::DeleteProfileData(std::move(profileIdentifier));
}

void RegisterStringSerializedDataContainer(TypeRegistry& types) {
    types.Add<StringSerializedDataContainer, DataContainer>("Veltrane.Data.StringSerializedDataContainer");
}

}  // namespace Veltrane::Data
