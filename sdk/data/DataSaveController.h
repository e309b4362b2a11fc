#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "sdk/data/DataContainerControllers.h"
#include "sdk/data/SaveRequestBatcher.h"

namespace Veltrane::Data {

struct DataSaveEvents {
    Signal<const std::string&> WillSaveContainer;  ///< the container's key
    Signal<const std::string&> SavingContainerSucceeded;
    Signal<const std::string&> SavingContainerFailed;
    Signal<const std::string&, const DataOperationResult&> SavingContainerFinished;
    Signal<const std::string&> WillSaveProperty;  ///< the property's key
    Signal<const std::string&> SavingPropertySucceeded;
    Signal<const std::string&> SavingPropertyFailed;
    Signal<const std::string&, const DataOperationResult&> SavingPropertyFinished;
    Signal<const std::string&> DataSaveError;  ///< a message
};

/// Everything that is saved passes here. A request goes to the batcher while its container is busy, else it
/// is carried out at once; properties that have moved are written to their new container before the old one
/// lets go of them. Immediate: written before the call returns, where the provider can.
class DataSaveController : public std::enable_shared_from_this<DataSaveController> {
public:
    using Result = DataOperationResult;

    DataSaveController(std::shared_ptr<Properties> properties,
                       std::shared_ptr<DataContainerControllers> controllers)
        : properties(std::move(properties)), controllers(std::move(controllers)) {}

    DataSaveEvents Events;

    void Initialize(std::string_view internalContainerKey, std::string_view batcherTypeName);
    Task<> Deinitialize();  ///< saves what was collected, and ends when nothing is being saved any more
    void ChangeConfiguration(std::string_view containerKey,
                             const Configuration::DataContainerConfigurationChange& change);

    void SaveProperty(const std::string& propertyKey, bool isImmediate,
                      const KeyResultCallback& callback = {});
    void SaveContainer(const std::string& containerKey, bool isImmediate,
                       const KeyResultCallback& callback = {});
    /// All but the internal one, with one result for all.
    void SaveAll(bool isImmediate, ResultCallback callback = {});

    // For the batcher

    Task<Result> SaveContainerExplicit(std::string containerKey, bool isImmediate);
    Task<Result> SavePropertiesExplicit(std::vector<PropertyRecord> records, bool isImmediate);
    using Begin = std::function<Task<Result>()>;  ///< called at once
    /// Answers with the save's result and lets those go on that waited for it. It counts from before its
    /// beginning: who hears of that may stop the service.
    void Run(Begin begin, ResultCallback answer);
    bool IsBusy(const std::string& containerKey) const;  ///< it, or a property in it, is being saved

private:
    class Saving;
    using Controller = DataContainerControllers::Controller;

    bool IsBatching(const Controller& controller) const;
    Task<Result> Run(Begin begin);
    Task<> Finish(Begin begin, ResultCallback answer);
    Task<Result> RequestProperty(const std::string& propertyKey, bool isImmediate);
    Task<Result> RequestContainer(const std::string& containerKey, bool isImmediate);
    Task<Result> SaveEachContainer(bool isImmediate);
    Task<Result> SavePropertyExplicit(PropertyRecord record, bool isImmediate);
    Task<Result> SaveAllContainerProperties(Controller controller, bool isImmediate);
    Task<Result> SaveMovedProperties(bool isImmediate);
    Task<Result> SaveEach(std::vector<std::string> keys, bool isImmediate);
    std::vector<std::string> ContainersOfMovedProperties() const;
    void TellContainer(const std::string& containerKey, const Result& result) const;
    void TellProperty(const std::string& propertyKey, const Result& result) const;

    const std::shared_ptr<Properties> properties;
    const std::shared_ptr<DataContainerControllers> controllers;
    std::shared_ptr<SaveRequestBatcher> saveRequestBatcher;
    std::string internalContainerKey;
    std::unordered_map<std::string, int> saves;  ///< running in each container
    int running = 0;
    std::vector<TaskSource<>> waitingForEnd;
};

}  // namespace Veltrane::Data
