#pragma once

#include <memory>

#include "sdk/json/SmartProperty.h"

namespace Veltrane::Serialization {

enum class JsonObjectType : int32_t { String = 0, Object = 1, Number = 2, Boolean = 3, Array = 4, Null = 5 };

/// A leaf that knows what it was in its JSON text, so that it can be written back as the same. A plain
/// TextProperty counts as a string.
class JsonProperty final : public TextProperty {
public:
    JsonProperty() = default;  ///< holds none
    explicit JsonProperty(NullableString text, JsonObjectType type = JsonObjectType::String)
        : TextProperty(std::move(text)), ObjectType(type), EnquoteValue(type == JsonObjectType::String) {}

    JsonObjectType ObjectType = JsonObjectType::String;
    bool EnquoteValue = false;  ///< written in quotes and escaped, not as it is
    /// Reads and is written as null, but only keeps the place of a value that is there no more: an object
    /// that is read from the tree has its default for it.
    bool IsWithdrawn = false;

    static bool IsAbsent(const TextProperty& leaf) {
        auto known = From(leaf);
        return known && known->IsWithdrawn && leaf.Value() == "null";
    }
    static std::shared_ptr<JsonProperty> Withdrawn() {
        auto property = std::make_shared<JsonProperty>("null", JsonObjectType::Null);
        property->IsWithdrawn = true;
        return property;
    }

    /// Another text of another kind. Nobody is told.
    void Become(std::string_view text, JsonObjectType type) {
        storedValue.emplace(text);
        ObjectType = type;
        EnquoteValue = type == JsonObjectType::String;
    }

    /// The leaf as a JsonProperty, or none.
    static const JsonProperty* From(const TextProperty& leaf) {
        return typeid(leaf) == typeid(JsonProperty) ? static_cast<const JsonProperty*>(&leaf) : nullptr;
    }
};

}  // namespace Veltrane::Serialization
