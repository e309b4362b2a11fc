#include "sdk/data/DataContainerControllers.h"

#include <algorithm>

namespace Veltrane::Data {
namespace {

void WarnMissing(std::string_view containerKey) {
    Log::WarningFormat("Data Container '{0}' does not exist.", containerKey);
}

}  // namespace

DataContainerControllers::Controller DataContainerControllers::Find(std::string_view containerKey) const {
    auto found = controllers.Find(containerKey);
    return found ? *found : nullptr;
}

// Initializing and deinitializing containers

void DataContainerControllers::InitializeDataContainerController(
    const Configuration::ContainerConfiguration& configuration, DataContainerController::History history,
    std::string_view profileIdentifier) {
    auto controller = std::make_shared<DataContainerController>(
        configuration, std::move(history), std::string(profileIdentifier), properties, events);
    controllers[configuration->key] = controller;
    if (!configuration->initializeAutomatically) return;
    events->WillInitializeContainer.RaiseLogged(events->ListenerError, controller->Key());
    auto start = controller->Initialize();
    if (!start.IsDone()) return start.Detach();
    start.Result();  // throws if the configuration is wrong
}

void DataContainerControllers::DeinitializeDataContainerControllers() {
    for (auto [key, controller] : controllers) controller->Deinitialize();
}

Task<DataOperationResult> DataContainerControllers::InitializeDataContainer(std::string containerKey) {
    auto controller = Find(containerKey);
    if (!controller) {
        Log::WarningFormat("Cannot initialize data container '{0}'. Container with this key not found.",
                           containerKey);
        return FinishedTask(Result::Failure(DataErrorCodes::ContainerNotFound));
    }
    if (controller->IsInitializing()) {
        auto text = "Cannot initialize data container '" + containerKey + "' while it's being initialized.";
        Log::Warning(text);
        return FinishedTask(Result::Failure(DataErrorCodes::InitializationFailed, text));
    }
    events->WillInitializeContainer.RaiseLogged(events->ListenerError, containerKey);
    return controller->Initialize();
}

bool DataContainerControllers::DeinitializeDataContainer(std::string_view containerKey) {
    auto controller = Find(containerKey);
    if (!controller) {
        Log::WarningFormat("Cannot deinitialize data container '{0}'. Container with this key not found.",
                           containerKey);
        return false;
    }
    if (controller->IsInitializing()) {
        Log::WarningFormat("Cannot deinitialize data container '{0}' while it's being initialized.",
                           containerKey);
        return false;
    }
    controller->Deinitialize();
    return true;
}

Task<DataOperationResult> DataContainerControllers::CanSave(std::string containerKey) {
    auto controller = Find(containerKey);
    return controller ? controller->CanSave()
                      : FinishedTask(Result::Failure(DataErrorCodes::ContainerNotFound));
}

// Deleting all properties of containers

Task<DataOperationResult> DataContainerControllers::ClearAll() {
    if (controllers.empty()) co_return Result::Failure(DataErrorCodes::ContainerNotFound);
    std::vector<std::pair<std::string, Task<Result>>> deletions;
    auto all = controllers;  // a copy: listeners may start or stop containers
    for (auto [key, controller] : all) deletions.emplace_back(key, controller->DeleteAllProperties());
    std::string details;
    for (auto& [key, deletion] : deletions) {
        auto result = co_await deletion;
        if (result.IsSuccess()) continue;
        Log::ErrorFormat("Failed to delete properties in '{0}'", key);
        if (details.empty()) details = "Failed to delete properties containers:\n";
        details += Format("Container '{0}' failed to delete properties with error {1}\n", key,
                          result.ErrorDetails());
    }
    if (details.empty()) co_return Result::Success();
    co_return Result::Failure(DataErrorCodes::CombinedOperationFailed, details);
}

Task<DataOperationResult> DataContainerControllers::Clear(std::string containerKey) {
    if (auto controller = Find(containerKey)) return controller->DeleteAllProperties();
    auto text = Format("'DataService' clear failed. Data Container '{0}' not found.", containerKey);
    Log::Warning(text);
    return FinishedTask(Result::Failure(DataErrorCodes::ContainerNotFound, text));
}

// Finding the containers of properties

std::vector<std::string> DataContainerControllers::ContainersOf(
    const std::vector<PropertyRecord>& records) const {
    std::vector<std::string> keys;
    for (auto& record : records) {
        auto& key = record->CurrentDataContainerKey();
        if (!controllers.Contains(key)) {
            Log::Warning(
                "Unable to remove all properties. Trying to remove properties from non existing containers.");
            return {};
        }
        if (std::ranges::count(keys, key) == 0) keys.push_back(key);
    }
    return keys;
}

// Checking and deleting the data of a profile

Task<DataContainerControllers::ProfileAnswer> DataContainerControllers::GetProfileState(IProfile profile) {
    auto all = controllers;
    for (auto [key, controller] : all) {
        auto answer = co_await controller->IsProfileEmpty(profile.uniqueIdentifier);
        if (!answer.isEmpty) co_return ProfileAnswer{answer.succeeded, {profile.key, false}};
    }
    co_return ProfileAnswer{true, {profile.key, true}};
}

Task<DataContainerControllers::ProfileAnswer> DataContainerControllers::GetProfileState(
    IProfile profile, std::string containerKey) {
    auto controller = Find(containerKey);
    if (!controller) {
        WarnMissing(containerKey);
        co_return ProfileAnswer{false, {profile.key, true}};
    }
    auto answer = co_await controller->IsProfileEmpty(profile.uniqueIdentifier);
    co_return ProfileAnswer{answer.succeeded, {profile.key, answer.isEmpty}};
}

Task<DataOperationResult> DataContainerControllers::ClearProfileData(IProfile profile) {
    auto all = controllers;
    for (auto [key, controller] : all) {
        auto result = co_await controller->ClearProfileData(profile.uniqueIdentifier);
        if (!result.IsSuccess()) co_return result;
    }
    co_return Result::Success();
}

Task<DataOperationResult> DataContainerControllers::ClearProfileData(IProfile profile,
                                                                     std::string containerKey) {
    if (auto controller = Find(containerKey)) return controller->ClearProfileData(profile.uniqueIdentifier);
    WarnMissing(containerKey);
    return FinishedTask(Result::Failure(DataErrorCodes::ContainerNotFound));
}

}  // namespace Veltrane::Data
