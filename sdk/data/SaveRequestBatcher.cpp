/*
 * Gathers save requests per container in `batches` and turns them into one save, whose result
 * completes the tasks that the callers hold. A request first joins its batch, then either opens a
 * batching window or saves at once. Both ways lead to SaveBatchedRequests, which empties the batch
 * before it starts the save. Initialize must come first, because the other methods use its
 * pointers unchecked. The subclasses at the end differ in how they wait for the window to end.
 */
#include "sdk/data/SaveRequestBatcher.h"

#include "platform/core/TypeRegistry.h"
#include "sdk/core/Core.h"
#include "sdk/data/DataSaveController.h"
#include "sdk/host/BehaviourHost.h"

namespace Veltrane::Data {

// Keeps only the addresses, so both objects must outlive the batcher.
void SaveRequestBatcher::Initialize(const DataContainerControllers& all, DataSaveController& saves) {
    controllers = &all;
    saveController = &saves;
}

void SaveRequestBatcher::ChangeContainerConfiguration(
    std::string_view containerKey, const Configuration::DataContainerConfigurationChange& change) {
    Log::InfoFormat("Save Request Batcher change configuration of '{0}'", containerKey);
    if (controllers->Find(containerKey)) {
        // Read when a window opens, so a window that is already open keeps its length.
        batches[std::string(containerKey)].duration = change.SaveBatchingDuration;
    } else {
        Log::ErrorFormat("Unknown Data Container '{0}'", containerKey);
    }
}

// Collecting requests. Requests for the same container or the same property share one task.

Task<DataOperationResult> SaveRequestBatcher::CollectContainer(const std::string& containerKey) {
    auto& request = batches[containerKey].containerRequest;
    if (!request) request.emplace();
    return request->Task();
}

Task<DataOperationResult> SaveRequestBatcher::CollectProperty(const PropertyRecord& record) {
    auto& requests = batches[record->CurrentDataContainerKey()].propertyRequests;
    // TryAdd keeps an existing entry, so a repeated request gets the task of the first one. The
    // entry also holds the record, which keeps the address used as the key valid.
    requests.TryAdd(record.get(), {record, {}});
    return requests.Find(record.get())->source.Task();
}

Task<DataOperationResult> SaveRequestBatcher::BatchContainerSave(const std::string& containerKey) {
    Log::InfoFormat("Batching save container request for container '{0}'", containerKey);
    auto answer = CollectContainer(containerKey);
    BeginBatch(containerKey);
    return answer;
}

Task<DataOperationResult> SaveRequestBatcher::BatchPropertySave(const PropertyRecord& record) {
    Log::InfoFormat("Batching save property request for property '{0}'", record->Key);
    auto answer = CollectProperty(record);
    BeginBatch(record->CurrentDataContainerKey());
    return answer;
}

Task<DataOperationResult> SaveRequestBatcher::SaveContainerImmediate(const std::string& containerKey) {
    Log::InfoFormat("Saving all batched request immediately for container '{0}'", containerKey);
    // Collecting comes first: SaveBatchedRequests takes out what is in the batch, and would miss a
    // request added afterwards.
    auto answer = CollectContainer(containerKey);
    SaveBatchedRequests(containerKey, true);
    return answer;
}

Task<DataOperationResult> SaveRequestBatcher::SavePropertyImmediate(const PropertyRecord& record) {
    Log::InfoFormat("Saving all batched request immediately for container of property '{0}'", record->Key);
    auto answer = CollectProperty(record);
    SaveBatchedRequests(record->CurrentDataContainerKey(), true);
    return answer;
}

// The batching window. The first request opens it, and later requests don't extend it.

void SaveRequestBatcher::BeginBatch(const std::string& containerKey) {
    auto& batch = batches[containerKey];
    auto controller = controllers->Find(containerKey);
    // Without a window the request just stays in the batch, until
    // SaveBatchedRequestsOfIdleContainers or another save of the container picks it up.
    if (batch.window || !controller || !controller->Configuration().enableSaveBatching) return;
    // With 5 configured and a changed duration of 2, a first request at 0 s and another at 1.5 s
    // are both saved at 2 s.
    auto duration = batch.duration.value_or(controller->Configuration().saveBatchingDuration);
    // Copies the key, because the caller's string may be gone when the window ends. The batch owns
    // the window, so destroying the batcher cancels the call.
    batch.window = Wait(duration, [this, containerKey] { SaveBatchedRequests(containerKey, false); });
}

// Carrying out the collected requests

void SaveRequestBatcher::SaveBatchedRequests(const std::string& containerKey, bool isImmediate) {
    auto batch = batches.Find(containerKey);
    if (!batch) return;
    // Taking the window out closes it: it is destroyed on return, which cancels a wait that is
    // still running. The batch itself stays, because it holds `duration`. Requests that arrive
    // from here on form the next batch.
    auto window = std::exchange(batch->window, nullptr);
    auto container = std::exchange(batch->containerRequest, std::nullopt);
    auto properties = std::exchange(batch->propertyRequests, {});
    if (!container && properties.empty()) return;

    std::vector<PropertyRecord> records;
    for (auto [address, request] : properties) records.push_back(request.record);
    if (container) Log::InfoFormat("Executing batched save call for container '{0}'", containerKey);
    // A container request covers the property requests too. Two container requests and one for a
    // property lead to a single SaveContainerExplicit and two completed sources. The lambda refers
    // to local variables and moves `records` away, so it must run before this function returns,
    // and only once.
    auto begin = [&] {
        return container ? saveController->SaveContainerExplicit(containerKey, isImmediate)
                         : saveController->SavePropertiesExplicit(std::move(records), isImmediate);
    };
    // Captures copies, so it can run after this function has returned. Succeed passes the result
    // on unexamined: callers must look at the result itself to learn how the save went.
    saveController->Run(begin, [container, properties](const Result& result) {
        for (auto [address, request] : properties) request.source.Succeed(result);
        if (container) container->Succeed(result);
    });
}

void SaveRequestBatcher::SaveAllBatchedRequests() {
    // Copies the keys first, because a save may complete tasks whose handlers add batches, which
    // would disturb a loop over the map.
    std::vector<std::string> keys;
    for (auto [key, batch] : batches) keys.push_back(key);
    for (auto& key : keys) SaveBatchedRequests(key, true);
}

void SaveRequestBatcher::SaveBatchedRequestsOfIdleContainers() {
    std::vector<std::string> keys;
    for (auto [key, batch] : batches) {
        // Finds requests that no window will carry out, such as those made with batching turned
        // off. Those of a busy container stay collected for a later call.
        if (!batch.window && !batch.IsEmpty() && !saveController->IsBusy(key)) keys.push_back(key);
    }
    for (auto& key : keys) SaveBatchedRequests(key, false);
}

void RegisterSaveRequestBatcher(TypeRegistry& types) {
    types.Add<SaveRequestBatcher>("Veltrane.Data.SaveRequestBatcher");
    types.Add<TaskSaveRequestBatcher, SaveRequestBatcher>("TaskSaveRequestBatcher");
    types.Add<RoutineSaveRequestBatcher, SaveRequestBatcher>("RoutineSaveRequestBatcher");
}

}  // namespace Veltrane::Data

