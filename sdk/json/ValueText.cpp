/*
 * Picks off null, strings and booleans first, so that only the remaining scalars reach JsonScalar.
 */
#include "sdk/json/ValueText.h"

#include "platform/core/TypeOf.h"
#include "sdk/json/JsonScalar.h"

namespace Veltrane {

std::string ValueText(const platform::Value& value) {
    using Serialization::JsonScalar, Serialization::JsonShape;
    if (value.IsNull()) return "null";
    // Added without quotes, so the string "null" reads the same as a null value.
    if (value.Is<std::string>()) return value.As<std::string>();
    // Capitalised, unlike the literals in JSON.
    if (value.Is<bool>()) return value.As<bool>() ? "True" : "False";
    auto& shape = JsonShape::Of(*value.Type());
    if (!shape.IsScalar()) return value.Type()->FullName();
    std::string text;
    JsonScalar::Append(text, shape, value.Data());
    return text;
}

}  // namespace Veltrane
