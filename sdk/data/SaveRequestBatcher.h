#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "sdk/data/DataContainerControllers.h"

namespace Veltrane::Data {

class DataSaveController;

/// Collects save requests while a container is busy, or while its batching window is open, and makes one save
/// of them. Each request gets that save's result. How the window waits is up to the derived class.
class SaveRequestBatcher {
public:
    using Result = DataOperationResult;
    virtual ~SaveRequestBatcher() = default;
    void Initialize(const DataContainerControllers& controllers, DataSaveController& saveController);

    void ChangeContainerConfiguration(std::string_view containerKey,
                                      const Configuration::DataContainerConfigurationChange& change);
    Task<Result> BatchContainerSave(const std::string& containerKey);
    Task<Result> BatchPropertySave(const PropertyRecord& record);
    /// With all that has been collected for the container.
    Task<Result> SaveContainerImmediate(const std::string& containerKey);
    Task<Result> SavePropertyImmediate(const PropertyRecord& record);

    void SaveAllBatchedRequests();
    void SaveBatchedRequestsOfIdleContainers();  ///< but for those with an open window

protected:
    /// Calls once the real time is over, unless what it returns is gone by then.
    virtual std::shared_ptr<void> Wait(float seconds, std::function<void()> end) = 0;

private:
    struct PropertyRequest {
        PropertyRecord record;
        TaskSource<Result> source;
    };
    struct ContainerBatchInfo {
        std::optional<TaskSource<Result>> containerRequest;
        OrderedMap<const PropertyData*, PropertyRequest> propertyRequests;
        std::shared_ptr<void> window;
        std::optional<float> duration;  ///< instead of the configured one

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

/// Waits by an awaited delay.
class TaskSaveRequestBatcher : public Veltrane::Data::SaveRequestBatcher {
protected:
    std::shared_ptr<void> Wait(float seconds, std::function<void()> end) override;
};

/// Waits by a routine of the behaviour host.
class RoutineSaveRequestBatcher : public Veltrane::Data::SaveRequestBatcher {
protected:
    std::shared_ptr<void> Wait(float seconds, std::function<void()> end) override;
};
