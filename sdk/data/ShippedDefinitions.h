#pragma once

#include <memory>
#include <vector>

#include "sdk/data/DataConfigNode.h"

namespace Veltrane::Data {

/// Tells how containers store their data. A configuration patch can't change this for containers of the
/// shipped configuration: when the patch is gone, their data could no longer be read.
class ShippedDefinitions {
public:
    ShippedDefinitions();
    /// Returns the container's `dataContainerDefinitionHistory` from the shipped configuration. If a patch
    /// has added the container, returns the patch's.
    std::vector<Configuration::DataContainerDefinition> HistoryOf(
        const Configuration::DataContainerConfiguration& container) const;

private:
    const std::shared_ptr<Configuration::DataConfigNode> node;
};

}  // namespace Veltrane::Data
