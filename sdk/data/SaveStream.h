#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

#include "platform/core/Type.h"
#include "sdk/log/Namespaces.h"

// The form in which save data is stored. Every game that was ever saved relies on it:
//
//     stream   names, types, element "Root"       both are tables: a count, then texts in order of first use
//     element  kind, name, type, [id], content    name and type are places in the tables
//
// The type is "no type" where it is the declared one. An object that is met again is written as a reference
// to its id. Numbers are little-endian; counts, ids and places are written as a size (0, 1, 2 or 4) and so
// many bytes.

namespace Veltrane::Serialization {

enum class ElementKind : uint8_t {
    Collection = 1,
    Object = 2,
    Dictionary = 3,
    MultiDimensionalArray = 4,
    Absent = 5,
    Simple = 6,
    Array = 7,
    ObjectWithId = 8,
    Reference = 9,
    CollectionWithId = 10,
    DictionaryWithId = 11,
    ArrayWithId = 12,
    MultiDimensionalArrayWithId = 13,
};

/// A type as a value: the stream has its name. Without one it is an absent value.
struct TypeObject {
    const Type* type = nullptr;
    friend bool operator==(const TypeObject&, const TypeObject&) = default;
};

/// Which members an object has in the stream.
enum class MemberSelection : uint8_t {
    Fields,
    FieldsAndAccessors,  ///< as the earliest versions wrote it
};

/// The values that an object of the type gives access to, beside its fields.
using AccessorVisitor = std::function<void(std::string_view name, const Type& type, void* value)>;
void ForEachAccessor(const Type& type, void* object, const AccessorVisitor& visit);

/// The kind of a type's values in the stream: Simple, or one of those without an id.
ElementKind ElementKindOf(const Type& type);
/// The same kind for an element with an id, and back.
ElementKind WithId(ElementKind kind);
ElementKind WithoutId(ElementKind kind);

/// What the stream calls the type: an object's, whether by value or by pointer; a text's, nullable or not.
const Type& StoredType(const Type& type);

/// Under which the stream has it. Throws NotSupportedError for a type without a name.
std::string StoredNameOf(const Type& type);

}  // namespace Veltrane::Serialization
