#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "sdk/data/DataConflict.h"
#include "sdk/data/DataContainerController.h"
#include "sdk/util/Semaphore.h"

namespace Veltrane::Data {

/// Collects the conflicts that data providers find when they compare two copies of the data, for example on
/// the device and in a cloud. When all checks have ended, passes all conflicts to the application at once.
/// When all are resolved, reports how that ended.
class DataConflictController : public std::enable_shared_from_this<DataConflictController> {
public:
    using Container = std::shared_ptr<IReadonlyDataContainer>;

    // GCC would also warn of DataConflictLegacy in the constructor and the destructor.
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wdeprecated-declarations"
    explicit DataConflictController(std::shared_ptr<const Profiles> profiles)
        : profiles(std::move(profiles)) {}
    ~DataConflictController() = default;
#pragma GCC diagnostic pop

    /// Raised when the application has to resolve conflicts. Keep the pointer until all of them are resolved,
    /// because this class doesn't keep the object.
    Signal<const std::shared_ptr<IDataConflict>&> DataConflict;
    Signal<const IDataConflictResolutionStatus&> DataConflictResolutionFinished;
    /// The older form of DataConflict, which supports a single profile. Raised for each container, with its
    /// key, its current and its alternative version, and two functions, which choose the current or the
    /// alternative version.
    [[deprecated(
        "DataConflictLegacy is obsolete and will be removed in the future. Use new DataConflict instead.")]]
    Signal<const std::string&, const Container&, const Container&, const std::function<void()>&,
           const std::function<void()>&> DataConflictLegacy;

    void Initialize(std::vector<Configuration::ContainerConfiguration> configurations) {
        dataContainerConfigurations = std::move(configurations);
    }
    void InitializeConflictResolution(const std::string& containerKey, DataContainer& container);
    /// Stops listening for conflicts in all containers.
    void DeinitializeConflictResolution() { connections.clear(); }
    bool IsResolvingConflict() const { return pendingResolution.has_value(); }

private:
    void AddConflict(const std::string& containerKey, const ContainerConflicts& containers,
                     const ConflictActions& actions);
    void EndCheck();
    Task<> SignalPendingDataConflict();
    Task<> SignalDataConflictLegacy(std::shared_ptr<IDataConflict> conflict);
    void EndResolution(const std::string& containerKey, bool requiresRestart, const std::string& error);

    const std::shared_ptr<const Profiles> profiles;
    std::vector<Configuration::ContainerConfiguration> dataContainerConfigurations;
    std::vector<ScopedConnection> connections;
    Semaphore dataConflictCheck;
    std::shared_ptr<IDataConflict> pendingDataConflict;
    std::optional<IDataConflictResolutionStatus> pendingResolution;
};

}  // namespace Veltrane::Data
