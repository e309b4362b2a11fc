#include "sdk/data/DataSaveController.h"

#include <algorithm>

#include "sdk/data/CreateNamed.h"
#include "sdk/json/Exceptions.h"
#include "sdk/util/ExtensionMethods.h"

namespace Veltrane::Data {
namespace {

constexpr std::string_view ListenerError = "Error in what listens to saving: ";

Task<DataOperationResult> Fail(std::string_view code, NullableString details = std::nullopt) {
    return FinishedTask(DataOperationResult::Failure(code, std::move(details)));
}

}  // namespace

/// While this object exists, IsBusy() returns true for the given containers.
class DataSaveController::Saving {
public:
    Saving(DataSaveController& controller, std::vector<std::string> containerKeys)
        : controller(controller), keys(std::move(containerKeys)) {
        for (auto& key : keys) Change(key, 1);
    }
    Saving(DataSaveController& controller, const std::string& containerKey)
        : Saving(controller, std::vector<std::string>(1, containerKey)) {}
    ~Saving() {
        for (auto& key : keys) Change(key, -1);
    }
    Saving(const Saving&) = delete;

private:
    void Change(const std::string& key, int by) {
        auto& total = controller.saves[key] += by;
        Log::InfoFormat("Set save status of '{0}' to '{1}'. Total '{2}'.", key, by > 0, total);
    }

