#pragma once

#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "platform/core/Type.h"
#include "sdk/core/CoreService.h"

namespace Veltrane {
class PropertyTree;
}

namespace Veltrane::Initialization {

/// A service that the SDK starts: its types and, once created, its object.
struct CoreServiceInitializer {
    const Type* serviceType;             ///< the service's class
    const Type* serviceIdentifyingType;  ///< the identifying type, see ServiceAttributes.h
    std::shared_ptr<void> instance;      ///< the service; null until it is created
    ICoreService* service = nullptr;     ///< the same object as `instance`

    bool IsKnownAs(const Type* type) const { return type == serviceType || type == serviceIdentifyingType; }
    bool FailsCoreInitialization() const;
    std::string ToString() const { return serviceType->FullName() + " - CoreServiceInitializer"; }
};

/// Finds the services among the types and sorts them, so that each comes after those that it depends on: see
/// ServiceAttributes.h. Logs an error and returns nothing if a required service is missing or exists twice,
/// or if services depend on each other in a cycle.
std::optional<std::vector<CoreServiceInitializer>> FindServicesInOrder(std::span<const Type* const> types,
                                                                       const PropertyTree& config);

}  // namespace Veltrane::Initialization
