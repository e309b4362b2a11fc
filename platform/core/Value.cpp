/*
 * Builds, copies, converts and compares values whose type is known only at run time, using the
 * functions that Type::Access() provides. A non-null Value has its data in `shared` or, if that is
 * empty, in `small`, and Data() picks between them. CopyOf() unwraps optionals and pointers, so
 * that null becomes a Value without a type. Convert() builds on it and calls itself for items,
 * entries and the contents of optionals. ConvertTo() turns a failed conversion into InvalidCast.
 */
#include "platform/core/Value.h"

#include "platform/core/TypeOf.h"

namespace platform {
namespace {

// Declared early because the container functions call it for their elements, and it calls them for
// nested containers.
bool Convert(const Type& from, const void* source, const Type& to, void* target);

// Brings the target to the source's size first, then converts the items in place. After a failure
// the target stays partly filled, so the caller must discard it, as As() does when ConvertTo()
// throws.
bool ConvertItems(const Type& from, const void* source, const Type& to, void* target) {
    auto &list = from.Access(), &access = to.Access();
    auto count = list.listSize(source);
    if (to.Kind() == TypeKind::Array) {
        access.arrayReset(target, list.arrayLengths(source));
    } else if (access.listResize) {
        access.listResize(target, count);
    } else {
        return false;
    }
    for (size_t i = 0; i < count; ++i) {
        auto item = list.listAt(const_cast<void*>(source), i);
        if (!Convert(*from.Element(), item, *to.Element(), access.listAt(target, i))) return false;
    }
    return true;
}

bool ConvertEntries(const Type& from, const void* source, const Type& to, void* target) {
    auto isDone = true;
    // The callback can't end the loop. After a failure `isDone` stays false, so the remaining
    // entries are neither converted nor inserted.
    from.Access().mapForEach(const_cast<void*>(source), [&](const void* key, void* value) {
        auto newKey = to.Key()->Create();
        isDone = isDone && Convert(*from.Key(), key, *to.Key(), newKey.get());
        // The key goes in first, because mapInsert() returns the place into which the value is
        // then converted.
        auto newValue = isDone ? to.Access().mapInsert(target, newKey.get()) : nullptr;
        isDone = newValue && Convert(*from.Element(), value, *to.Element(), newValue);
    });
    return isDone;
}

/// Copies a value into `target`, a newly constructed object of the type `to`. Both types must have the same
/// name in stored data, for example std::string and std::optional<std::string>. Returns false if `to` can't
/// hold the value, for example null or an object of a derived class.
bool Convert(const Type& from, const void* source, const Type& to, void* target) {
    if (from.Kind() == to.Kind() && from.Kind() == TypeKind::Dictionary)
        return ConvertEntries(from, source, to, target);
    if (from.Kind() == to.Kind() && (from.Kind() == TypeKind::List || from.Kind() == TypeKind::Array))
        return ConvertItems(from, source, to, target);
    // The cases below see the bare content: a std::optional<std::string> that holds "a" arrives
    // here as a std::string.
    auto value = Value::CopyOf(from, source);
    // Null needs no writing, because the target is newly constructed.
    if (value.IsNull()) return to.IsNullable();
    switch (to.Kind()) {
        case TypeKind::String:
            if (to.IsNullable()) {
                static_cast<std::optional<std::string>*>(target)->emplace(value.As<std::string>());
            } else {
                *static_cast<std::string*>(target) = value.As<std::string>();
            }
            return true;
        case TypeKind::Pointer:
            to.Access().setTarget(target, value.AsObject(*to.Element()));
            return true;
        case TypeKind::Nullable: {
            // The content is converted in an object of its own and handed over only on success. If
            // it fails, the optional stays untouched.
            auto content = to.Element()->Create();
            if (!Convert(*value.Type(), value.Data(), *to.Element(), content.get())) return false;
            to.Access().setTarget(target, std::move(content));
            return true;
        }
        default:
            // Other kinds must have the identical type; a number, for example, isn't converted to
            // another number type.
            if (value.Type() != &to || !to.Access().assign) return false;
            to.Access().assign(target, value.Data());
            return true;
    }
}

}  // namespace

Value Value::OfObject(const platform::Type& declared, std::shared_ptr<void> object) {
    Value value;
    if (!object) return value;
    value.type = &declared;
    value.shared = std::move(object);
    if (declared.Access().mostDerived) {
        auto [cppType, start] = declared.Access().mostDerived(value.shared.get());
        auto& actual = TypeByCppType(*cppType, declared);
        // The base class part may lie at another address than the whole object. The pointer
        // therefore moves to the object's start, to match the new type, while ownership stays
        // shared with the original pointer.
        if (&actual != &declared) {
            value.type = &actual;
            value.shared = std::shared_ptr<void>(value.shared, start);
        }
    }
    return value;
}

Value Value::CopyOf(const platform::Type& type, const void* source) {
    switch (type.Kind()) {
        case TypeKind::Void:
            return {};
        case TypeKind::String:
            if (type.IsNullable()) {
                auto& text = *static_cast<const std::optional<std::string>*>(source);
                return text ? Value(*text) : Value();
            }
            break;
        case TypeKind::Nullable: {
            auto target = type.Access().target(source);
            return target ? CopyOf(*type.Element(), target) : Value();
        }
        case TypeKind::Pointer:
            return OfObject(*type.Element(), type.Access().share(source));
        // An empty reference becomes a null Value, as it does in the constructor template.
        case TypeKind::Reference:
            if (!type.Access().target(source)) return {};
            break;
        default:
            break;
    }
    if (!type.Access().construct || !type.Access().assign) {
        throw NotSupportedError("A value of type '" + type.FullName() + "' cannot be copied.");
    }
    Value value;
    value.type = &type;
    // The storage must exist before assign() runs: Data() returns `small` as long as `shared` is
    // empty.
    if (type.IsSmall()) {
        type.Access().construct(value.small);
    } else {
        value.shared = type.Access().create();
    }
    type.Access().assign(value.Data(), source);
    return value;
}

const void* Value::Exactly(const platform::Type& wanted) const {
    if (type != &wanted) ThrowInvalidCast(wanted);
    return Data();
}

// Needs a non-null Value, since `type` is used unchecked. As() tests this before the call.
void Value::ConvertTo(const platform::Type& wanted, void* target) const {
    if (!type->IsStoredLike(wanted) || !Convert(*type, Data(), wanted, target)) ThrowInvalidCast(wanted);
}

void Value::ReadReference(const platform::Type& wanted, void* reference) const {
    // A null Value leaves the caller's default-constructed reference as it is.
    if (!type) return;
    auto isReference = type->Kind() == TypeKind::Reference;
    if (!isReference || !wanted.Access().refer(reference, type->Access().referred(Data())))
        ThrowInvalidCast(wanted);
}

void Value::ThrowInvalidCast(const platform::Type& wanted) const {
    throw InvalidCast("Cannot cast " + (type ? "'" + type->FullName() + "'" : std::string("none")) + " to '" +
                      wanted.FullName() + "'.");
}

std::shared_ptr<void> Value::AsObject(const platform::Type& wanted) const {
    if (!type) return nullptr;
    if (!type->IsAssignableTo(wanted)) ThrowInvalidCast(wanted);
    auto object = shared;
    if (!object) {  // a small value lies inside this Value and can't be shared: share a copy
        object = type->Create();
        type->Access().assign(object.get(), small);
    }
    // Cast() may give an address inside the object, so the result points there but keeps the whole
    // object alive.
    return std::shared_ptr<void>(object, type->Cast(object.get(), wanted));
}

bool Value::operator==(const Value& other) const {
    if (type != other.type) return false;
    if (IsNull()) return true;
    if (shared && shared == other.shared) return true;
    // Without an equality function, two separate copies count as different, even if their contents
    // match.
    auto equal = type->Access().equal;
    return equal && equal(Data(), other.Data());
}

}  // namespace platform
