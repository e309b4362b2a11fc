#pragma once

#include <memory>
#include <string_view>

#include "platform/core/TypeOf.h"
#include "sdk/json/ReflectionUtility.h"

namespace Veltrane::Data {

/// Creates an object of a class that the configuration names. Returns null if there is no such class, or if
/// it isn't derived from T.
template <class T>
std::shared_ptr<T> CreateNamed(std::string_view typeName) {
    auto type = ReflectionUtility::GetTypeIncludingFormerNames(typeName);
    if (!type || !type->CanCreate() || !type->IsAssignableTo(TypeOf<T>())) return nullptr;
    return ReflectionUtility::CreateAs<T>(*type);
}

}  // namespace Veltrane::Data
