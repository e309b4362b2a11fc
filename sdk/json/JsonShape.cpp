/*
 * Derives from a type how its values are written in JSON, and keeps the result for the rest of the
 * process. Of() returns the kept shape or builds one: the constructor picks a form from the type's
 * kind and, for objects, collects the members and the keys that find them. Shapes refer to other
 * shapes through Link, which calls Of() only when it is followed, so types that contain each other
 * can still be built. MostDerived() leads from a declared type to the shape of the object actually
 * present.
 */
#include "sdk/json/JsonShape.h"

#include <memory>
#include <mutex>
#include <shared_mutex>
#include <unordered_map>

#include "platform/core/Clock.h"
#include "platform/core/TypeOf.h"
#include "sdk/json/Decimal.h"
#include "sdk/json/JsonUtility.h"
#include "sdk/json/PropertyTree.h"
#include "sdk/log/Log.h"

namespace Veltrane::Serialization {
namespace {

/// Follows pointers and optionals to the type of their targets.
const Type& Declared(const Type& type) {
    auto leads = type.Kind() == TypeKind::Pointer || type.Kind() == TypeKind::Nullable;
    return leads ? Declared(*type.Element()) : type;
}

// Looks through one level of list or array, so a list of pointers to an abstract class counts too.
// The declared type alone couldn't tell a reader which class to create, so such a field gets type
// names.
bool MayHoldDerived(const Type& type) {
    auto& declared = Declared(type);
    auto isSequence = declared.Kind() == TypeKind::List || declared.Kind() == TypeKind::Array;
    return (isSequence ? Declared(*declared.Element()) : declared).IsAbstract();
}

}  // namespace

const JsonShape& JsonShape::Of(const platform::Type& type) {
    struct Shapes {
        std::shared_mutex mutex;
        std::unordered_map<const platform::Type*, std::unique_ptr<const JsonShape>> byType;
    };
    // Never deleted, so references handed out earlier stay valid even while static objects are
    // destroyed at exit.
    static auto& shapes = *new Shapes();
    {
        std::shared_lock hold(shapes.mutex);
        auto found = shapes.byType.find(&type);
        if (found != shapes.byType.end()) return *found->second;
    }
    // Don't hold the mutex here: the constructor calls Describe() functions, which may call Of() again.
    std::unique_ptr<const JsonShape> made(new JsonShape(type));
    std::lock_guard hold(shapes.mutex);
    // If another thread added the type in the meantime, emplace keeps that entry and this shape is
    // discarded, so all callers share one. The unique_ptr keeps its address stable when the map
    // grows.
    return *shapes.byType.emplace(&type, std::move(made)).first->second;
}

JsonShape::JsonShape(const platform::Type& type)
    : type(type), form(FormOf(type)), element(type.Element()), key(type.Key()) {
    if (form == Form::Enum) isText = type.Markers().Has<SerializeToJsonAsString>();
    if (form != Form::Object && form != Form::Custom) return;
    namesType = type.FindInherited<EncodeInstanceTypeToJson>() != nullptr;
    hasDeserializationCallback = type.IsAssignableTo(TypeOf<IDeserializationCallback>());
    storedName = type.QualifiedName();
    AddMembers();
}

JsonShape::Form JsonShape::FormOf(const platform::Type& type) {
    switch (type.Kind()) {
        case TypeKind::Boolean:
            return Form::Boolean;
        case TypeKind::Char:
            return Form::Char;
        case TypeKind::SByte:
            return Form::SByte;
        case TypeKind::Byte:
            return Form::Byte;
        case TypeKind::Int16:
            return Form::Int16;
        case TypeKind::UInt16:
            return Form::UInt16;
        case TypeKind::Int32:
            return Form::Int32;
        case TypeKind::UInt32:
            return Form::UInt32;
        case TypeKind::Int64:
            return Form::Int64;
        case TypeKind::UInt64:
            return Form::UInt64;
        case TypeKind::Single:
            return Form::Single;
        case TypeKind::Double:
            return Form::Double;
        case TypeKind::String:
            return type.IsNullable() ? Form::NullableText : Form::Text;
        case TypeKind::Enum:
            return Form::Enum;
        case TypeKind::List:
            return Form::List;
        case TypeKind::Array:
            return Form::Array;
        case TypeKind::Dictionary:
            return Form::Dictionary;
        case TypeKind::Pointer:
            return Form::Pointer;
        case TypeKind::Nullable:
            return Form::Nullable;
        case TypeKind::Record:
        case TypeKind::Interface:
            break;
        default:
            return Form::Nothing;
    }
    // Kind alone can't tell these types from ordinary records, so they are recognized by the
    // address of their type object. This must come before the last line, which would give them an
    // object form.
    if (&type == &TypeOf<DateTime>()) return Form::DateTime;
    if (&type == &TypeOf<TimeSpan>()) return Form::TimeSpan;
    if (&type == &TypeOf<Decimal>()) return Form::Decimal;
    if (&type == &TypeOf<Value>()) return Form::Anything;
    if (&type == &TypeOf<PropertyTree>()) return Form::Tree;
    return type.IsAssignableTo(TypeOf<ICustomJsonSerialization>()) ? Form::Custom : Form::Object;
}

JsonShape::Actual JsonShape::MostDerived(const void* object) const {
    auto mostDerived = type.Access().mostDerived;
    if (!mostDerived || !object) return {this, object};
    auto [cppType, start] = mostDerived(const_cast<void*>(object));
    if (*cppType == type.CppType()) return {this, object};
    auto& actual = TypeByCppType(*cppType, type);
    // When the lookup yields the declared type, the object keeps its old address. `start` is the
    // beginning of the derived object, which can differ from that of a base part under multiple
    // inheritance.
    if (&actual == &type) return {this, object};
    return {&Of(actual), start};
}

void JsonShape::AddMembers() {
    for (auto& field : type.Fields()) {
        auto& markers = field.Markers();
        if (field.FieldType().Kind() == TypeKind::Callback || markers.Has<DontSerializeToJson>()) continue;
        auto& name = field.Alias().empty() ? field.Name() : field.Alias();
        auto isGeneric = markers.Has<GenericObject>();
        // The member points into the type's field list, which must therefore outlive the shape
        // unchanged. `openedKey` stays empty until the final key is known.
        members.push_back(
            {&field, Link(&field.FieldType()), name, "", markers.Has<SerializeToJsonAsString>(), isGeneric,
             isGeneric || markers.Has<EncodeInstanceTypeToJson>() || MayHoldDerived(field.FieldType())});
    }
    auto addKeys = [this](auto&& keysOf) {
        for (uint32_t i = 0; i < members.size(); ++i) keysOf(*members[i].field, i);
    };
    // Names, aliases and former names are added in three passes because the first entry for a key
    // wins. In a single pass, an early field's alias could take the name of a later field.
    addKeys([this](const Field& field, uint32_t i) { memberByKey.TryAdd(field.Name(), i); });
    addKeys([this](const Field& field, uint32_t i) {
        if (!field.Alias().empty()) memberByKey.TryAdd(field.Alias(), i);
    });
    addKeys([this](const Field& field, uint32_t i) {
        for (auto& former : field.FormerNames()) memberByKey.TryAdd(former, i);
    });
    // Every key was offered to the map above, so Find() has a result here. Example: field 0 is "a"
    // with alias "b", field 1 is "b". Key "b" leads to 1, so field 0 is written as "a".
    for (uint32_t i = 0; i < members.size(); ++i) {
        auto& member = members[i];
        // If the alias is already a key of another member, the member is written under its own name.
        if (*memberByKey.Find(member.key) != i) member.key = member.field->Name();
        member.openedKey = '"' + std::string(member.key) + "\":";
    }
}

// The first-loss flag is shared with other callers of IsFirstLoss(), so a type that has already
// reported a different loss doesn't get here.
void JsonShape::WarnThatNothingIsStored() const {
    Log::WarningFormat("'{0}' describes no fields: nothing of it is stored.", type.FullName());
}

}  // namespace Veltrane::Serialization
