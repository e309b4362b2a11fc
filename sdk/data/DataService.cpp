#include "sdk/data/DataService.h"

#include <algorithm>
#include <array>

#include "platform/core/TypeRegistry.h"
#include "sdk/config/Config.h"
#include "sdk/core/Core.h"
#include "sdk/core/ServiceAttributes.h"
#include "sdk/data/ShippedDefinitions.h"
#include "sdk/host/BehaviourHost.h"
#include "sdk/host/LoggerConfigurator.h"
#include "sdk/json/Exceptions.h"
#include "sdk/json/ReflectionUtility.h"

namespace Veltrane::Data {
namespace {

/// Waits for the operation and calls the callback with its result. An exception is reported as a failure.
template <class Callback, class... Args>
Task<> Answer(Task<DataOperationResult> operation, Callback callback, Args... args) {
    auto result = DataOperationResult::Success();
    try {
        result = co_await operation;
    } catch (const TaskCancelled&) {
        throw;
    } catch (const std::exception& error) {
        Log::Error(error.what());
        result = DataOperationResult::Failure(DataErrorCodes::InvalidOperation, error.what());
    }
    Report(callback, args..., result);
}

Task<DataOperationResult> SaveContainer(std::shared_ptr<DataSaveController> saveController, std::string key,
                                        bool isImmediate) {
    TaskSource<DataOperationResult> outcome;
    saveController->SaveContainer(
        key, isImmediate, [outcome](auto&, const DataOperationResult& result) { outcome.Succeed(result); });
    return outcome.Task();
}

/// While this object exists, no save includes the given properties.
class Deletion {
public:
    explicit Deletion(std::vector<PropertyRecord> records) : records(std::move(records)) { Change(1); }
    ~Deletion() { Change(-1); }
    Deletion(const Deletion&) = delete;

private:
    void Change(int by) {
        for (auto& record : records) record->Deletions += by;
    }
    const std::vector<PropertyRecord> records;
};

/// Deletes properties by saving their containers without them, one after the other. If a container can't be
/// saved, its properties stay in memory.
Task<DataOperationResult> DeleteAndSave(std::shared_ptr<Properties> properties,
                                        std::shared_ptr<DataContainerControllers> controllers,
                                        std::shared_ptr<DataSaveController> saveController,
                                        std::vector<PropertyRecord> records, bool isImmediate) {
    auto keys = controllers->ContainersOf(records);
    if (keys.empty() && !records.empty())
        co_return DataOperationResult::Failure(DataErrorCodes::ContainerNotFound);
    Deletion deletion(records);
    while (!keys.empty()) {
        for (auto& key : keys) {
            auto result = co_await SaveContainer(saveController, key, isImmediate);
            if (!result.IsSuccess()) co_return result;
        }
        std::erase_if(records,
                      [&](auto& record) { return properties->GetPropertyData(record->Key) != record; });
        keys = controllers->ContainersOf(records);  // a property may have moved during the save
    }
    co_return DataOperationResult::Success();
}

/// Saves moved properties first, and then clears the container. Otherwise, properties that have moved out of
/// the container would be lost, and properties that have moved into it would leave old values in other
/// containers.
Task<DataOperationResult> ClearContainer(std::shared_ptr<Properties> properties,
                                         std::shared_ptr<DataContainerControllers> controllers,
                                         std::shared_ptr<DataSaveController> saveController,
                                         std::string key) {
    if (properties->WasPropertyMovedToOrFromContainer(key)) co_await SaveContainer(saveController, key, true);
    auto result = co_await controllers->Clear(key);
    co_return result;
}

/// Calls the function after the next start of the SDK, whether that succeeds or fails.
void AfterNextStart(std::function<void()> call) {
    auto ends = std::make_shared<std::array<Connection, 2>>();
    auto goOn = [ends, call = std::move(call)] {
        for (auto& end : *ends) end.Disconnect();
        call();
    };
    *ends = {Core::InitializationSucceeded.Add(goOn), Core::InitializationFailed.Add(goOn)};
}

/// Restarts the SDK. If the SDK is still starting, waits until it has started. If it is already stopping,
/// starts it again when it has stopped.
void Reinitialize(std::function<void()> callback) {
    if (Core::IsInitializing()) return AfterNextStart([callback] { Reinitialize(callback); });
    auto stop = Core::Deinitialized.Add([] { Core::Initialize(); });
    AfterNextStart([stop, callback]() mutable {
        stop.Disconnect();
        callback();
    });
    if (!Core::IsDeinitializing()) Core::Deinitialize();
}

}  // namespace

void IDataService::Describe(TypeBuilder<IDataService>& type) {
    type.With(ServiceTypeKeyAttribute{"servicesFacade/servicesConfig/dataServiceType",
                                      "Veltrane.Data.DataService"})
        .With(ServiceInitializationConfigurationAttribute{true});
}

void DataService::Describe(TypeBuilder<DataService>& type) {
    auto after = InitializeAfterServicesAttribute::Of<ILoggerConfiguratorService>();
    after.ServicesTypeNames.push_back("Veltrane.CloudSave.ICloudSaveService");
    type.With(RequiredServicesAttribute::Of<Host::IBehaviourHostService>())
        .With(after)
        .FormerlyKnownAs("Veltrane.Data.Data");
}

// Starting and stopping

void DataService::Initialize(std::function<void(bool)> callback) {
    ReadConfiguration();
    static constexpr std::string_view error = "Error in what listens to properties: ";
    connections.emplace_back(properties->PropertyCreated.Add(
        [this](auto& record) { PropertyCreated.RaiseLogged(error, record.Key); }));
    connections.emplace_back(properties->PropertyRemoved.Add([this](auto& record) {
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wdeprecated-declarations"
        PropertyRemoved.RaiseLogged(error, record.Key);
#pragma GCC diagnostic pop
        PropertyDeleted.RaiseLogged(error, record.Key);
    }));
    connections.emplace_back(
        controllers->Events().ContainerCreated.Add([this](const std::string& key, DataContainer& container) {
            conflictController->InitializeConflictResolution(key, container);
        }));
    connections.emplace_back(node->UpdatedExternally.Add([this] {
        properties->Initialize(node);
        StartAddedContainers();
        automaticSaveController.UpdateConfigSettings();
    }));
    StartContainers();
    saveController->Initialize(InternalContainerKey(), node->saveRequestBatcherTypeName);
    automaticSaveController.AttachSaveEvents();
    callback(true);
}

void DataService::ReadConfiguration() {
    using Configuration::DataConfigNode;
    node = Core::Config->GetConfigNode<DataConfigNode>(DataConfigNode::ConfigKey);
    node->UpgradeVersion();
    node->Validate();
    CheckIdentifiers();
    RegisterFormerTypeNames();
    properties->Initialize(node);
    profiles->Initialize(node->profiles);
    for (auto& key : {DefaultContainerKey(), DefaultLocalContainerKey(), DefaultCloudContainerKey()}) {
        if (key.IsEmpty() || HasContainer(key)) continue;
        Log::ErrorFormat("The data configuration has '{0}' for a default container, but no such container.",
                         key);
    }
}

void DataService::RegisterFormerTypeNames() const {
    for (auto& [typeName, formerTypeName] : node->formerTypeNameDefinitions) {
        auto type = ReflectionUtility::GetTypeIncludingFormerNames(typeName);
        if (!type) {
            Log::WarningFormat(
                "Data Service unable to load type '{0}' from former type name definition. Check "
                "'{1}'.",
                typeName, "DataConfigNode");
            continue;
        }
        auto& types = TypeRegistry::Instance();
        if (types.FindIncludingFormerNames(formerTypeName) == type) continue;
        try {
            types.AddFormerName(type->GenericName(), formerTypeName);
        } catch (const ArgumentError& error) {
            Log::Error(error.what());
        }
    }
}

void DataService::CheckIdentifiers() const {
    OrderedMap<std::string, std::string> owners;
    for (auto& container : node->Containers()) {
        auto& identifier = container->uniqueDataIdentifier;
        if (owners.TryAdd(identifier, container->key)) continue;
        Log::ErrorFormat(
            "The data containers '{0}' and '{1}' have the same uniqueDataIdentifier '{2}'. They overwrite "
            "each other's data.",
            *owners.Find(identifier), container->key, identifier);
    }
}

/// Starts the internal container first, because it stores which profile the others have to load.
void DataService::StartContainers() {
    ShippedDefinitions definitions;
    auto start = [&](const Configuration::ContainerConfiguration& container, std::string_view profile) {
        controllers->InitializeDataContainerController(container, definitions.HistoryOf(*container), profile);
    };
    auto containers = node->Containers();
    if (node->internalDataContainer) {
        containers.erase(containers.begin());
        start(node->internalDataContainer, "");
    }
    FindCurrentProfileIdentifier();
    conflictController->Initialize(containers);
    auto profile = profiles->GetProfileByIdentifier(CurrentProfileIdentifier());
    runningProfile = profile ? profile->uniqueIdentifier : "";
    for (auto& container : containers) start(container, runningProfile);
}

/// Gets the property that holds the identifier of the current profile. Called again before each change of the
/// profile, because clearing the data may have removed the property, and a removed property isn't saved.
void DataService::FindCurrentProfileIdentifier() {
    constexpr auto key = CurrentProfileIdentifierPropertyKey;
    currentProfileIdentifier = node->internalDataContainer
                                   ? properties->GetProperty<NullableString>(key, "", InternalContainerKey())
                                   : properties->GetTemporaryProperty<NullableString>(key, "");
}

/// Starts containers that a change of the configuration has added, so that their properties can be saved.
void DataService::StartAddedContainers() {
    for (auto& container : node->Containers()) {
        if (controllers->Find(container->key)) continue;
        controllers->InitializeDataContainerController(container, ShippedDefinitions().HistoryOf(*container),
                                                       runningProfile);
    }
}

void DataService::Deinitialize(std::function<void()> callback) { Stop(std::move(callback)).Detach(); }

Task<> DataService::Stop(std::function<void()> callback) {
    if (node->saveAllDataOnDeinitialization) {
        TaskSource<> end;
        saveController->SaveAll(false, [end](auto&) { end.Succeed(); });
        co_await end.Task();
    }
    automaticSaveController.DetachSaveEvents();
    co_await saveController->Deinitialize();
    connections.clear();
    conflictController->DeinitializeConflictResolution();
    controllers->DeinitializeDataContainerControllers();
    callback();
}

template <class... Args>
std::optional<DataOperationResult> DataService::Refuse(LogFormat warning, const Args&... args) const {
    if (IsInitialized()) return std::nullopt;
    Log::WarningFormat(warning, args..., "DataService");
    return Result::Failure(DataErrorCodes::CannotSaveData);
}

// Keys, states and initialization of containers

ContainerKey DataService::DefaultContainerKey() const { return properties->GetDefaultDataContainerKey(); }
ContainerKey DataService::DefaultLocalContainerKey() const {
    return ContainerKey(node ? node->defaultLocalDataContainerKey : "");
}
ContainerKey DataService::DefaultCloudContainerKey() const {
    return ContainerKey(node ? node->defaultCloudDataContainerKey : "");
}
ContainerKey DataService::InternalContainerKey() const {
    return ContainerKey(node && node->internalDataContainer ? node->internalDataContainer->key : "");
}

bool DataService::HasContainer(std::string_view key) const {
    return properties->GetDataContainerConfig(key) != nullptr;
}
bool DataService::IsContainerInitialized(std::string_view key) const {
    auto controller = controllers->Find(key);
    return controller && controller->IsInitialized();
}
bool DataService::IsContainerInitializing(std::string_view key) const {
    auto controller = controllers->Find(key);
    return controller && controller->IsInitializing();
}
bool DataService::IsContainerAvailable(std::string_view key) const {
    auto controller = controllers->Find(key);
    return controller && !controller->IsFallbackProvider();
}
bool DataService::IsDataFormatCorrect(std::string_view key) const {
    auto controller = controllers->Find(key);
    return !controller || !controller->IsDataCorrupted();
}
IDataProvider* DataService::GetDataProvider(std::string_view key) const {
    auto controller = controllers->Find(key);
    return controller ? controller->DataProvider() : nullptr;
}

void DataService::InitializeDataContainer(std::string_view containerKey, KeyResultCallback callback) {
    std::string key(containerKey);
    if (!IsInitialized()) {
        auto text = "Cannot initialize data container '" + key + "'. Data module is not yet initialized.";
        Log::Warning(text);
        return Report(callback, key, Result::Failure(DataErrorCodes::InitializationFailed, text));
    }
    Answer(controllers->InitializeDataContainer(key), std::move(callback), key).Detach();
}

bool DataService::DeinitializeDataContainer(std::string_view key) {
    if (Refuse("Cannot deinitialize data container '{0}'. Data module is not initialized.", key))
        return false;
    return controllers->DeinitializeDataContainer(key);
}

void DataService::ChangeDataContainerConfiguration(
    std::string_view containerKey, const Configuration::DataContainerConfigurationChange& change) {
    saveController->ChangeConfiguration(containerKey, change);
}

// Saving containers and properties

void DataService::CanSave(std::string_view containerKey, KeyResultCallback callback) {
    std::string key(containerKey);
    auto refusal =
        Refuse("Cannot save data of data container '{0}' until all data containers are initialized", key);
    if (refusal) return Report(callback, key, *refusal);
    Answer(controllers->CanSave(key), std::move(callback), key).Detach();
}

void DataService::SaveAll(bool isImmediate, ResultCallback callback) {
    if (auto refusal = Refuse("Cannot save all data until '{0}' is initialized."))
        return Report(callback, *refusal);
    saveController->SaveAll(isImmediate, std::move(callback));
}

void DataService::Save(std::string_view containerKey, bool isImmediate, const KeyResultCallback& callback) {
    std::string key(containerKey);
    auto refusal = Refuse("Cannot save data container '{0}' until '{1}' is initialized.", key);
    refusal ? Report(callback, key, *refusal) : saveController->SaveContainer(key, isImmediate, callback);
}
void DataService::Save(std::string_view key, KeyResultCallback callback) { Save(key, false, callback); }
void DataService::SaveImmediately(std::string_view key, KeyResultCallback callback) {
    Save(key, true, callback);
}

void DataService::SaveProperty(std::string_view propertyKey, bool isImmediate,
                               const KeyResultCallback& callback) {
    std::string key(propertyKey);
    auto refusal = Refuse("Cannot save property '{0}' until '{1}' is initialized.", key);
    refusal ? Report(callback, key, *refusal) : saveController->SaveProperty(key, isImmediate, callback);
}
void DataService::SaveProperty(std::string_view key, KeyResultCallback callback) {
    SaveProperty(key, false, callback);
}
void DataService::SavePropertyImmediately(std::string_view key, KeyResultCallback callback) {
    SaveProperty(key, true, callback);
}

// Deleting and moving properties

void DataService::DeleteProperty(std::string_view key, bool isImmediate, const ResultCallback& callback) {
    auto refusal = Refuse("Cannot delete property '{0}' until '{1}' is initialized.", key);
    if (refusal) return Report(callback, *refusal);
    auto record = properties->GetPropertyData(key);
    if (!record) {
        Log::WarningFormat("Unable to remove property '{0}'.Property does not exist.", key);
        return Report(callback, Result::Failure(DataErrorCodes::PropertyNotFound));
    }
    Answer(DeleteAndSave(properties, controllers, saveController, {record}, isImmediate), callback).Detach();
}

void DataService::DeleteProperties(const Keys& keys, bool isImmediate, const ResultCallback& callback) {
    auto refusal = Refuse("Cannot delete properties until '{0}' is initialized.");
    if (refusal) return Report(callback, *refusal);
    OrderedMap<std::string, PropertyRecord> records;
    for (auto& key : keys) {
        auto record = properties->GetPropertyData(key);
        if (record && records.TryAdd(key, record)) continue;
        Log::Warning("Unable to remove all properties. Trying to remove properties that do not exist.");
        return Report(callback, Result::Failure(DataErrorCodes::PropertyNotFound));
    }
    std::vector<PropertyRecord> all;
    for (auto [key, record] : records) all.push_back(record);
    Answer(DeleteAndSave(properties, controllers, saveController, std::move(all), isImmediate), callback)
        .Detach();
}

void DataService::DeletePropertyAndSave(std::string_view key, ResultCallback callback) {
    DeleteProperty(key, false, callback);
}
void DataService::DeletePropertyAndSaveImmediately(std::string_view key, ResultCallback callback) {
    DeleteProperty(key, true, callback);
}
void DataService::DeletePropertiesAndSave(Keys keys, ResultCallback callback) {
    DeleteProperties(keys, false, callback);
}
void DataService::DeletePropertiesAndSaveImmediately(Keys keys, ResultCallback callback) {
    DeleteProperties(keys, true, callback);
}

void DataService::MoveProperties(std::string_view source, std::string_view target, ResultCallback callback) {
    properties->MoveProperties(source, target);
    Save(target, false, [=](auto&, const Result& result) { Report(callback, result); });
}

// Clearing: deletes all properties of containers

std::optional<DataOperationResult> DataService::RefuseClearing() const {
    if (!node || node->allowClear) return std::nullopt;
    std::string text =
        "'DataService' clearing properties is disabled in 'DataConfigNode'. Check remote config to change "
        "this.";
    Log::Warning(text);
    return Result::Failure(DataErrorCodes::InvalidOperation, text);
}

void DataService::ClearAll(ResultCallback callback) {
    if (auto refusal = RefuseClearing()) return Report(callback, *refusal);
    Answer(controllers->ClearAll(), std::move(callback)).Detach();
}

void DataService::Clear(std::string_view containerKey, KeyResultCallback callback) {
    std::string key(containerKey);
    if (auto refusal = RefuseClearing()) return Report(callback, key, *refusal);
    Answer(ClearContainer(properties, controllers, saveController, key), std::move(callback), key).Detach();
}

void DataService::ClearAllAndReinitialize(ResultCallback callback) {
    ClearAll([=](const Result& result) { Reinitialize([=] { Report(callback, result); }); });
}

void DataService::ClearAndReinitialize(std::string_view containerKey, KeyResultCallback callback) {
    Clear(containerKey, [=](const std::string& key, const Result& result) {
        Reinitialize([=] { Report(callback, key, result); });
    });
}

// Switching profiles, and checking and deleting their data

std::string DataService::CurrentProfileIdentifier() const {
    return currentProfileIdentifier ? currentProfileIdentifier->Value().value_or("") : "";
}

void DataService::SetCurrentProfileIdentifier(std::string uniqueIdentifier) {
    FindCurrentProfileIdentifier();
    currentProfileIdentifier->SetValue(std::move(uniqueIdentifier));
    SaveProperty(CurrentProfileIdentifierPropertyKey, {});
}

NullableString DataService::CurrentProfileKey() const {
    if (!currentProfileIdentifier) return std::nullopt;
    auto profile = profiles->GetProfileByIdentifier(CurrentProfileIdentifier());
    return profile ? NullableString(profile->key) : std::nullopt;
}

void DataService::SwitchProfile(std::string_view profileKey) {
    if (Refuse("Cannot switch to profile '{0}' until '{1}' is initialized.", profileKey)) return;
    FindCurrentProfileIdentifier();
    if (CurrentProfileKey() == profileKey) {
        Log::WarningFormat("Profile already set to '{0}'", profileKey);
        return;
    }
    auto profile = FindProfile(profileKey);
    if (!profile) return;
    if (!node->reinitializeCoreOnProfileSwitch) return SetCurrentProfileIdentifier(profile->uniqueIdentifier);
    // Save the data of the old profile first, then the identifier of the new one. Start the second save in
    // the callback of the first, because the service may stop as soon as this callback has returned.
    currentProfileIdentifier->SetValue(profile->uniqueIdentifier);
    SaveAllImmediately([this](const Result&) { SaveProperty(CurrentProfileIdentifierPropertyKey, {}); });
    if (!std::exchange(isRestarting, true)) Reinitialize([] {});
}

const IProfile* DataService::FindProfile(std::string_view profileKey) const {
    auto profile = profiles->GetProfile(profileKey);
    if (!profile) Log::WarningFormat("Profile does not exist '{0}'", profileKey);
    return profile;
}

namespace {

Task<> AnswerState(Task<DataContainerControllers::ProfileAnswer> question,
                   IDataService::ProfileStateCallback callback) {
    auto answer = co_await question;
    Report(callback, answer.succeeded, answer.state);
}

/// Reports the states in the order of the profiles, or a failure if one of them can't be determined.
Task<> AnswerStates(std::shared_ptr<DataContainerControllers> controllers, std::vector<IProfile> profiles,
                    IDataService::ProfilesStatesCallback callback) {
    std::vector<ProfileState> states;
    for (auto& profile : profiles) {
        auto answer = co_await controllers->GetProfileState(profile);
        if (!answer.succeeded) {
            callback(false, {});
            co_return;
        }
        states.push_back(answer.state);
    }
    callback(true, states);
}

}  // namespace

void DataService::GetProfileState(std::string_view profileKey, ProfileStateCallback callback) {
    auto profile = FindProfile(profileKey);
    if (!profile) return Report(callback, false, ProfileState{std::string(profileKey), false});
    AnswerState(controllers->GetProfileState(*profile), std::move(callback)).Detach();
}

void DataService::GetProfileState(std::string_view profileKey, std::string_view containerKey,
                                  ProfileStateCallback callback) {
    auto profile = FindProfile(profileKey);
    if (!profile) return Report(callback, false, ProfileState{std::string(profileKey), true});
    AnswerState(controllers->GetProfileState(*profile, std::string(containerKey)), std::move(callback))
        .Detach();
}

void DataService::GetProfilesStates(ProfilesStatesCallback callback) {
    if (!callback) throw ArgumentNullError("callback");
    AnswerStates(controllers, profiles->GetProfiles(), std::move(callback)).Detach();
}

void DataService::ClearProfileData(std::string_view profileKey, ResultCallback callback) {
    auto profile = FindProfile(profileKey);
    if (!profile) return Report(callback, Result::Failure(DataErrorCodes::ProfileNotFound));
    Answer(controllers->ClearProfileData(*profile), std::move(callback)).Detach();
}

void DataService::ClearProfileData(std::string_view profileKey, std::string_view containerKey,
                                   KeyResultCallback callback) {
    std::string key(containerKey);
    auto profile = FindProfile(profileKey);
    if (!profile) return Report(callback, key, Result::Failure(DataErrorCodes::ProfileNotFound));
    Answer(controllers->ClearProfileData(*profile, key), std::move(callback), key).Detach();
}

void RegisterDataService(TypeRegistry& types) {
    types.AddInterface<IDataService, IAsyncCoreService>("Veltrane.Data.IDataService");
    types.Add<DataService, AsyncCoreService, IDataService>("Veltrane.Data.DataService");
}

}  // namespace Veltrane::Data
