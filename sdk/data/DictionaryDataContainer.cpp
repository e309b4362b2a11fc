#include "sdk/data/DictionaryDataContainer.h"

#include "platform/core/TypeRegistry.h"
#include "sdk/json/Exceptions.h"

namespace Veltrane::Data {

void DictionaryDataContainer::SetupProvider(std::shared_ptr<IDataProvider> instance,
                                            std::string_view formatterTypeName,
                                            std::string_view dataSerializerTypeName) {
    DataContainer::SetupProvider(std::move(instance), formatterTypeName, dataSerializerTypeName);
    if (!Provider()) return;
    containerFormatter = dynamic_cast<IDictionaryContainerFormatter*>(Provider()->FormatterObject().get());
    if (containerFormatter) return;
    Exceptions::Throw(ArgumentError(Format(
        "Invalid Formatter type '{0}'. Formatter is required to implement IDictionaryFormatter interface. "
        "Possible invalid remote config manipulation.",
        formatterTypeName)));
}

PropertyRecord DictionaryDataContainer::Read(const std::string& key, const std::string& text,
                                             const ErrorHandler& handler) {
    auto record = std::make_shared<PropertyData>();
    auto isRead = TryDeserialize(TypeOf<PropertyData>(), record.get(), text, handler,
                                 [&] { CheckRecord(key, record); });
    return isRead ? record : nullptr;
}

DataContainer::Loaded DictionaryDataContainer::TryLoadAll(const ErrorHandler& handler) {
    Provider()->LoadAll();
    Loaded loaded{true, {}};
    for (auto [key, text] : containerFormatter->PullAllData()) {
        if (text.empty() && containerDefinition.ignoreEmptyPropertiesWhenLoading) continue;
        auto record = Read(key, text, handler);
        if (!record) loaded.succeeded = false;
        loaded.records.AddNew(key, std::move(record));
    }
    return loaded;
}

PropertyRecord DictionaryDataContainer::TryLoad(const std::string& key) {
    Provider()->Load(key);
    auto text = containerFormatter->PullAllData().Find(key);
    return text ? Read(key, *text, nullptr) : nullptr;
}

/// Leaves out properties whose key can't be stored, so that the others can still be saved.
DataOperationResult DictionaryDataContainer::SerializeRecords(const Records& records, TextMap& texts) const {
    for (auto [key, record] : records) {
        if (key.empty() || !IsStorableKey(key)) {
            Log::ErrorFormat("Property '{0}' is not saved: its key is empty or holds a ';'.", key);
            continue;
        }
        try {
            texts.AddNew(key, SerializeNow(TypeOf<PropertyData>(), record.get()));
        } catch (const std::exception& error) {
            Log::ErrorFormat("Unable to serialize property '{0}'. Data save will fail.", key);
            return Result::Failure(DataErrorCodes::SerializationError, error.what());
        }
    }
    return Result::Success();
}

Task<DataOperationResult> DictionaryDataContainer::SaveAll(Records records, bool) {
    TextMap texts;
    auto result = SerializeRecords(records, texts);
    if (!result.IsSuccess()) return FinishedTask(result);
    containerFormatter->PushAllData(std::move(texts));
    return Provider()->SaveAll();
}

Task<DataOperationResult> DictionaryDataContainer::SaveProperties(Records records, bool) {
    TextMap texts;
    auto result = SerializeRecords(records, texts);
    if (!result.IsSuccess()) return FinishedTask(result);
    if (texts.empty() && !records.empty())
        return FinishedTask(Result::Failure(DataErrorCodes::CannotSaveData));
    std::vector<std::string> keys;
    for (auto [key, text] : texts) {
        keys.push_back(key);
        containerFormatter->PushData(key, std::move(text));
    }
    return Provider()->SaveProperties(std::move(keys));
}

void RegisterDictionaryDataContainer(TypeRegistry& types) {
    types.Add<DictionaryDataContainer, DataContainer>("Veltrane.Data.DictionaryDataContainer");
}

}  // namespace Veltrane::Data
