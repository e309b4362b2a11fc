#include "sdk/data/DataContainerController.h"

#include "platform/core/TypeRegistry.h"
#include "sdk/data/CreateNamed.h"
#include "sdk/data/DataContainerUtility.h"
#include "sdk/data/PropertiesLoadedCallback.h"
#include "sdk/json/Exceptions.h"

namespace Veltrane::Data {
namespace {

/// Sets a flag to true while this object exists.
class ScopedFlag {
public:
    explicit ScopedFlag(bool& flag) : flag(flag) { flag = true; }
    ~ScopedFlag() { flag = false; }
    ScopedFlag(const ScopedFlag&) = delete;

private:
    bool& flag;
};

class LoadedContainer : public IDataContainerController {
public:
    LoadedContainer(DataContainerController& controller, Properties& properties)
        : controller(controller), properties(properties) {}

    Task<DataOperationResult> SaveProperty(std::string propertyKey) override {
        auto record = properties.GetPropertyData(propertyKey);
        if (!record) co_return DataOperationResult::Failure(DataErrorCodes::PropertyNotFound);
        std::vector<PropertyRecord> only(1, record);
        // Save immediately, because the initialization of the container waits for the result.
        auto result = co_await controller.SaveProperties(only, true);
        if (!result.IsSuccess()) {
            Log::ErrorFormat("Failed to save property. Error: '{0}'. Error Details: '{1}'",
                             result.ErrorCode(), result.ErrorDetails());
        }
        co_return result;
    }

protected:
    ContainerKey Key() const override { return ContainerKey(controller.Key()); }
    Properties& Registry() override { return properties; }

private:
    DataContainerController& controller;
    Properties& properties;
};

Task<ProfileEmptiness> EmptyProfile() { co_return ProfileEmptiness{true, true}; }

}  // namespace

DataContainerController::DataContainerController(Configuration::ContainerConfiguration configuration,
                                                 History history, std::string profileIdentifier,
                                                 std::shared_ptr<Properties> properties,
                                                 std::shared_ptr<const DataContainerEvents> events)
    : configuration(std::move(configuration)),
      history(std::move(history)),
      profileIdentifier(std::move(profileIdentifier)),
      properties(std::move(properties)),
      events(std::move(events)) {}

bool DataContainerController::IsInitialized() const {
    return container && !isDataCorrupted && !isLoadingProperties && container->IsInitialized();
}

// Creating, initializing and deinitializing the container

/// Returns null if the definition doesn't name a formatter.
std::shared_ptr<DataContainer> DataContainerController::CreateDataContainer(
    const Definition& definition) const {
    if (definition.formatterTypeName.empty()) {
        Log::Error(
            "Invalid formatter type. Check Data Config's Data Storing Config and Storing Config History of "
            "each provider.");
        return nullptr;
    }
    auto created = DataContainerUtility::CreateDataContainer(definition.formatterTypeName);
    if (created) created->SetupProvider(configuration->uniqueDataIdentifier, profileIdentifier, definition);
    return created;
}

void DataContainerController::CreateContainer() {
    auto definition = CurrentDefinition();
    container = CreateDataContainer(definition);
    if (!container || !container->IsAvailable()) {
        Definition standard;
        standard.providerTypeName = "Veltrane.Data.PlayerPrefsDataProvider";
        standard.formatterTypeName = "Veltrane.Data.StringContainerToDictionaryProviderFormatter";
        container = CreateDataContainer(standard);
        isFallbackProvider = true;
        Log::ErrorFormat(
            "Data provider '{0}' is unavailable. Data dataContainerKey '{1}' will use default data "
            "dataContainerKey",
            definition.providerTypeName, Key());
    }
    container->SerializeOnThread = configuration->serializeOnThread;
    events->ContainerCreated.RaiseLogged(events->ListenerError, Key(), *container);
}

Task<DataOperationResult> DataContainerController::Initialize() {
    auto self = shared_from_this();
    if (isInitializing || IsInitialized()) {
        co_return Result::Failure(DataErrorCodes::CannotSaveData,
                                  "Data Container is already initialized or initialization is in progress.");
    }
    Log::InfoFormat("Initialize Data Container Controller for Data Container '{0}'", Key());
    auto result = Result::Success();
    {
        ScopedFlag initializing(isInitializing);
        if (!container) CreateContainer();
        result = co_await container->Initialize();
    }
    auto loaded = co_await LoadProperties();  // even if Initialize() has failed, some data may be readable
    if (!loaded.IsSuccess()) result = loaded;
    auto provider = dynamic_cast<IDataContainerControllerPropertiesLoadedCallback*>(container->Provider());
    if (result.IsSuccess() && provider) {
        LoadedContainer loadedContainer(*this, *properties);
        result = co_await provider->OnPropertiesLoaded(loadedContainer);
    }
    if (result.IsSuccess()) {
        auto& source = *container->Provider();
        dataUpdated = source.DataUpdated.Add(this, &DataContainerController::OnDataUpdated);
        propertyDataUpdated =
            source.PropertyDataUpdated.Add(this, &DataContainerController::OnPropertyDataUpdated);
        Log::InfoFormat("Data container controller '{0}' initialization succeeded", Key());
        events->ContainerInitializationSucceeded.RaiseLogged(events->ListenerError, Key());
    } else {
        Log::InfoFormat("Data container controller '{0}' initialization failed", Key());
        events->ContainerInitializationFailed.RaiseLogged(events->ListenerError, Key());
    }
    co_return result;
}

void DataContainerController::Deinitialize() {
    if (isInitializing || !IsInitialized()) return;
    dataUpdated.Disconnect();
    propertyDataUpdated.Disconnect();
    container->Provider()->Deinitialize();
    // This container can't save anything until its next initialization. For properties that have moved here,
    // IsStored = false makes their earlier containers go on storing them.
    for (auto [key, record] : GetContainerProperties()) record->IsStored = false;
}

// Loading properties

Task<DataOperationResult> DataContainerController::LoadProperties() {
    ScopedFlag loading(isLoadingProperties);
    std::function<void()> reportError;
    auto loaded = container->TryLoadAll([&](auto report) { reportError = std::move(report); });
    if (!loaded.succeeded || loaded.records.empty()) {
        auto earlier = co_await LoadEarlierData();
        if (!earlier.records.empty()) {
            if (!loaded.succeeded && !earlier.isSameData) {
                if (reportError) reportError();
                container->DumpStoredTexts();
            }
            loaded = {true, std::move(earlier.records)};
            // Save the data as the current definition describes, so that the next start finds it there.
            co_await container->SaveAll(loaded.records, true);
        }
    }
    if (!loaded.succeeded) {
        if (reportError) reportError();
        auto error = "Unable to load data from container '" + Key() + "'. Marking container as corrupted.";
        MarkCorrupted(error);
        co_return Result::Failure(DataErrorCodes::InitializationFailed, error);
    }
    SetProperties(loaded.records);
    co_return Result::Success();
}

/// Creates the container as an earlier definition describes it. Returns null if that is no longer possible,
/// for example because the data provider's class was removed.
std::shared_ptr<DataContainer> DataContainerController::CreateEarlierContainer(
    const Definition& definition) const {
    std::shared_ptr<DataContainer> earlier;
    RunLogged([&] { earlier = CreateDataContainer(definition); },
              "An earlier form of save data can't be read: ");
    return earlier && earlier->Provider() ? earlier : nullptr;
}

/// Looks for data that was stored under earlier definitions of the container, the latest definition first.
/// Returns the first data that it finds.
Task<DataContainerController::EarlierData> DataContainerController::LoadEarlierData() const {
    EarlierData found;
    for (auto i = history.size(); i-- > 1 && found.records.empty();) {
        auto earlier = CreateEarlierContainer(history[i - 1]);
        if (!earlier) continue;
        auto result = co_await earlier->InitializeReadOnly();
        if (!result.IsSuccess()) continue;
        auto loaded = earlier->TryLoadAll([](auto&&) {});
        if (!loaded.succeeded) continue;
        auto texts = earlier->StoredTexts(), present = container->StoredTexts();
        found.records = std::move(loaded.records);
        found.isSameData = texts && present && *texts == *present;
    }
    co_return found;
}

/// Deletes the data that was stored under earlier definitions of the container. Otherwise the next start
/// would load this old data if it finds none under the present definition.
Task<> DataContainerController::DeleteEarlierData(std::optional<std::string> onlyProfile) {
    auto present = CurrentDefinition();
    for (size_t i = 0; i + 1 < history.size(); ++i) {
        auto isSamePlace = history[i].providerTypeName == present.providerTypeName &&
                           history[i].enableProfileSupport == present.enableProfileSupport;
        if (isSamePlace || (onlyProfile && !history[i].enableProfileSupport)) continue;
        auto earlier = CreateEarlierContainer(history[i]);
        if (!earlier) continue;
        auto start = co_await earlier->Initialize();
        if (!start.IsSuccess()) continue;
        auto deletion = onlyProfile ? earlier->DeleteProfileData(*onlyProfile) : earlier->DeleteAll();
        auto result = co_await deletion;
        if (result.IsSuccess()) continue;
        Log::ErrorFormat("Earlier data of container '{0}' can't be deleted: {1}", Key(), result);
    }
}

void DataContainerController::MarkCorrupted(const std::string& error) {
    isDataCorrupted = true;
    Log::Error(error);
    events->DataFormatError.RaiseLogged(events->ListenerError, Key());
}

void DataContainerController::SetProperties(const Records& records) {
    ScopedFlag setting(isSettingProperties);
    Log::Info([&] {
        auto text = "SetProperties in container '" + Key() + "':";
        for (auto [key, record] : records) text += "\n'" + key + "' : '" + record->Property->ToString() + "'";
        return text;
    });
    for (auto [key, record] : records) SetProperty(key, record);
}

void DataContainerController::SetProperty(const std::string& key, const PropertyRecord& record) {
    record->Key = key;
    record->LoadingDataContainerKey = Key();
    if (auto config = properties->TryGetPropertyConfig(key)) {
        auto& place = config->container->key;
        record->RequestDataContainerKey = place;
        if (place != Key()) {
            Log::InfoFormat(
                "Changing dataContainerKey for Property '{0}' from '{1}' to '{2}' based on change in "
                "config.",
                key, Key(), place);
        }
        UpdateFormat(*record, config->converters);
    }
    properties->SetPropertyData(record);
}

void DataContainerController::UpdateFormat(PropertyData& record,
                                           const std::vector<std::string>& converters) const {
    auto value = record.Property;
    for (size_t i = record.Version; i < converters.size(); ++i) {
        std::shared_ptr<ISmartProperty> converted;
        if (auto converter = CreateNamed<ISmartPropertyConverter>(converters[i])) {
            RunLogged([&] { converted = converter->ConvertSmartProperty(value); }, "Error in a converter: ");
        }
        if (!converted) {
            Log::ErrorFormat("Unable to create converter '{0}'. Data of property '{1}' will not be updated",
                             converters[i], record.Key);
            return;
        }
        value = std::move(converted);
    }
    if (record.Version >= converters.size()) return;
    record.Property = std::move(value);
    record.Version = static_cast<uint32_t>(converters.size());
}

void DataContainerController::OnDataUpdated() {
    auto loaded = container->TryLoadAll(nullptr);
    if (loaded.succeeded) return SetProperties(loaded.records);
    MarkCorrupted("Unable to load data from container '" + Key() +
                  "' on data update. Marking container as corrupted.");
}

void DataContainerController::OnPropertyDataUpdated(const std::string& propertyKey) {
    auto record = container->TryLoad(propertyKey);
    if (!record) {
        return MarkCorrupted("Unable to load data of property '" + propertyKey + "' from container '" +
                             Key() + "'. Marking container as corrupted.");
    }
    Log::InfoFormat("Set Property data '{0}' in Data Container '{1}'", propertyKey, Key());
    SetProperties({{propertyKey, record}});
}

// Saving properties

DataOperationResult DataContainerController::CheckSaving() const {
    auto refuse = [](std::string reason) { return Result::Failure(DataErrorCodes::CannotSaveData, reason); };
    auto text = "Trying to save properties of data container '" + Key() + "'. Saving is not possible ";
    if (isDataCorrupted) {
        text += "after data has been corrupted.";
        Log::Error(text);
        return refuse(text);
    }
    if (!IsInitialized()) {
        text = "Trying to save data container '" + Key() + "' before it is initialized.";
    } else if (isSettingProperties) {
        text += "while properties are being set up.";
    } else {
        return Result::Success();
    }
    Log::Warning(text);
    return refuse(text);
}

Task<DataOperationResult> DataContainerController::CanSave() {
    return container ? container->Provider()->CanSave() : FinishedTask(CheckSaving());
}

/// Returns the properties that a save of this container writes. Properties that have moved to another
/// container are included until the other container has stored them.
DataContainer::Records DataContainerController::GetContainerProperties() const {
    Records own;
    for (auto [key, record] : properties->All()) {
        if (record->IsToBeWrittenTo(Key())) own.AddNew(key, record);
    }
    return own;
}

Task<DataOperationResult> DataContainerController::SaveAllProperties(bool isImmediate) {
    auto self = shared_from_this();
    Log::InfoFormat("Saving data container '{0}'", Key());
    if (auto refusal = CheckSaving(); !refusal.IsSuccess()) co_return refusal;
    std::vector<PropertyRecord> written, left, deleted;
    auto records = GetContainerProperties();
    for (auto [key, record] : records) written.push_back(record);
    for (auto [address, record] : properties->MovedProperties) {
        if (record->LeftContainers.contains(Key()) && records.Find(record->Key) == nullptr)
            left.push_back(record);
    }
    for (auto [key, record] : properties->All()) {
        if (record->Deletions > 0 && record->CurrentDataContainerKey() == Key()) deleted.push_back(record);
    }
    auto result = co_await container->SaveAll(std::move(records), isImmediate);
    if (!result.IsSuccess()) co_return result;
    properties->NoteSaved(Key(), written, left);
    for (auto& record : deleted) {
        if (record->Deletions > 0 && properties->GetPropertyData(record->Key) == record)
            properties->RemoveProperty(record->Key);
    }
    if (written.empty() && GetContainerProperties().empty()) co_await DeleteEarlierData(std::nullopt);
    co_return result;
}

Task<DataOperationResult> DataContainerController::SaveProperties(std::vector<PropertyRecord> records,
                                                                  bool isImmediate) {
    auto self = shared_from_this();
    if (auto refusal = CheckSaving(); !refusal.IsSuccess()) co_return refusal;
    std::erase_if(records, [&](auto& record) {  // properties that were deleted, or are being deleted
        return record->Deletions > 0 || properties->GetPropertyData(record->Key) != record;
    });
    if (records.empty()) co_return Result::Failure(DataErrorCodes::PropertyNotFound);
    Records selected;
    for (auto& record : records) selected.TryAdd(record->Key, record);
    auto result = co_await container->SaveProperties(std::move(selected), isImmediate);
    if (result.IsSuccess()) properties->NoteSaved(Key(), records, {});
    co_return result;
}

// Deleting properties

void DataContainerController::RemoveOwnProperties() {
    std::vector<std::string> keys;
    for (auto [key, record] : properties->All()) {
        if (record->CurrentDataContainerKey() == Key()) keys.push_back(key);
    }
    for (auto& key : keys) {
        Log::InfoFormat("Remove property '{0}' of container '{1}'.", key, Key());
        properties->RemoveProperty(key);
    }
}

Task<DataOperationResult> DataContainerController::DeleteAllProperties() {
    auto self = shared_from_this();
    if (isSettingProperties) {
        auto reason = "Deleting properties is not possible while properties are being set up.";
        Log::Warning(reason);
        co_return Result::Failure(DataErrorCodes::CannotSaveData, reason);
    }
    if (!container) {
        co_return Result::Failure(DataErrorCodes::CannotSaveData,
                                  "Data container '" + Key() + "' was never initialized.");
    }
    RemoveOwnProperties();
    auto leaving = GetContainerProperties();
    auto deletion = leaving.empty() ? container->DeleteAll() : container->SaveAll(std::move(leaving), true);
    auto result = co_await deletion;
    if (!result.IsSuccess()) co_return result;
    RemoveOwnProperties();  // removes properties that were created while the data was being deleted
    co_await DeleteEarlierData(std::nullopt);
    co_return result;
}

// Checking and deleting the data of a profile

Task<ProfileEmptiness> DataContainerController::IsProfileEmpty(std::string uniqueIdentifier) {
    if (container && CurrentDefinition().enableProfileSupport)
        return container->Provider()->IsProfileEmpty(std::move(uniqueIdentifier));
    Log::InfoFormat("Is Profile Empty Profile support disabled for container '{0}'.", Key());
    return EmptyProfile();
}

Task<DataOperationResult> DataContainerController::ClearProfileData(std::string uniqueIdentifier) {
    auto self = shared_from_this();
    if (!CurrentDefinition().enableProfileSupport) co_return Result::Success();
    if (!container) {
        co_return Result::Failure(DataErrorCodes::CannotSaveData,
                                  "Data container '" + Key() + "' was never initialized.");
    }
    auto result = co_await container->DeleteProfileData(uniqueIdentifier);
    if (result.IsSuccess()) co_await DeleteEarlierData(uniqueIdentifier);
    co_return result;
}

void RegisterDataContainerController(TypeRegistry& types) {
    types.AddInterface<ISmartPropertyConverter>("Veltrane.Data.ISmartPropertyConverter");
}

}  // namespace Veltrane::Data
