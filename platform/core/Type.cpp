#include "platform/core/Type.h"

#include <algorithm>
#include <mutex>

#include "platform/core/TypeOf.h"

namespace platform {
namespace {

constexpr std::string_view BaseLibrary = "mscorlib";

std::string_view BuiltInName(const Type& type) {
    switch (type.Kind()) {
        case TypeKind::Void:
            return "System.Void";
        case TypeKind::Boolean:
            return "System.Boolean";
        case TypeKind::Char:
            return "System.Char";
        case TypeKind::SByte:
            return "System.SByte";
        case TypeKind::Byte:
            return "System.Byte";
        case TypeKind::Int16:
            return "System.Int16";
        case TypeKind::UInt16:
            return "System.UInt16";
        case TypeKind::Int32:
            return "System.Int32";
        case TypeKind::UInt32:
            return "System.UInt32";
        case TypeKind::Int64:
            return "System.Int64";
        case TypeKind::UInt64:
            return "System.UInt64";
        case TypeKind::Single:
            return "System.Single";
        case TypeKind::Double:
            return "System.Double";
        case TypeKind::String:
            return "System.String";
        case TypeKind::List:
            return "System.Collections.Generic.List";
        case TypeKind::Dictionary:
            return "System.Collections.Generic.Dictionary";
        case TypeKind::Nullable:
            return "System.Nullable";
        default:
            return "";
    }
}

/// Returns the type whose name is used in stored data. Pointers and references have no name of their own
/// there, so for them this is the type that they point to. For all others it is the type itself.
const Type& Named(const Type& type) {
    auto leads = type.Kind() == TypeKind::Pointer || type.Kind() == TypeKind::Reference;
    return leads ? Named(*type.Element()) : type;
}

bool AreStoredAlike(const Type* a, const Type* b) { return a->IsStoredLike(*b); }

/// Whether the value can be passed to a parameter of this type.
bool Takes(const Type* parameter, const Value& value) {
    if (value.IsNull()) return parameter->IsNullable();
    if (parameter->Kind() == TypeKind::Pointer) return value.Type()->IsAssignableTo(*parameter->Element());
    if (parameter->Kind() == TypeKind::Nullable) return value.Type() == parameter->Element();
    return AreStoredAlike(value.Type(), parameter);
}

std::string WithArguments(std::string name, std::span<const Type* const> arguments) {
    if (arguments.empty()) return name;
    name += '`' + std::to_string(arguments.size()) + '[';
    for (size_t i = 0; i < arguments.size(); ++i) {
        if (i > 0) name += ',';
        name += '[' + arguments[i]->QualifiedName() + ']';
    }
    return name + ']';
}

}  // namespace

std::string MemberName(std::string_view function) {
    auto argument = function.substr(function.find("member = "));
    argument = argument.substr(0, argument.find_first_of(";]"));
    return std::string(argument.substr(argument.rfind(':') + 1));
}

std::string Type::FullName() const {
    auto& named = Named(*this);
    if (!named.name.empty()) return WithArguments(named.name, named.arguments);
    if (named.arrayRank > 0)
        return named.element->FullName() + '[' + std::string(named.arrayRank - 1, ',') + ']';
    auto builtIn = BuiltInName(named);
    // Types that aren't registered get their C++ name, for log messages.
    return builtIn.empty() ? named.cppType->name() : WithArguments(std::string(builtIn), named.arguments);
}

std::string Type::QualifiedName() const {
    auto& named = Named(*this);
    if (named.arrayRank > 0) {
        auto owner = named.element->QualifiedName().substr(named.element->FullName().size());
        return FullName() + owner;
    }
    auto owner =
        named.name.empty() && !BuiltInName(named).empty() ? std::string(BaseLibrary) : named.assembly;
    return owner.empty() ? FullName() : FullName() + ", " + owner;
}

std::string Type::Name() const {
    auto full = FullName();
    auto arguments = full.find('`');
    auto dot = full.rfind('.', arguments);
    return dot == std::string::npos ? full : full.substr(dot + 1);
}

bool Type::HasStoredName() const {
    auto& named = Named(*this);
    if (named.arrayRank > 0) return named.element->HasStoredName();
    return (!named.name.empty() || !BuiltInName(named).empty()) &&
           std::ranges::all_of(named.arguments, &Type::HasStoredName);
}

bool Type::IsStoredLike(const Type& other) const {
    auto &a = Named(*this), &b = Named(other);
    if (&a == &b) return true;
    if (a.kind != b.kind || a.arrayRank != b.arrayRank) return false;
    switch (a.kind) {
        case TypeKind::String:
            return true;
        case TypeKind::Dictionary:
            return a.key->IsStoredLike(*b.key) && a.element->IsStoredLike(*b.element);
        case TypeKind::List:
        case TypeKind::Array:
        case TypeKind::Nullable:
            return a.element->IsStoredLike(*b.element);
        default:
            return !a.name.empty() && a.name == b.name &&
                   std::ranges::equal(a.arguments, b.arguments, AreStoredAlike);
    }
}

bool Type::IsAssignableTo(const Type& other) const {
    if (this == &other) return true;
    return std::any_of(parents.begin(), parents.end(),
                       [&](const Parent& parent) { return parent.type->IsAssignableTo(other); });
}

void* Type::Cast(void* object, const Type& to) const {
    if (this == &to) return object;
    for (auto& parent : parents) {
        if (parent.type->IsAssignableTo(to)) return parent.type->Cast(parent.cast(object), to);
    }
    return nullptr;
}

const Type::Description& Type::Described() const {
    std::call_once(describeOnce, [this] {
        if (describe) describe(const_cast<Type&>(*this));
    });
    return description;
}

std::span<const Field> Type::Fields() const {
    Described();
    std::call_once(flattenOnce, [this] {
        description.allFields = description.fields;
        for (auto& parent : parents) {
            if (parent.type != base) continue;
            for (auto field : parent.type->Fields()) {
                field.offset += parent.offset;
                description.allFields.push_back(std::move(field));
            }
        }
        size_t fieldsSize = 0;
        auto isPlain = [&](const Field& field) {
            auto& fieldType = field.FieldType();
            fieldsSize += fieldType.size;
            return fieldType.IsPrimitive() || fieldType.Kind() == TypeKind::String ||
                   fieldType.Kind() == TypeKind::Enum || fieldType.IsPlainRecord();
        };
        description.isPlain = kind == TypeKind::Record && access.assign &&
                              std::ranges::all_of(description.allFields, isPlain) && fieldsSize == size;
    });
    return description.allFields;
}

bool Type::IsPlainRecord() const {
    return kind == TypeKind::Record && !Fields().empty() && description.isPlain;
}

std::span<const Method> Type::Methods() const { return Described().methods; }
std::span<const EnumRow> Type::Rows() const { return Described().rows; }
const Markers& Type::Markers() const { return Described().markers; }
std::span<const std::string> Type::FormerNames() const { return Described().formerNames; }

const Field* Type::FindField(std::string_view wanted) const {
    auto fields = Fields();
    auto find = [&](auto matches) -> const Field* {
        auto found = std::find_if(fields.begin(), fields.end(), matches);
        return found == fields.end() ? nullptr : &*found;
    };
    if (auto field = find([&](const Field& field) { return field.name == wanted; })) return field;
    if (auto field =
            find([&](const Field& field) { return !field.alias.empty() && field.alias == wanted; })) {
        return field;
    }
    return find([&](const Field& field) {
        return std::find(field.formerNames.begin(), field.formerNames.end(), wanted) !=
               field.formerNames.end();
    });
}

const Method* Type::FindMethod(std::string_view wanted, std::span<const Type* const> parameters) const {
    for (auto& method : Methods()) {
        if (method.Name() == wanted && std::ranges::equal(method.Parameters(), parameters, AreStoredAlike)) {
            return &method;
        }
    }
    return base ? base->FindMethod(wanted, parameters) : nullptr;
}

const Method* Type::FindMethodFor(std::string_view wanted, std::span<const Value> arguments) const {
    for (auto type = this; type; type = type->base) {
        for (auto& method : type->Methods()) {
            if (method.Name() == wanted && std::ranges::equal(method.Parameters(), arguments, Takes))
                return &method;
        }
    }
    return arguments.empty() ? nullptr : FindMethodFor(wanted, {});
}

std::shared_ptr<void> Type::Create() const {
    if (!CanCreate()) throw NotSupportedError("Type '" + FullName() + "' has no parameterless constructor.");
    return access.create();
}

std::shared_ptr<void> Type::Create(std::span<const Value> given) const {
    if (given.empty()) return Create();
    for (auto& constructor : Described().constructors) {
        if (std::ranges::equal(constructor.parameters, given, Takes)) return constructor.create(given);
    }
    throw NotSupportedError("Type '" + FullName() + "' has no constructor for these arguments.");
}

Value Method::Invoke(void* object, std::span<const Value> arguments) const {
    if (arguments.size() != parameters.size()) {
        throw InvalidCast("Method '" + name + "' takes " + std::to_string(parameters.size()) + " arguments.");
    }
    return invoke(object, arguments);
}

}  // namespace platform
