#include "sdk/data/ShippedDefinitions.h"

#include "sdk/config/ConfigTools.h"
#include "sdk/log/Log.h"

namespace Veltrane::Data {

using Configuration::DataConfigNode;

ShippedDefinitions::ShippedDefinitions()
    : node(ConfigTools::LoadUnpatched(DataConfigNode::ConfigKey)->GetConfigNode<DataConfigNode>()) {
    node->UpgradeVersion();
}

std::vector<Configuration::DataContainerDefinition> ShippedDefinitions::HistoryOf(
    const Configuration::DataContainerConfiguration& container) const {
    auto& present = container.dataContainerDefinitionHistory;
    for (auto& shipped : node->Containers()) {
        if (shipped->key != container.key) continue;
        if (shipped->dataContainerDefinitionHistory != present) {
            Log::WarningFormat(
                "The configuration patch has another dataContainerDefinitionHistory for data container "
                "'{0}'. It is ignored, because without the patch, the data could no longer be read.",
                container.key);
        }
        return shipped->dataContainerDefinitionHistory;
    }
    return present;
}

}  // namespace Veltrane::Data
