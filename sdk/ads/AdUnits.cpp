/*
 * Finds ad units by reflection: an interface derived from IAdResult counts as one only if
 * GetControllerTypes() finds a type that inherits AdUnitController`1 for it.
 */
#include "sdk/ads/AdUnits.h"

#include "sdk/ads/AdResult.h"
#include "sdk/ads/TypeLabel.h"
#include "sdk/json/ReflectionUtility.h"

namespace Veltrane::Advertisements {

std::vector<const Type*> GetControllerTypes(const Type& resultType) {
    auto base = FindGenericType("Veltrane.Advertisements.AdUnitController`1", resultType);
    return base ? ReflectionUtility::GetInheritingTypes(*base) : std::vector<const Type*>();
}

std::vector<const Type*> GetAdResultTypes() {
    // Interfaces have to be requested here, because the filter below keeps nothing else.
    auto units = ReflectionUtility::GetInheritingTypes(TypeOf<IAdResult>(),
                                                       {.includeAbstract = true, .includeInterfaces = true});
    std::erase_if(units, [](auto type) { return !type->IsInterface() || GetControllerTypes(*type).empty(); });
    return units;
}

}  // namespace Veltrane::Advertisements
