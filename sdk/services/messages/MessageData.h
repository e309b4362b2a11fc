#pragma once

#include <stdexcept>
#include <string>

#include "platform/core/OrderedMap.h"
#include "sdk/json/Json.h"
#include "sdk/json/JsonProperty.h"

namespace Veltrane::Firebase {

/// Returns the members of a JSON object as texts. Members that are objects or lists are left out. Throws if a
/// member is null.
inline OrderedMap<std::string, std::string> TextsOf(const PropertyTree& object) {
    if (object.HasSequentialLayout) throw std::runtime_error("A list stands where an object should.");
    OrderedMap<std::string, std::string> texts;
    for (auto [key, property] : object.Properties()) {
        auto leaf = Serialization::JsonProperty::From(*property);
        if (!property->Value() || (leaf && leaf->ObjectType == Serialization::JsonObjectType::Null))
            throw std::runtime_error("'" + key + "' is null.");
        texts[key] = *property->Value();
    }
    return texts;
}

}  // namespace Veltrane::Firebase