using namespace Veltrane;

std::shared_ptr<void> TaskSaveRequestBatcher::Wait(float seconds, std::function<void()> end) {
    // Adds cancelling on destruction, which Wait() promises for the object it returns.
    struct Source : CancellationSource {
        ~Source() { Cancel(); }
    };
    auto source = std::make_shared<Source>();
    auto delay = Delay(seconds, source->Token());
    // Runs after a cancelled delay as well, so `end` is called only if the delay didn't fail. An
    // immediate save during an open window leads to the warning, not to a second save.
    delay.WhenDone([delay, end = std::move(end)] {
        if (!delay.HasFailed()) return end();
        Log::Warning("The batching task cancellation exception occured: 'The operation was cancelled.'");
    });
    return source;
}

namespace {

// Takes its parameters by value, because the coroutine still needs them after it was suspended.
Routine CallAfter(float seconds, std::function<void()> call) {
    co_yield RealSeconds(seconds);
    call();
}

}  // namespace

std::shared_ptr<void> RoutineSaveRequestBatcher::Wait(float seconds, std::function<void()> end) {
    auto host = Core::GetService<Host::IBehaviourHostService>();
    auto running = host->StartRoutine(CallAfter(seconds, std::move(end)));
    // Serves as the deleter of the returned pointer: it ignores the address and stops the routine.
    // It looks the host up again, because the service may be gone by then.
    auto stop = [running](void*) {
        auto host = Core::GetService<Host::IBehaviourHostService>();
        if (host && running.IsRunning()) host->StopRoutine(running);
    };
    return {this, stop};  // any pointer but null, which would mean that no window is open
}
