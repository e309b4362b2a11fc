#pragma once

#include <string>
#include <string_view>

#include "platform/core/TypeOf.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Advertisements {

/// The type's name for logs and for the tester overlay: "AdUnitController<IRewardedAdResult>".
std::string GetTypeLabel(const Type& type);

template <class T>
std::string ClassNameOf(const T& object) {
    return GetTypeLabel(RuntimeTypeOf(object));
}

/// Finds a registered instance of a class template, for example AdUnitController<IRewardedAdResult>.
/// `definition` is the template's registered name, here "Veltrane.Advertisements.AdUnitController`1". Returns
/// null if there is none.
const Type* FindGenericType(std::string_view definition, const Type& argument);

}  // namespace Veltrane::Advertisements
