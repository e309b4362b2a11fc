/*
 * Holds the rules of the format that reading and writing share: which kind of element a type
 * becomes, how kinds with and without an id pair up, which type name stands in the stream, and
 * which extra values belong to an object. SaveStreamWriter and SaveStreamReader both ask these
 * functions, so a change here alters both sides at once, and streams saved before it may no longer
 * match.
 */
#include "sdk/data/SaveStream.h"

#include <array>

#include "platform/core/Clock.h"
#include "platform/core/TypeRegistry.h"
#include "sdk/data/Guid.h"
#include "sdk/data/PropertyData.h"
#include "sdk/json/Decimal.h"

namespace Veltrane::Serialization {
namespace {

using enum ElementKind;
constexpr std::array<std::pair<ElementKind, ElementKind>, 5> Kinds{
    {{Object, ObjectWithId},
     {Collection, CollectionWithId},
     {Dictionary, DictionaryWithId},
     {ElementKind::Array, ArrayWithId},
     {MultiDimensionalArray, MultiDimensionalArrayWithId}}};

}  // namespace

ElementKind ElementKindOf(const Type& type) {
    switch (type.Kind()) {
        case TypeKind::List:
            return Collection;
        case TypeKind::Dictionary:
            return Dictionary;
        case TypeKind::Array:
            // Byte arrays are stored as one block after a count, not as an element per byte.
            if (&type == &TypeOf<platform::Array<uint8_t>>()) return Simple;
            return type.ArrayRank() > 1 ? MultiDimensionalArray : ElementKind::Array;
        case TypeKind::Record:
        case TypeKind::Interface: {
            // A record added here needs its own branch in ReadSimple() and WriteSimple(). Without
            // one, it falls through to the branch for dates and is stored as 8 raw bytes.
            auto isSimple = &type == &TypeOf<DateTime>() || &type == &TypeOf<TimeSpan>() ||
                            &type == &TypeOf<Decimal>() || &type == &TypeOf<Guid>() ||
                            &type == &TypeOf<TypeObject>();
            return isSimple ? Simple : Object;
        }
        default:
            return Simple;
    }
}

ElementKind WithId(ElementKind kind) {
    for (auto& [without, with] : Kinds) {
        if (without == kind) return with;
    }
    return kind;
}

ElementKind WithoutId(ElementKind kind) {
    for (auto& [without, with] : Kinds) {
        if (with == kind) return without;
    }
    // Kinds without a partner, such as Reference, come back unchanged. ReadHead() relies on this:
    // a changed kind means that an id follows.
    return kind;
}

const Type& StoredType(const Type& type) {
    if (type.Kind() == TypeKind::Pointer) return StoredType(*type.Element());
    return type.Kind() == TypeKind::String ? TypeOf<std::string>() : type;
}

std::string StoredNameOf(const Type& type) {
    if (!type.HasStoredName()) {
        throw NotSupportedError("Type '" + type.FullName() +
                                "' is not registered: stored data can't name it.");
    }
    return type.QualifiedName();
}

// The pointers given to `visit` lead into the object itself, so the reader can fill it through
// them. The writer uses the address of each name as a key, so the names must outlive it, as
// literals do.
void ForEachAccessor(const Type& type, void* object, const AccessorVisitor& visit) {
    if (&type == &TypeOf<Data::PropertyData>()) {
        auto& record = *static_cast<Data::PropertyData*>(object);
        auto tell = [&](std::string_view name, auto& value) {
            visit(name, TypeOf<std::remove_reference_t<decltype(value)>>(), &value);
        };
        tell("Property", record.Property);
        tell("Version", record.Version);
        tell("Key", record.Key);
        tell("RequestDataContainerKey", record.RequestDataContainerKey);
        tell("LoadingDataContainerKey", record.LoadingDataContainerKey);
        tell("RequestTag", record.RequestTag);
        tell("LoadingTag", record.LoadingTag);
    } else if (type.IsAssignableTo(TypeOf<ISmartProperty>())) {
        // This is the same storage as the field storedValue, so a pointer in it is met twice if
        // that field is stored too.
        if (auto value = type.FindField("storedValue")) visit("Value", value->FieldType(), value->In(object));
    }
}

void RegisterSaveStream(TypeRegistry& types) {
    types.InAssembly("mscorlib");
    types.Add<Guid>("System.Guid");
    types.Add<TypeObject>("System.Type");
    types.InAssembly("Core");
    types.AddGeneric<SmartProperty<Guid>, ISmartProperty>("Veltrane.SmartProperty", {&TypeOf<Guid>()});
    types.AddGeneric<SmartProperty<TypeObject>, ISmartProperty>("Veltrane.SmartProperty",
                                                                {&TypeOf<TypeObject>()});
}

}  // namespace Veltrane::Serialization
