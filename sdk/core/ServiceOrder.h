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

/// One service on its way from a class to a running object.
struct CoreServiceInitializer {
    const Type* serviceType;             ///< its class
    const Type* serviceIdentifyingType;  ///< by which others know it
    std::shared_ptr<void> instance;      ///< of the class; none until it is created
    ICoreService* service = nullptr;     ///< the same

    bool IsKnownAs(const Type* type) const { return type == serviceType || type == serviceIdentifyingType; }
    bool FailsCoreInitialization() const;
    std::string ToString() const { return serviceType->FullName() + " - CoreServiceInitializer"; }
};

/// Finds the services among the types and puts each behind those that it depends on, see ServiceAttributes.h.
/// None, and logged errors, when a required service is missing or there twice, or when they depend on each
/// other in a ring.
std::optional<std::vector<CoreServiceInitializer>> FindServicesInOrder(std::span<const Type* const> types,
                                                                       const PropertyTree& config);

}  // namespace Veltrane::Initialization
