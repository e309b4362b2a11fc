#pragma once

#include <memory>
#include <string_view>

#include "platform/core/Type.h"
#include "sdk/json/JsonDocument.h"

namespace Veltrane::Serialization {

enum class StringNullTreatment : int32_t {
    Default = 0,       ///< null sets a field to null, and so does the text "null" in quotes
    NullToString = 1,  ///< null and "null" both set a string field to the text "null"
};

/// Reads JSON data into objects of described types. Keys without a field are ignored, and fields without a
/// key keep their default values. If a value doesn't fit its field, an error is logged and the field is set
/// to zero.
class JsonDeserializer {
public:
    /// Creates an object of the type, or of a derived type if the data names one. If it can't be created,
    /// logs an error and returns null.
    static std::shared_ptr<void> Create(const Type& type, const JsonDocument& data,
                                        StringNullTreatment nulls = StringNullTreatment::Default);
    /// Reads the data into an existing value, which must be exactly of this type. Fields that the data
    /// doesn't contain keep their values.
    static void ReadInto(const Type& type, void* target, const JsonDocument& data,
                         StringNullTreatment nulls = StringNullTreatment::Default);

    /// Converts the text of a single value to the type. If the text doesn't fit, returns false and sets a
    /// number, date or enumeration to zero. `kind` is the value's type in the JSON data: if it is Null, the
    /// text "null" sets a pointer to null.
    static bool TryParseValueType(const Type& type, std::string_view text, void* target,
                                  JsonObjectType kind = JsonObjectType::String);
};

}  // namespace Veltrane::Serialization
