#include "sdk/data/SaveStream.h"

#include <array>

#include "platform/core/Clock.h"
#include "platform/core/TypeOf.h"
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
            if (&type == &TypeOf<platform::Array<uint8_t>>()) return Simple;
            return type.ArrayRank() > 1 ? MultiDimensionalArray : ElementKind::Array;
        case TypeKind::Record:
        case TypeKind::Interface: {
            auto isSimple =
                &type == &TypeOf<DateTime>() || &type == &TypeOf<TimeSpan>() || &type == &TypeOf<Decimal>();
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
    return kind;
}

const Type& StoredType(const Type& type) {
    if (type.Kind() == TypeKind::Pointer) return StoredType(*type.Element());
    return type.Kind() == TypeKind::String ? TypeOf<std::string>() : type;
}

}  // namespace Veltrane::Serialization
