#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "sdk/data/DataContainerControllers.h"

namespace Veltrane::Data {

class DataSaveController;

/// Collects save requests for a container and carries them out as one save. Each request gets the result of
/// that save. Requests are collected while the container is being saved. With `enableSaveBatching`, they are
/// also collected in a batching window, which is open for `saveBatchingDuration` after the first request.
class SaveRequestBatcher {
public:
    using Result = DataOperationResult;
    virtual ~SaveRequestBatcher() = default;
    void Initialize(const DataContainerControllers& controllers, DataSaveController& saveController);

    void ChangeContainerConfiguration(std::string_view containerKey,
                                      const Configuration::DataContainerConfigurationChange& change);
    Task<Result> BatchContainerSave(const std::string& containerKey);
    Task<Result> BatchPropertySave(const PropertyRecord& record);
    /// Saves at once, together with all requests that were collected for the container.
    Task<Result> SaveContainerImmediate(const std::string& containerKey);
    Task<Result> SavePropertyImmediate(const PropertyRecord& record);

    void SaveAllBatchedRequests();
    /// Skips containers that are being saved or that have an open batching window.
    void SaveBatchedRequestsOfIdleContainers();

protected:
    /// Calls `end` after `seconds` of real time. Destroying the returned object cancels the call.
    virtual std::shared_ptr<void> Wait(float seconds, std::function<void()> end) = 0;

private:
    struct PropertyRequest {
        PropertyRecord record;
        TaskSource<Result> source;
    };
    struct ContainerBatchInfo {
        std::optional<TaskSource<Result>> containerRequest;
        OrderedMap<const PropertyData*, PropertyRequest> propertyRequests;
        std::shared_ptr<void> window;   ///< the batching window, from Wait(); null if it isn't open
        std::optional<float> duration;  ///< seconds; if null, the configured duration is used

        bool IsEmpty() const { return !containerRequest && propertyRequests.empty(); }
    };

    Task<Result> CollectContainer(const std::string& containerKey);
    Task<Result> CollectProperty(const PropertyRecord& record);
    void BeginBatch(const std::string& containerKey);
    void SaveBatchedRequests(const std::string& containerKey, bool isImmediate);

    const DataContainerControllers* controllers = nullptr;
    DataSaveController* saveController = nullptr;
    OrderedMap<std::string, ContainerBatchInfo> batches;
};

}  // namespace Veltrane::Data

/// Uses a Task to wait for the end of the batching window.
class TaskSaveRequestBatcher : public Veltrane::Data::SaveRequestBatcher {
protected:
    std::shared_ptr<void> Wait(float seconds, std::function<void()> end) override;
};

/// Uses a Routine, which IBehaviourHostService runs, to wait for the end of the batching window.
class RoutineSaveRequestBatcher : public Veltrane::Data::SaveRequestBatcher {
protected:
    std::shared_ptr<void> Wait(float seconds, std::function<void()> end) override;
};
