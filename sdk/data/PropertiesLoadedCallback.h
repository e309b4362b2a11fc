#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "platform/core/Task.h"
#include "sdk/data/DataOperationResult.h"
#include "sdk/data/Properties.h"

namespace Veltrane::Data {

/// Gives a data provider access to the properties of its container.
class IDataContainerController {
public:
    virtual ~IDataContainerController() = default;

    template <class T>
    std::shared_ptr<SmartProperty<T>> GetProperty(std::string_view key) {
        return Registry().GetProperty<T>(key, T(), Key());
    }
    virtual Task<DataOperationResult> SaveProperty(std::string propertyKey) = 0;

protected:
    virtual ContainerKey Key() const = 0;
    virtual Properties& Registry() = 0;
};

/// Implemented by data providers that have something to do after the properties of their container were
/// loaded. The initialization of the container waits for the task and ends with its result.
class IDataContainerControllerPropertiesLoadedCallback {
public:
    virtual ~IDataContainerControllerPropertiesLoadedCallback() = default;
    virtual Task<DataOperationResult> OnPropertiesLoaded(IDataContainerController& controller) = 0;
};

}  // namespace Veltrane::Data
