/*
 * Gathers the data conflicts of several containers and reports them to the application as one.
 * Each provider check raises dataConflictCheck and releases it at its end, while the conflicts
 * found collect in pendingDataConflict. Once the lock is free, the collected conflict goes to the
 * events, and pendingResolution starts to count the results. The status is published when the last
 * container has finished. A container must be connected by InitializeConflictResolution() before
 * its provider checks for conflicts.
 */
#include "sdk/data/DataConflictController.h"

#include "sdk/core/Core.h"
#include "sdk/data/DataContainerUtility.h"
#include "sdk/data/IDataService.h"

namespace Veltrane::Data {
namespace {

void LogNobodyListens(std::string_view where, std::string_view event) {
    Log::ErrorFormat(
        "DataService {0} Data Conflict occured, but {1} event is not subscribed to. This will cause "
        "unexpected behaviour of data. Make sure you subscribe to {1} event at initialization.",
        where, event);
}

void Append(DataContainerUtility::Containers& to, const DataContainerConflict& conflict) {
    auto more = DataContainerUtility::SelectUninitializedDataContainers(conflict.ConflictingDataContainers());
    to.insert(to.end(), more.begin(), more.end());
}

}  // namespace

void DataConflictController::InitializeConflictResolution(const std::string& key, DataContainer& container) {
    auto& provider = *container.Provider();
    connections.push_back(provider.WillCheckDataConflict.Add([this] { dataConflictCheck.Raise(); }));
    connections.push_back(provider.DataConflictChecked.Add(this, &DataConflictController::EndCheck));
    // The handler outlives this call, so it captures the key by value.
    connections.push_back(container.DataConflict.Add(
        [this, key](auto& containers, auto& actions) { AddConflict(key, containers, actions); }));
    connections.push_back(provider.DataConflictResolutionFinished.Add(
        [this, key](bool requiresRestart, auto& error) { EndResolution(key, requiresRestart, error); }));
}

// Collecting conflicts

void DataConflictController::AddConflict(const std::string& key, const ContainerConflicts& containers,
                                         const ConflictActions& actions) {
    // The first conflict creates the collection. A second one for the same key replaces the
    // earlier entry.
    if (!pendingDataConflict) pendingDataConflict = std::make_shared<IDataConflict>();
    pendingDataConflict->DataContainersConflicts[key] =
        std::make_shared<DataContainerConflict>(profiles, containers, actions);
}

void DataConflictController::EndCheck() {
    dataConflictCheck.Release();
    // The report waits until no check holds the lock, so that conflicts of several containers are
    // signaled together.
    if (dataConflictCheck.IsUnlocked() && pendingDataConflict) SignalPendingDataConflict().Detach();
}

// Reporting conflicts to the application

Task<> DataConflictController::SignalPendingDataConflict() {
    // The task is detached, so this reference keeps the controller alive while it waits.
    auto self = shared_from_this();
    DataContainerUtility::Containers containers;
    for (auto& configuration : dataContainerConfigurations) {
        if (!configuration->initializeConflictingContainers) continue;
        auto conflict = pendingDataConflict->DataContainersConflicts.Find(configuration->key);
        if (conflict) Append(containers, **conflict);
    }
    auto result = co_await DataContainerUtility::InitializeContainersSequentially(std::move(containers));

    // Taking the conflict only after the wait includes entries that were added meanwhile. It also
    // empties the member, so that just one call reports them.
    auto conflict = std::exchange(pendingDataConflict, nullptr);
    if (!conflict) co_return;  // another call has reported it while this one waited
    // This must come before any decision on the conflict, because EndResolution() drops a result
    // when there is no status object.
    pendingResolution.emplace(*conflict);
    // After a failed initialization all the conflicts end as failed, and neither conflict event is
    // raised.
    if (!result.IsSuccess()) {
        Log::Error("Failed to initialize container during conflict resolution.");
        conflict->ConflictResolutionFailed();
        co_return;
    }
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wdeprecated-declarations"
    if (!DataConflictLegacy.IsEmpty()) SignalDataConflictLegacy(conflict).Detach();
#pragma GCC diagnostic pop
    if (DataConflict.IsEmpty()) LogNobodyListens("SignalPendingDataConflict", "DataConflict");
    DataConflict.Raise(conflict);
}

Task<> DataConflictController::SignalDataConflictLegacy(std::shared_ptr<IDataConflict> conflict) {
    auto self = shared_from_this();
    Log::Info("SignalDataConflictLegacy");
    auto profileKey = Core::Data->CurrentProfileKey().value_or("");
    DataContainerUtility::Containers containers;
    for (auto [key, entry] : conflict->DataContainersConflicts) {
        // The legacy event has no argument for the profile, so each container must have a conflict
        // for the current one. The first container without it ends the task before any legacy
        // event is raised.
        if (!entry->ProfileConflictExists(profileKey)) {
            Log::Error(
                "Unable to resolve conflict. DataConflictLegacy does not support projects with multiple "
                "profiles. Use DataConflict instead.");
            co_return;
        }
        Append(containers, *entry);
    }
    Log::InfoFormat("SignalDataConflictLegacy initialize '{0}' before signaling DataConflictLegacy.",
                    containers.size());
    auto result = co_await DataContainerUtility::InitializeContainersSequentially(std::move(containers));
    Log::InfoFormat("SignalDataConflictLegacy initialize result is '{0}'.", result);
    if (!result.IsSuccess()) conflict->ConflictResolutionFailed();
    // A subscriber may decide during the event, so the loop uses a copy of the map, whose shared
    // pointers keep the entries alive.
    auto all = conflict->DataContainersConflicts;
    for (auto [key, entry] : all) {
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wdeprecated-declarations"
        // The callbacks share ownership of their entry, so a subscriber can keep them and decide
        // later. Only the first decision takes effect.
        DataConflictLegacy.Raise(key, entry->GetCurrentReadOnlyDataContainer(profileKey),
                                 entry->GetAlternativeReadOnlyDataContainer(profileKey),
                                 std::function<void()>([entry = entry] { entry->UseCurrentData(); }),
                                 std::function<void()>([entry = entry] { entry->UseAlternativeData(); }));
#pragma GCC diagnostic pop
    }
}

// End of the resolution

void DataConflictController::EndResolution(const std::string& key, bool requiresRestart,
                                           const std::string& error) {
    constexpr std::string_view here = "DataContainerControllerOnDataConflictResolutionFinished";
    Log::InfoFormat("{0} called for data container '{1}' with error = '{2}'", here, key, error);
    if (!pendingResolution) {
        Log::ErrorFormat("{0} status object is null. This should never happen", here);
        return;
    }
    pendingResolution->AddResolved(key, requiresRestart, error);
    Log::InfoFormat("{0} status object updated. Resolution status is '{1}/{2}'.", here,
                    pendingResolution->ResolvedConflictsCount(),
                    pendingResolution->ConflictingDataContainersKeys().size());
    // With two containers in conflict, the first result gives 1/2 and returns here; the second
    // gives 2/2 and publishes the status.
    if (!pendingResolution->IsComplete()) return;
    // The member is cleared before the event is raised, so the status of a new conflict that
    // starts during the event isn't erased afterwards.
    auto status = *std::exchange(pendingResolution, std::nullopt);
    if (DataConflictResolutionFinished.IsEmpty()) LogNobodyListens(here, "DataConflictResolutionFinished");
    DataConflictResolutionFinished.Raise(status);
}

}  // namespace Veltrane::Data
