#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "sdk/data/DataContainer.h"

namespace Veltrane::Data {

class DataContainerUtility {
public:
    using Containers = std::vector<std::shared_ptr<IReadonlyDataContainer>>;

    /// The kind that goes with the formatter; none for any other type.
    static std::shared_ptr<DataContainer> CreateDataContainer(std::string_view formatterTypeName);
    /// A configured container's kind over another provider.
    static std::shared_ptr<IReadonlyDataContainer> CreateAndSetupDataContainer(
        std::string_view dataContainerKey, std::shared_ptr<IDataProvider> provider);

    /// For each pair the alternative one first.
    static Containers SelectUninitializedDataContainers(const ContainerConflicts& conflicts);
    /// One after the other, to be read only. The first failure ends it.
    static Task<DataOperationResult> InitializeContainersSequentially(Containers containers);
};

}  // namespace Veltrane::Data
