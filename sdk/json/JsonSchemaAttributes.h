#pragma once

// Markers that describe configuration fields in the JSON schema for editing tools. The running program
// doesn't use them. For example:
//
//     type.Field<&Node::volume>(JsonMinimumAttribute(0), JsonMaximumAttribute(1));

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "platform/core/Math.h"
#include "platform/core/Type.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Serialization::JsonSchema {

/// A marker that suits only some types of fields. Validate() returns whether it suits the given type.
class IJsonAttributeValidation {
public:
    virtual ~IJsonAttributeValidation() = default;
    virtual bool Validate(const Type& fieldType) const = 0;
};

/// Base class of markers that can be combined on one field. The editor draws the field once, with all of
/// them.
struct JsonMultiPropertyAttribute {
    virtual ~JsonMultiPropertyAttribute() = default;
    virtual std::string BuildLabel(std::string label) const { return label; }

    std::vector<std::shared_ptr<JsonMultiPropertyAttribute>> customAttributesList;
};

/// Base class of markers for text fields that can be combined on one field.
struct JsonStringMultiPropertyAttribute : JsonMultiPropertyAttribute {};

// Markers for numeric fields

struct JsonMinimumAttribute : JsonMultiPropertyAttribute, IJsonAttributeValidation {
    explicit JsonMinimumAttribute(float value, bool exclusive = false) : value(value), exclusive(exclusive) {}
    std::string_view SchemaPropertyName() const { return exclusive ? "exclusiveMinimum" : "minimum"; }
    bool Validate(const Type& fieldType) const override;  ///< true for all numeric types

    float value;
    bool exclusive;  ///< whether `value` itself is already too small
};

struct JsonMaximumAttribute : JsonMultiPropertyAttribute, IJsonAttributeValidation {
    explicit JsonMaximumAttribute(float value, bool exclusive = false) : value(value), exclusive(exclusive) {}
    std::string_view SchemaPropertyName() const { return exclusive ? "exclusiveMaximum" : "maximum"; }
    bool Validate(const Type& fieldType) const override;  ///< true for all numeric types

    float value;
    bool exclusive;  ///< whether `value` itself is already too large
};

struct JsonMultipleOfAttribute : IJsonAttributeValidation {
    explicit JsonMultipleOfAttribute(float value) : value(value) {}
    static constexpr std::string_view SchemaPropertyName = "multipleOf";
    bool Validate(const Type&) const override { return value > 0; }

    float value;
};

// Markers with limits for values that an algorithm of the editing tools proposes

struct JsonAlgorithmMinimumAttribute : JsonMultiPropertyAttribute {
    explicit JsonAlgorithmMinimumAttribute(float value, bool exclusive = false)
        : value(value), exclusive(exclusive) {}
    std::string_view SchemaPropertyName() const {
        return exclusive ? "algorithmExclusiveMinimum" : "algorithmMinimum";
    }

    float value;
    bool exclusive;
};

struct JsonAlgorithmMaximumAttribute : JsonMultiPropertyAttribute {
    explicit JsonAlgorithmMaximumAttribute(float value, bool exclusive = false)
        : value(value), exclusive(exclusive) {}
    std::string_view SchemaPropertyName() const {
        return exclusive ? "algorithmExclusiveMaximum" : "algorithmMaximum";
    }

    float value;
    bool exclusive;
};

struct JsonAlgorithmDeviationAttribute : JsonMultiPropertyAttribute {
    explicit JsonAlgorithmDeviationAttribute(float value) : value(value) {}
    static constexpr std::string_view SchemaPropertyName = "algorithmDeviation";

    float value;
};

struct JsonAlgorithmPercentageDeviationAttribute : JsonMultiPropertyAttribute {
    explicit JsonAlgorithmPercentageDeviationAttribute(float value) : value(value) {}
    static constexpr std::string_view SchemaPropertyName = "algorithmPercentageDeviation";

    float value;
};

// Markers for text fields

struct JsonMinLengthAttribute : JsonStringMultiPropertyAttribute {
    explicit JsonMinLengthAttribute(int32_t minLength) : minLength(minLength) {}
    static constexpr std::string_view SchemaPropertyName = "minLength";

    int32_t minLength;
    Color newColor{1, 0, 0, 1};  ///< the editor's color for the field
};

struct JsonMaxLengthAttribute : JsonStringMultiPropertyAttribute {
    explicit JsonMaxLengthAttribute(int32_t maxLength) : maxLength(maxLength) {}
    static constexpr std::string_view SchemaPropertyName = "maxLength";

    int32_t maxLength;
    Color newColor{1, 0, 0, 1};
};

struct JsonPatternAttribute : JsonStringMultiPropertyAttribute {
    explicit JsonPatternAttribute(std::string pattern) : pattern(std::move(pattern)) {}
    static constexpr std::string_view SchemaPropertyName = "pattern";

    std::string pattern;  ///< a regular expression
    Color newColor{1, 0, 0, 1};
};

/// The editor shows a text box with several lines.
struct JsonTextAreaAttribute : JsonStringMultiPropertyAttribute {};

// Markers for fields and types of any kind

struct JsonTitleAttribute {
    static constexpr std::string_view SchemaPropertyName = "title";
    std::string title;
};

struct JsonDescriptionAttribute {
    std::string description;
};

struct JsonUniqueItemsAttribute {
    static constexpr std::string_view SchemaPropertyName = "uniqueItems";
};

/// Remote configuration must not change the marked field or type.
struct JsonDisableRemoteChangesAttribute {
    static constexpr std::string_view SchemaPropertyName = "disableRemoteChanges";
};

/// The level of detail at which an editing tool shows the marked field or type.
enum class DisplayFidelityLevel : int32_t { All = 0, Default = 1, Advanced = 2, Basic = 3 };

struct JsonDisplayFidelityAttribute {
    static constexpr std::string_view SchemaPropertyName = "displayFidelityLevel";
    DisplayFidelityLevel value;
};

}  // namespace Veltrane::Serialization::JsonSchema
