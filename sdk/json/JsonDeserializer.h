#pragma once

#include <memory>
#include <string_view>

#include "platform/core/Type.h"
#include "sdk/json/JsonDocument.h"

namespace Veltrane::Serialization {

enum class StringNullTreatment : int32_t {
    Default = 0,       ///< the text null, quoted or not, means none
    NullToString = 1,  ///< it is a text like any other
};

/// JSON data to described objects. Lenient: keys without a field are ignored, fields without a key keep what
/// the constructor gave them, a text that is no value of its field is logged and leaves a zero.
class JsonDeserializer {
public:
    /// A new object of the type, or of one derived from it that the data names. None, and a logged error,
    /// when neither can be made.
    static std::shared_ptr<void> Create(const Type& type, const JsonDocument& data,
                                        StringNullTreatment nulls = StringNullTreatment::Default);
    /// Replaces the value, which is exactly of the type.
    static void ReadInto(const Type& type, void* target, const JsonDocument& data,
                         StringNullTreatment nulls = StringNullTreatment::Default);

    /// Turns the text of a single value into the type. False when it is none of its values: the target is
    /// zero then.
    static bool TryParseValueType(const Type& type, std::string_view text, void* target,
                                  JsonObjectType kind = JsonObjectType::String);
};

}  // namespace Veltrane::Serialization