    DataSaveController& controller;
    const std::vector<std::string> keys;
};

void DataSaveController::Initialize(std::string_view internalKey, std::string_view batcherTypeName) {
    internalContainerKey = internalKey;
    saveRequestBatcher = CreateNamed<SaveRequestBatcher>(batcherTypeName);
    if (!saveRequestBatcher) {
        Exceptions::Throw(NotSupportedError(
            ReflectionUtility::GetTypeIncludingFormerNames(batcherTypeName)
                ? Format("Could not create instance of save request batcher of type '{0}'.", batcherTypeName)
                : Format("Could not find type '{0}'.", batcherTypeName)));
        saveRequestBatcher = std::make_shared<TaskSaveRequestBatcher>();
    }
    saveRequestBatcher->Initialize(*controllers, *this);
}

Task<> DataSaveController::Deinitialize() {
    auto self = shared_from_this();
    saveRequestBatcher->SaveAllBatchedRequests();
    while (running > 0) {
        auto end = waitingForEnd.emplace_back().Task();
        co_await end;
        saveRequestBatcher->SaveAllBatchedRequests();
    }
}

void DataSaveController::ChangeConfiguration(std::string_view containerKey,
                                             const Configuration::DataContainerConfigurationChange& change) {
    if (saveRequestBatcher) saveRequestBatcher->ChangeContainerConfiguration(containerKey, change);
}

// Receiving save requests and running saves

void DataSaveController::Run(Begin begin, ResultCallback answer) {
    ++running;
    Finish(std::move(begin), std::move(answer)).Detach();
}

/// Runs one part of a larger save, for example one container of SaveAll(). Requests that waited for this part
/// are carried out when it ends, not only at the end of the whole save.
Task<DataOperationResult> DataSaveController::Run(Begin begin) {
    TaskSource<Result> outcome;
    Run(std::move(begin), [outcome](const Result& result) { outcome.Succeed(result); });
    return outcome.Task();
}

Task<> DataSaveController::Finish(Begin begin, ResultCallback answer) {
    auto self = shared_from_this();
    auto result = Result::Success();
    try {
        result = co_await begin();
    } catch (const TaskCancelled&) {
        throw;  // cancelled because the application has ended
    } catch (const std::exception& error) {
        Log::ErrorFormat("Error while saving: {0}", error.what());
        result = Result::Failure(DataErrorCodes::CannotSaveData, error.what());
    }
    if (answer) RunLogged([&] { answer(result); }, "Error in what follows a save: ");
    saveRequestBatcher->SaveBatchedRequestsOfIdleContainers();
    if (--running > 0) co_return;
    for (auto& end : std::exchange(waitingForEnd, {})) end.Succeed();
}

void DataSaveController::SaveProperty(const std::string& key, bool isImmediate,
                                      const KeyResultCallback& callback) {
    Run([&] { return RequestProperty(key, isImmediate); },
        [=](auto& result) { Report(callback, key, result); });
}

void DataSaveController::SaveContainer(const std::string& key, bool isImmediate,
                                       const KeyResultCallback& callback) {
    Run([&] { return RequestContainer(key, isImmediate); },
        [=](auto& result) { Report(callback, key, result); });
}

void DataSaveController::SaveAll(bool isImmediate, ResultCallback callback) {
    Run([&] { return SaveEachContainer(isImmediate); }, std::move(callback));
}

bool DataSaveController::IsBusy(const std::string& containerKey) const {
    auto found = saves.find(containerKey);
    return found != saves.end() && found->second > 0;
}

bool DataSaveController::IsBatching(const Controller& controller) const {
    return controller->Configuration().enableSaveBatching || IsBusy(controller->Key());
}

Task<DataOperationResult> DataSaveController::RequestProperty(const std::string& propertyKey,
                                                              bool isImmediate) {
    Log::InfoFormat("Save Data Property '{0}'", propertyKey);
    auto record = properties->GetPropertyData(propertyKey);
    if (!record) {
        Log::WarningFormat("Property '{0}' not found.", propertyKey);
        return Fail(DataErrorCodes::PropertyNotFound);
    }
    auto& containerKey = record->CurrentDataContainerKey();
    if (containerKey.empty()) {
        auto text =
            Format("Property '{0}' is a temporary property and as such cannot be saved.", propertyKey);
        Log::Warning(text);
        return Fail(DataErrorCodes::CannotSaveData, text);
    }
    auto controller = controllers->Find(containerKey);
    if (!controller) {
        Log::ErrorFormat("Cannot save property '{0}' because data container '{1}' does not exist.",
                         propertyKey, containerKey);
        return Fail(DataErrorCodes::ContainerNotFound);
    }
    if (!IsBatching(controller)) return SavePropertyExplicit(record, isImmediate);
    return isImmediate ? saveRequestBatcher->SavePropertyImmediate(record)
                       : saveRequestBatcher->BatchPropertySave(record);
}

Task<DataOperationResult> DataSaveController::RequestContainer(const std::string& containerKey,
                                                               bool isImmediate) {
    Log::InfoFormat("Save Data Container '{0}'", containerKey);
    auto controller = controllers->Find(containerKey);
    if (!controller) {
        Log::ErrorFormat("Unknown Data Container '{0}'", containerKey);
        return Fail(DataErrorCodes::ContainerNotFound);
    }
    if (!IsBatching(controller)) return SaveContainerExplicit(containerKey, isImmediate);
    return isImmediate ? saveRequestBatcher->SaveContainerImmediate(containerKey)
                       : saveRequestBatcher->BatchContainerSave(containerKey);
}

Task<DataOperationResult> DataSaveController::SaveEachContainer(bool isImmediate) {
    auto self = shared_from_this();
    Log::Info("Save all properties");
    std::vector<std::pair<std::string, Task<Result>>> all;
    std::vector<Controller> others;
    for (auto [key, controller] : controllers->Controllers()) {
        if (key != internalContainerKey) others.push_back(controller);
    }
    // Begin with the containers that use the batcher, and pass it their requests. Otherwise these requests
    // would have to wait until the moved properties are saved.
    std::erase_if(others, [&](auto& controller) {
        if (!IsBatching(controller)) return false;
        all.emplace_back(controller->Key(), RequestContainer(controller->Key(), isImmediate));
        return true;
    });
    auto isMoving = [moved = ContainersOfMovedProperties()](const Controller& controller) {
        return controller->IsInitialized() && std::ranges::count(moved, controller->Key()) > 0;
    };
    if (std::erase_if(others, isMoving) > 0) {
        auto result = co_await Run([=, this] { return SaveMovedProperties(isImmediate); });
        if (!result.IsSuccess()) co_return result;
    }
    for (auto& controller : others) {
        all.emplace_back(controller->Key(),
                         Run([=, this] { return SaveAllContainerProperties(controller, isImmediate); }));
    }
    std::string details;
    for (auto& [key, save] : all) {
        auto result = co_await save;
        if (result.IsSuccess()) continue;
        if (details.empty()) details = "Save containers failed with details:\n";
        details += Format("Saving container '{0}' failed with error '{1}'. Error details: {2}.\n", key,
                          result.ErrorCode(), result.ErrorDetails());
    }
    if (details.empty()) co_return Result::Success();
    co_return Result::Failure(DataErrorCodes::CombinedOperationFailed, details);
}

// Saving a container

Task<DataOperationResult> DataSaveController::SaveContainerExplicit(std::string containerKey,
                                                                    bool isImmediate) {
    auto self = shared_from_this();
    Log::InfoFormat("Save Data Container Explicit '{0}'", containerKey);
    auto controller = controllers->Find(containerKey);
    if (!controller->IsInitialized() || !properties->WasPropertyMovedToOrFromContainer(containerKey)) {
        auto result = co_await SaveAllContainerProperties(controller, isImmediate);
        co_return result;
    }
    auto result = co_await SaveMovedProperties(isImmediate);
    NotifyContainer(containerKey, result);
    co_return result;
}

Task<DataOperationResult> DataSaveController::SaveAllContainerProperties(Controller controller,
                                                                         bool isImmediate) {
    auto self = shared_from_this();
    auto& key = controller->Key();
    Events.WillSaveContainer.RaiseLogged(ListenerError, key);
    auto result = Result::Success();
    {
        Saving saving(*this, key);
        result = co_await controller->SaveAllProperties(isImmediate);
    }
    NotifyContainer(key, result);
    if (!result.IsSuccess()) {
        Events.DataSaveError.RaiseLogged(
            ListenerError, Format("DataService failed to save data container '{0}' with error:\n{1}. Error "
                                  "details: '{2}'",
                                  key, result.ErrorCode(), result.ErrorDetails()));
    }
    co_return result;
}

void DataSaveController::NotifyContainer(const std::string& key, const Result& result) const {
    Events.SavingContainerFinished.RaiseLogged(ListenerError, key, result);
    (result.IsSuccess() ? Events.SavingContainerSucceeded : Events.SavingContainerFailed)
        .RaiseLogged(ListenerError, key);
}

// Saving properties that have moved to another container

std::vector<std::string> DataSaveController::ContainersOfMovedProperties() const {
    std::vector<std::string> keys;
    auto add = [&](const std::string& key) {
        if (std::ranges::count(keys, key) == 0) keys.push_back(key);
    };
    for (auto [address, record] : properties->MovedProperties) {
        for (auto& key : record->LeftContainers) add(key);
        add(record->CurrentDataContainerKey());
    }
    return keys;
}

/// Saves the new containers of moved properties before the old ones, so that the properties can't get lost.
/// If two containers have exchanged properties, saves one of them again at the end, to remove its old values.
Task<DataOperationResult> DataSaveController::SaveMovedProperties(bool isImmediate) {
    auto self = shared_from_this();
    auto keys = TopologicalSort(
        ContainersOfMovedProperties(),
        [&](const std::string& key) {
            std::vector<std::string> receiving;
            for (auto [address, record] : properties->MovedProperties) {
                auto& to = record->CurrentDataContainerKey();
                if (record->LeftContainers.contains(key) && std::ranges::count(receiving, to) == 0)
                    receiving.push_back(to);
            }
            return receiving;
        },
        false);
    Saving saving(*this, keys);
    auto result = co_await SaveEach(keys, isImmediate);
    if (!result.IsSuccess()) co_return result;
    std::erase_if(keys, [&](auto& key) {
        for (auto [address, record] : properties->MovedProperties) {
            if (record->IsStored && record->LeftContainers.contains(key)) return false;
        }
        return true;
    });
    result = co_await SaveEach(keys, isImmediate);
    co_return result;
}

/// Saves each container, even after another one has failed. Properties that were to move to a failed
/// container also stay stored in the old one, and the next save tries again. Returns the first failure.
Task<DataOperationResult> DataSaveController::SaveEach(std::vector<std::string> keys, bool isImmediate) {
    auto outcome = Result::Success();
    for (auto& key : keys) {
        auto controller = controllers->Find(key);
        if (!controller || !controller->IsInitialized()) continue;
        auto result = co_await controller->CanSave();
        if (result.IsSuccess()) result = co_await SaveAllContainerProperties(controller, isImmediate);
        if (!result.IsSuccess() && outcome.IsSuccess()) outcome = result;
    }
    co_return outcome;
}

// Saving single properties

Task<DataOperationResult> DataSaveController::SavePropertyExplicit(PropertyRecord record, bool isImmediate) {
    auto self = shared_from_this();
    auto containerKey = record->CurrentDataContainerKey();
    Log::InfoFormat("Save Property Explicit '{0}'", record->Key);
    Events.WillSaveProperty.RaiseLogged(ListenerError, record->Key);
    if (properties->WasPropertyMovedToOrFromContainer(containerKey)) {
        auto result = co_await SaveMovedProperties(isImmediate);
        NotifyProperty(record->Key, result);
        co_return result;
    }
    Log::InfoFormat("Saving property '{0}' in data container '{1}'", record->Key, containerKey);
    auto result = Result::Success();
    {
        Saving saving(*this, containerKey);
        std::vector<PropertyRecord> only(1, record);
        result = co_await controllers->Find(containerKey)->SaveProperties(only, isImmediate);
    }
    NotifyProperty(record->Key, result);
    if (!result.IsSuccess()) {
        Events.DataSaveError.RaiseLogged(
            ListenerError,
            Format("DataService failed to save property '{0}' with error:\n{1}. Error details: '{2}'",
                   record->Key, result.ErrorCode(), result.ErrorDetails()));
    }
    co_return result;
}

Task<DataOperationResult> DataSaveController::SavePropertiesExplicit(std::vector<PropertyRecord> records,
                                                                     bool isImmediate) {
    auto self = shared_from_this();
    for (auto& record : records) Events.WillSaveProperty.RaiseLogged(ListenerError, record->Key);
    auto tell = [this](const std::vector<PropertyRecord>& saved, const Result& result) {
        for (auto& record : saved) NotifyProperty(record->Key, result);
    };
    auto moved = std::ranges::partition(records, [&](auto& record) {
        return !properties->WasPropertyMovedToOrFromContainer(record->CurrentDataContainerKey());
    });
    if (!moved.empty()) {
        auto result = co_await SaveMovedProperties(isImmediate);
        if (!result.IsSuccess()) {
            tell(records, result);
            co_return result;
        }
        tell({moved.begin(), moved.end()}, result);
        records.erase(moved.begin(), moved.end());
    }

    OrderedMap<std::string, std::vector<PropertyRecord>> groups;
    for (auto& record : records) groups[record->CurrentDataContainerKey()].push_back(record);
    auto outcome = Result::Success();
    std::string details;
    for (auto [key, group] : groups) {
        auto controller = controllers->Find(key);
        if (!controller) {
            Log::ErrorFormat("Data container with key '{0}' does not exist.", key);
            outcome = Result::Failure(DataErrorCodes::ContainerNotFound);
            tell(group, outcome);
            continue;
        }
        Log::InfoFormat("Saving '{0}' {1} in container '{2}'", group.size(),
                        group.size() == 1 ? "property" : "properties", key);
        auto result = Result::Success();
        {
            Saving saving(*this, key);
            result = co_await controller->SaveProperties(group, isImmediate);
        }
        tell(group, result);
        if (result.IsSuccess()) continue;
        if (details.empty()) details = "Save properties failed with details:\n";
        details += result.ErrorDetails().value_or("") + "\n";
    }
    if (!details.empty() && outcome.IsSuccess())
        outcome = Result::Failure(DataErrorCodes::CombinedOperationFailed, details);
    co_return outcome;
}

void DataSaveController::NotifyProperty(const std::string& key, const Result& result) const {
    Events.SavingPropertyFinished.RaiseLogged(ListenerError, key, result);
    (result.IsSuccess() ? Events.SavingPropertySucceeded : Events.SavingPropertyFailed)
        .RaiseLogged(ListenerError, key);
}

}  // namespace Veltrane::Data
