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
        case TypeKind::Void: return {};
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
        default: break;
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
    if (type == &wanted) return Data();
    throw InvalidCast("Cannot cast " + (type ? "'" + type->FullName() + "'" : std::string("none")) + " to '" +
                      wanted.FullName() + "'.");
}

std::shared_ptr<void> Value::AsObject(const platform::Type& wanted) const {
    if (!type) return nullptr;
    if (type->IsAssignableTo(wanted)) {
        // A small plain value has no address to share: a copy stands in for it.
        auto object = shared ? shared : CopyOf(*type, Data()).shared;
        if (object) return std::shared_ptr<void>(object, type->Cast(object.get(), wanted));
    }
    throw InvalidCast("Cannot cast '" + type->FullName() + "' to '" + wanted.FullName() + "'.");
}

bool operator==(const Value& a, const Value& b) {
    if (a.type != b.type) return false;
    if (a.IsNull()) return true;
    if (a.shared && a.shared == b.shared) return true;
    auto equal = a.type->Access().equal;
    return equal && equal(a.Data(), b.Data());
}

}  // namespace platform
