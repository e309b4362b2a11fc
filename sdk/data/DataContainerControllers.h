#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "sdk/data/DataContainerController.h"
#include "sdk/data/Profiles.h"

namespace Veltrane::Data {

/// The controllers of all containers, by the container's key. If a container is removed from the
/// configuration while the SDK runs, its controller stays in use.
class DataContainerControllers {
public:
    using Result = DataOperationResult;
    using Controller = std::shared_ptr<DataContainerController>;

    explicit DataContainerControllers(std::shared_ptr<Properties> properties)
        : properties(std::move(properties)) {}

    DataContainerEvents& Events() const { return *events; }
    const OrderedMap<std::string, Controller>& Controllers() const { return controllers; }
    Controller Find(std::string_view containerKey) const;

    /// Creates the controller of a container. If the container already has a controller, the new one replaces
    /// it. Also initializes the container if its `initializeAutomatically` is on.
    void InitializeDataContainerController(const Configuration::ContainerConfiguration& configuration,
                                           DataContainerController::History history,
                                           std::string_view profileIdentifier);
    void DeinitializeDataContainerControllers();
    Task<Result> InitializeDataContainer(std::string containerKey);
    bool DeinitializeDataContainer(std::string_view containerKey);

    Task<Result> CanSave(std::string containerKey);
    Task<Result> ClearAll();
    Task<Result> Clear(std::string containerKey);

    /// The keys of the containers to which the properties belong. If a property has no container, logs a
    /// warning and returns an empty list.
    std::vector<std::string> ContainersOf(const std::vector<PropertyRecord>& records) const;

    struct ProfileAnswer {
        bool succeeded;
        ProfileState state;
    };
    Task<ProfileAnswer> GetProfileState(IProfile profile);  ///< IsEmpty is true if no container has data
    Task<ProfileAnswer> GetProfileState(IProfile profile, std::string containerKey);
    Task<Result> ClearProfileData(IProfile profile);
    Task<Result> ClearProfileData(IProfile profile, std::string containerKey);

private:
    const std::shared_ptr<Properties> properties;
    const std::shared_ptr<DataContainerEvents> events = std::make_shared<DataContainerEvents>();
    OrderedMap<std::string, Controller> controllers;
};

}  // namespace Veltrane::Data
