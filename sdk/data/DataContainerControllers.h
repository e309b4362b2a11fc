#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "sdk/data/DataContainerController.h"
#include "sdk/data/Profiles.h"

namespace Veltrane::Data {

/// The controllers of all containers, by key. One whose container has left the configuration stays, stopped.
class DataContainerControllers {
public:
    using Result = DataOperationResult;
    using Controller = std::shared_ptr<DataContainerController>;

    explicit DataContainerControllers(std::shared_ptr<Properties> properties)
        : properties(std::move(properties)) {}

    DataContainerEvents& Events() const { return *events; }
    const OrderedMap<std::string, Controller>& Controllers() const { return controllers; }
    Controller Find(std::string_view containerKey) const;

    /// A new controller, which replaces an earlier one and starts unless the configuration leaves that to
    /// others.
    void InitializeDataContainerController(const Configuration::ContainerConfiguration& configuration,
                                           std::string_view profileIdentifier);
    void DeinitializeDataContainerControllers();
    Task<Result> InitializeDataContainer(std::string containerKey);
    bool DeinitializeDataContainer(std::string_view containerKey);

    Task<Result> CanSave(std::string containerKey);
    Task<Result> ClearAll();
    Task<Result> Clear(std::string containerKey);

    /// None, and a logged warning, when some property is in no container.
    std::vector<std::string> ContainersOf(const std::vector<PropertyRecord>& records) const;

    struct ProfileAnswer {
        bool succeeded;
        ProfileState state;
    };
    Task<ProfileAnswer> GetProfileState(IProfile profile);  ///< over all containers
    Task<ProfileAnswer> GetProfileState(IProfile profile, std::string containerKey);
    Task<Result> ClearProfileData(IProfile profile);
    Task<Result> ClearProfileData(IProfile profile, std::string containerKey);

private:
    const std::shared_ptr<Properties> properties;
    const std::shared_ptr<DataContainerEvents> events = std::make_shared<DataContainerEvents>();
    OrderedMap<std::string, Controller> controllers;
};

}  // namespace Veltrane::Data
