#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "sdk/data/DataContainer.h"

namespace Veltrane::Data {

class DataContainerUtility {
public:
    using Containers = std::vector<std::shared_ptr<IReadonlyDataContainer>>;

    /// Creates a container of the class that fits the formatter. Null if the type isn't a formatter.
    static std::shared_ptr<DataContainer> CreateDataContainer(std::string_view formatterTypeName);
    /// Creates the container that the configuration describes under this key, but with `provider` instead of
    /// the configured data provider. Returns null if the configuration has no such container.
    static std::shared_ptr<IReadonlyDataContainer> CreateAndSetupDataContainer(
        std::string_view dataContainerKey, std::shared_ptr<IDataProvider> provider);

    /// Returns the containers in these conflicts that aren't initialized yet. The alternative container of a
    /// conflict comes before the current one.
    static Containers SelectUninitializedDataContainers(const ContainerConflicts& conflicts);
    /// Initializes containers for reading only, one after the other. Stops at the first failure.
    static Task<DataOperationResult> InitializeContainersSequentially(Containers containers);
};

}  // namespace Veltrane::Data
