#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "platform/core/TypeOf.h"
#include "sdk/json/JsonDeserializer.h"
#include "sdk/json/PropertyTree.h"

namespace Veltrane::Serialization {

/// Converts objects of described types to JSON text and back, with JsonSerializer, JsonDeserializer and
/// JsonParser.
class Json {
public:
    template <class T>
    static std::string SerializeToString(const T& value, bool prettyPrint = false) {
        return SerializeToString(TypeOf<T>(), &value, prettyPrint);
    }
    static std::string SerializeToString(const Type& type, const void* value, bool prettyPrint = false);
    template <class T>
    static std::shared_ptr<PropertyTree> SerializeToPropertyTree(const T& value) {
        return GetPropertyTreeFromJson(SerializeToString(value));
    }

    /// Throws InvalidJsonFormatException for malformed text. If a value doesn't fit its field, an error is
    /// logged and the field is set to zero.
    template <class T>
    static T DeserializeFromString(std::string_view input,
                                   StringNullTreatment nulls = StringNullTreatment::Default) {
        T result{};
        JsonDeserializer::ReadInto(TypeOf<T>(), &result, JsonDocument(input), nulls);
        return result;
    }
    /// Creates an object of the type, or of a derived type if the tree names one. Returns null if it can't be
    /// created.
    static std::shared_ptr<void> DeserializeFromPropertyTree(const Type& type, const PropertyTree& tree) {
        return JsonDeserializer::Create(type, JsonDocument(tree));
    }
    template <class T>
    static std::shared_ptr<T> DeserializeFromPropertyTree(const PropertyTree& tree) {
        return std::static_pointer_cast<T>(DeserializeFromPropertyTree(TypeOf<T>(), tree));
    }
    /// Reads the tree into an existing value. Fields that the tree doesn't contain keep their values, but
    /// lists and dictionaries are replaced as a whole.
    static void DeserializeInto(const Type& type, void* target, const PropertyTree& tree,
                                StringNullTreatment nulls = StringNullTreatment::Default) {
        JsonDeserializer::ReadInto(type, target, JsonDocument(tree), nulls);
    }

    static std::shared_ptr<PropertyTree> GetPropertyTreeFromJson(std::string_view input);
    static std::string GetJsonFromPropertyTree(const PropertyTree& tree, bool prettyPrint = false);

    static std::string Escape(std::string_view text);
    static std::string Enquote(std::string_view text);
};

}  // namespace Veltrane::Serialization
