#include "platform/core/Value.h"

#include "platform/core/TypeOf.h"

namespace platform {

Value Value::OfObject(const platform::Type& declared, std::shared_ptr<void> object) {
    Value value;
    if (!object) return value;
    value.type = &declared;
    value.shared = std::move(object);
    if (declared.Access().mostDerived) {
        auto [cppType, start] = declared.Access().mostDerived(value.shared.get());
        auto& actual = TypeByCppType(*cppType, declared);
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

void Value::ReadReference(const platform::Type& wanted, void* reference) const {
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
    if (!object) {  // a small plain value has no address to share: a copy stands in for it
        object = type->Create();
        type->Access().assign(object.get(), small);
    }
    return std::shared_ptr<void>(object, type->Cast(object.get(), wanted));
}

bool operator==(const Value& a, const Value& b) {
    if (a.type != b.type) return false;
    if (a.IsNull()) return true;
    if (a.shared && a.shared == b.shared) return true;
    auto equal = a.type->Access().equal;
    return equal && equal(a.Data(), b.Data());
}

}  // namespace platform
