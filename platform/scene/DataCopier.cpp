#include "platform/scene/DataCopier.h"

#include <algorithm>

namespace platform {
namespace {

bool IsErased(const Type& type) { return &type == &TypeOf<Value>(); }

/// Whether a value of the type can be copied by assignment, because it has no references or pointers to
/// adjust.
bool IsPlain(const Type& type) {
    if (type.IsPrimitive() || type.Kind() == TypeKind::String || type.Kind() == TypeKind::Enum) return true;
    if (type.Kind() != TypeKind::Record || IsErased(type)) return false;
    return type.Fields().empty() || type.IsPlainRecord();
}

/// The object that a pointer points to, and its actual type, which may be derived from the declared one.
struct Target {
    const Type* type;
    void* start;
};
Target TargetOf(const Type& pointer, const void* at) {
    auto& declared = *pointer.Element();
    auto target = pointer.Access().target(at);
    if (!target || !declared.Access().mostDerived) return {&declared, target};
    auto [cppType, start] = declared.Access().mostDerived(target);
    auto& actual = TypeByCppType(*cppType, declared);
    return actual.CppType() == *cppType ? Target{&actual, start} : Target{&declared, target};
}

bool MayRefer(const Type& type, std::vector<const Type*>& seen) {
    if (std::ranges::find(seen, &type) != seen.end()) return false;
    seen.push_back(&type);
    switch (type.Kind()) {
        case TypeKind::Reference:
            return true;
        case TypeKind::Pointer:
            if (type.Element()->Access().mostDerived) return true;  // a derived class may have references
            [[fallthrough]];
        case TypeKind::Nullable:
        case TypeKind::List:
        case TypeKind::Array:
        case TypeKind::Dictionary:
            return MayRefer(*type.Element(), seen);
        case TypeKind::Record:
            return IsErased(type) || std::ranges::any_of(type.Fields(), [&](const Field& field) {
                       return MayRefer(field.FieldType(), seen);
                   });
        default:
            return false;
    }
}

/// The fields of a type that may contain references. Cached for each type, because they are needed
/// whenever a component is destroyed.
const std::vector<const Field*>& FieldsThatMayRefer(const Type& type) {
    static std::unordered_map<const Type*, std::vector<const Field*>> known;
    auto [entry, isNew] = known.try_emplace(&type);
    if (!isNew) return entry->second;
    for (auto& field : type.Fields()) {
        std::vector<const Type*> seen;
        if (MayRefer(field.FieldType(), seen)) entry->second.push_back(&field);
    }
    return entry->second;
}

void Forget(const Type& type, void* at) {
    auto& access = type.Access();
    switch (type.Kind()) {
        case TypeKind::Reference:
            access.refer(at, nullptr);
            break;
        case TypeKind::Pointer:
            if (auto target = TargetOf(type, at); target.start && !access.isShared(at)) {
                Forget(*target.type, target.start);
            }
            break;
        case TypeKind::Nullable:
            if (auto target = access.target(at)) Forget(*type.Element(), target);
            break;
        case TypeKind::List:
        case TypeKind::Array:
            if (IsPlain(*type.Element())) break;
            for (size_t i = 0, size = access.listSize(at); i < size; ++i) {
                Forget(*type.Element(), access.listAt(at, i));
            }
            break;
        case TypeKind::Dictionary:
            access.mapForEach(at, [&](const void*, void* value) { Forget(*type.Element(), value); });
            break;
        case TypeKind::Record:
            if (!IsErased(type)) return ForgetReferences(type, at);
            if (auto& value = *static_cast<Value*>(at); value.Type()) {
                if (value.Type()->Kind() == TypeKind::Reference) value = {};
            }
            break;
        default:
            break;
    }
}

}  // namespace

void ForgetReferences(const Type& type, void* object) {
    for (auto field : FieldsThatMayRefer(type)) Forget(field->FieldType(), field->In(object));
}

void DataCopier::CopyFields(const Type& type, const void* from, void* to) {
    for (auto& field : type.Fields()) Later(field.FieldType(), field.In(from), field.In(to));
    while (!rest.empty()) {
        auto next = rest.back();
        rest.pop_back();
        CopyValue(*next.type, next.from, next.to);
    }
}

void DataCopier::CopyValue(const Type& type, const void* from, void* to) {
    auto& access = type.Access();
    switch (type.Kind()) {
        case TypeKind::Reference: {
            auto target = access.referred(from);
            auto copy = copies.find(target);
            access.refer(to, copy == copies.end() ? target : copy->second);
            break;
        }
        case TypeKind::Pointer:
            CopyPointer(type, from, to);
            break;
        case TypeKind::Nullable:
            if (auto source = access.target(from); source && type.Element()->Access().create) {
                access.setTarget(to, type.Element()->Access().create());
                Later(*type.Element(), source, access.target(to));
            } else {
                access.assign(to, from);
            }
            break;
        case TypeKind::List:
        case TypeKind::Array:
            CopyList(type, from, to);
            break;
        case TypeKind::Dictionary:
            CopyDictionary(type, from, to);
            break;
        case TypeKind::Record:
            if (IsErased(type)) {
                CopyErased(*static_cast<const Value*>(from), *static_cast<Value*>(to));
            } else if (!IsPlain(type)) {
                for (auto& field : type.Fields()) Later(field.FieldType(), field.In(from), field.In(to));
            } else if (access.assign) {
                access.assign(to, from);
            }
            break;
        case TypeKind::Void:
        case TypeKind::Interface:
        case TypeKind::Callback:
            break;
        default:
            access.assign(to, from);
    }
}

void DataCopier::CopyList(const Type& type, const void* from, void* to) {
    auto& access = type.Access();
    if (IsPlain(*type.Element()) && access.assign) return access.assign(to, from);
    auto size = access.listSize(from);
    if (type.Kind() == TypeKind::Array) {
        access.arrayReset(to, access.arrayLengths(from));
    } else if (access.listResize) {
        access.listResize(to, 0);
        access.listResize(to, size);
    } else {
        return;
    }
    for (size_t i = 0; i < size; ++i) {
        Later(*type.Element(), access.listAt(const_cast<void*>(from), i), access.listAt(to, i));
    }
}

void DataCopier::CopyDictionary(const Type& type, const void* from, void* to) {
    auto& access = type.Access();
    auto source = const_cast<void*>(from);
    access.destroy(to);
    access.construct(to);
    access.mapForEach(source, [&](const void* key, void*) { access.mapInsert(to, key); });
    // Copy the values only after all keys are inserted, as inserting moves the values in memory.
    access.mapForEach(source, [&](const void* key, void* value) {
        Later(*type.Element(), value, access.mapFind(to, key));
    });
}

void DataCopier::CopyPointer(const Type& type, const void* from, void* to) {
    auto& access = type.Access();
    auto source = TargetOf(type, from);
    auto& actual = *source.type;
    auto isOpaque = actual.Kind() == TypeKind::Record && actual.Fields().empty();
    if (!source.start || !actual.CanCreate() || isOpaque || isAsset(*type.Element())) {
        return access.assign(to, from);
    }
    auto& copy = sharedCopies[source.start];
    if (!copy) {
        copy = actual.Create();
        Later(actual, source.start, copy.get());
    }
    access.setTarget(to, {copy, actual.Cast(copy.get(), *type.Element())});
}

void DataCopier::CopyErased(const Value& from, Value& to) {
    if (from.IsNull() || from.Type()->Kind() != TypeKind::Reference) {
        to = from;
    } else {
        to = Value::CopyOf(*from.Type(), from.Data());
        Later(*from.Type(), from.Data(), to.Data());
    }
}

}  // namespace platform
