#pragma once

#include <string>
#include <string_view>

#include "platform/core/TypeOf.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Advertisements {

/// For people: "AdUnitController<IRewardedAdResult>".
std::string GetTypeLabel(const Type& type);

template <class T>
std::string ClassNameOf(const T& object) {
    return GetTypeLabel(RuntimeTypeOf(object));
}

/// The generic class of that name ("Veltrane.Advertisements.AdUnitController`1") for one argument, or none.
const Type* FindGenericType(std::string_view definition, const Type& argument);

}  // namespace Veltrane::Advertisements
