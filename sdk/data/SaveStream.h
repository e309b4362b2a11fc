#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

#include "platform/core/Type.h"
#include "sdk/log/Namespaces.h"

// The binary format of save data. It must not change, because players have saved their games in it:
//
//     stream   names, types, element "Root"       names and types are tables: a count, then texts
//     element  kind, name, type, [id], content    name and type are indices in the tables
//
// The type of an element is an empty text if it is the declared type of the field. If several pointers lead
// to the same object, it is written once, with an id. The others are written as references to this id.
// Numbers are little-endian. Counts, ids and indices are written as a byte with their size (0, 1, 2 or 4),
// followed by that many bytes.

namespace Veltrane::Serialization {

enum class ElementKind : uint8_t {
    Collection = 1,
    Object = 2,
    Dictionary = 3,
    MultiDimensionalArray = 4,
    Absent = 5,  ///< a null value
    Simple = 6,  ///< for example a number, a text or a date
    Array = 7,
    ObjectWithId = 8,
    Reference = 9,
    CollectionWithId = 10,
    DictionaryWithId = 11,
    ArrayWithId = 12,
    MultiDimensionalArrayWithId = 13,
};

/// A value that refers to a type. It is stored as the name of the type, or as a null value if `type` is null.
struct TypeObject {
    const Type* type = nullptr;
    friend bool operator==(const TypeObject&, const TypeObject&) = default;
};

/// Which members of an object are written and read.
enum class MemberSelection : uint8_t {
    Fields,
    FieldsAndAccessors,  ///< as the earliest versions of the program did, see ForEachAccessor()
};

/// The earliest versions of the program also stored what an object's getters returned, in addition to its
/// fields. ForEachAccessor() calls `visit` for each of these additional values.
using AccessorVisitor = std::function<void(std::string_view name, const Type& type, void* value)>;
void ForEachAccessor(const Type& type, void* object, const AccessorVisitor& visit);

/// How values of the type are written: Simple, or one of the kinds without an id.
ElementKind ElementKindOf(const Type& type);
/// Convert between the kinds with and without an id, for example Object and ObjectWithId.
ElementKind WithId(ElementKind kind);
ElementKind WithoutId(ElementKind kind);

/// Returns the type whose name the stream contains for values of `type`: for a pointer, the type of the
/// object; for a nullable text, std::string; else `type` itself.
const Type& StoredType(const Type& type);

/// The name of the type in the stream. Throws NotSupportedError if the type isn't registered under a name.
std::string StoredNameOf(const Type& type);

}  // namespace Veltrane::Serialization
