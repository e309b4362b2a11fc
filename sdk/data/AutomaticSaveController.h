#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "sdk/data/DataSaveController.h"

namespace Veltrane::Data {

/// Saves each container automatically, according to its SavingMode.
class AutomaticSaveController {
public:
    AutomaticSaveController(std::shared_ptr<Properties> properties,
                            std::shared_ptr<DataContainerControllers> controllers,
                            std::shared_ptr<DataSaveController> saveController);

    void AttachSaveEvents();
    void DetachSaveEvents();
    void UpdateConfigSettings();  ///< calls AttachSaveEvents() again if a container's mode has changed

private:
    void SaveContainers();
    bool IsAggressive(const PropertyData& record) const;
    void Follow(PropertyData& record);
    void SaveProperty(PropertyData& record, std::string_view reason);

    const std::shared_ptr<Properties> properties;
    const std::shared_ptr<DataContainerControllers> controllers;
    const std::shared_ptr<DataSaveController> saveController;
    OrderedMap<std::string, SavingMode> modes;  ///< the mode of each container at the last AttachSaveEvents()
    std::vector<ScopedConnection> connections;
    struct Followed {
        const ISmartProperty* property = nullptr;
        ScopedConnection connection;
    };
    std::unordered_map<const PropertyData*, Followed> followed;  ///< properties that are saved at each change
};

}  // namespace Veltrane::Data
