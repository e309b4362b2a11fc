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
    Signal<const std::string&> DataSaveError;  ///< the error message
};

/// Carries out all save requests, normally at once. While a container is being saved, or if it has
/// `enableSaveBatching` on, a SaveRequestBatcher collects its requests and saves them together. If properties
/// have moved to another container, the new container is saved before the old one, so that the properties
/// can't get lost. If `isImmediate` is true, the data is written before the method returns, provided that the
/// data provider supports this.
class DataSaveController : public std::enable_shared_from_this<DataSaveController> {
public:
    using Result = DataOperationResult;

    DataSaveController(std::shared_ptr<Properties> properties,
                       std::shared_ptr<DataContainerControllers> controllers)
        : properties(std::move(properties)), controllers(std::move(controllers)) {}

    DataSaveEvents Events;

    void Initialize(std::string_view internalContainerKey, std::string_view batcherTypeName);
    Task<> Deinitialize();  ///< saves collected requests and waits for all saves
    void ChangeConfiguration(std::string_view containerKey,
                             const Configuration::DataContainerConfigurationChange& change);

    void SaveProperty(const std::string& propertyKey, bool isImmediate,
                      const KeyResultCallback& callback = {});
    void SaveContainer(const std::string& containerKey, bool isImmediate,
                       const KeyResultCallback& callback = {});
    /// Saves all containers except the internal one, which holds the data service's own data. The callback
    /// gets one result for all containers.
    void SaveAll(bool isImmediate, ResultCallback callback = {});

    // Used by SaveRequestBatcher

    Task<Result> SaveContainerExplicit(std::string containerKey, bool isImmediate);
    Task<Result> SavePropertiesExplicit(std::vector<PropertyRecord> records, bool isImmediate);
    using Begin = std::function<Task<Result>()>;  ///< starts a save; Run() calls it before it returns
    /// Carries out a save, calls `answer` with its result, and then begins the requests that waited for it.
    /// `begin` may call a listener that stops the service. Even then, Deinitialize() waits for this save.
    void Run(Begin begin, ResultCallback answer);
    /// Whether the container or a property in it is being saved.
    bool IsBusy(const std::string& containerKey) const;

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
    void NotifyContainer(const std::string& containerKey, const Result& result) const;
    void NotifyProperty(const std::string& propertyKey, const Result& result) const;

    const std::shared_ptr<Properties> properties;
    const std::shared_ptr<DataContainerControllers> controllers;
    std::shared_ptr<SaveRequestBatcher> saveRequestBatcher;
    std::string internalContainerKey;
    std::unordered_map<std::string, int> saves;  ///< number of running saves, by container
    int running = 0;
    std::vector<TaskSource<>> waitingForEnd;
};

}  // namespace Veltrane::Data
