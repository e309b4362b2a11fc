#pragma once

#include <memory>

#include "sdk/json/SmartProperty.h"

namespace Veltrane::Serialization {

enum class JsonObjectType : int32_t { String = 0, Object = 1, Number = 2, Boolean = 3, Array = 4, Null = 5 };

/// A leaf of a PropertyTree that remembers its type in JSON, so that it is written in the same form again. A
/// plain TextProperty is written as a string.
class JsonProperty final : public TextProperty {
public:
    JsonProperty() = default;  ///< creates a property whose value is null
    explicit JsonProperty(NullableString text, JsonObjectType type = JsonObjectType::String)
        : TextProperty(std::move(text)), ObjectType(type), EnquoteValue(type == JsonObjectType::String) {}

    JsonObjectType ObjectType = JsonObjectType::String;
    bool EnquoteValue = false;  ///< whether the text is written in quotes and escaped
    /// Marks a value that no longer exists, because a configuration patch was undone. It remains in the tree
    /// as null, but an object that is read from the tree gets its default value instead.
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

    /// Replaces the text and its type without notifying listeners.
    void Become(std::string_view text, JsonObjectType type) {
        storedValue.emplace(text);
        ObjectType = type;
        EnquoteValue = type == JsonObjectType::String;
    }

    /// Casts a leaf to JsonProperty; null if it is a plain TextProperty.
    static const JsonProperty* From(const TextProperty& leaf) {
        return typeid(leaf) == typeid(JsonProperty) ? static_cast<const JsonProperty*>(&leaf) : nullptr;
    }
};

}  // namespace Veltrane::Serialization
