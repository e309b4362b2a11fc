#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "platform/core/Task.h"
#include "sdk/data/DataOperationResult.h"
#include "sdk/data/Properties.h"

namespace Veltrane::Data {

/// A container as its provider sees it.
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

/// For a provider that has a step of its own to do once its container's properties are there. The container's
/// start ends with the result.
class IDataContainerControllerPropertiesLoadedCallback {
public:
    virtual ~IDataContainerControllerPropertiesLoadedCallback() = default;
    virtual Task<DataOperationResult> OnPropertiesLoaded(IDataContainerController& controller) = 0;
};

}  // namespace Veltrane::Data
