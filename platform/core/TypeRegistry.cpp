#include "platform/core/TypeRegistry.h"

#include <algorithm>
#include <utility>

#include "platform/core/CppBases.h"
#include "platform/core/CppName.h"
#include "platform/core/TypeName.h"
#include "platform/core/TypeSource.h"

namespace platform {
namespace {

constexpr std::string_view NullableName = "System.Nullable";

/// Whether the name contains "System.Nullable" without a type argument.
bool HasPlainNullable(const TypeName& name) {
    return (name.name == NullableName && name.arguments.empty()) ||
           std::ranges::any_of(name.arguments, HasPlainNullable);
}

bool HasNullable(const TypeName& name) {
    return name.name == NullableName || std::ranges::any_of(name.arguments, HasNullable);
}

void DropNullableArguments(TypeName& name) {
    if (name.name == NullableName) name.arguments.clear();
    std::ranges::for_each(name.arguments, DropNullableArguments);
}

}  // namespace

TypeRegistry::TypeRegistry() {
    for (auto type :
         {&TypeOf<bool>(), &TypeOf<char16_t>(), &TypeOf<int8_t>(), &TypeOf<uint8_t>(), &TypeOf<int16_t>(),
          &TypeOf<uint16_t>(), &TypeOf<int32_t>(), &TypeOf<uint32_t>(), &TypeOf<int64_t>(),
          &TypeOf<uint64_t>(), &TypeOf<float>(), &TypeOf<double>(), &TypeOf<std::string>()}) {
        byName.emplace(type->FullName(), type);
    }
}

TypeRegistry& TypeRegistry::Instance() {
    static TypeRegistry registry;
    return registry;
}

bool TypeRegistry::LeadsTo(const Type& type, const std::type_info& base) {
    return type.CppType() == base || std::ranges::any_of(type.parents, [&](const Type::Parent& parent) {
               return LeadsTo(*parent.type, base);
           });
}

/// Finds a base class whose fields would not be stored, because `parents` doesn't lead to it. Returns null if
/// there is none.
const std::type_info* TypeRegistry::FindMissingBase(const std::type_info& cppType,
                                                    const std::vector<const Type*>& parents) {
    for (auto base : BasesOf(cppType)) {
        auto isParent =
            std::ranges::any_of(parents, [&](const Type* parent) { return LeadsTo(*parent, *base); });
        if (isParent) continue;  // the base classes of `base` were checked when the parent was registered
        if (DescribesFields(*base)) return base;
        if (auto missing = FindMissingBase(*base, parents)) return missing;
    }
    return nullptr;
}

void TypeRegistry::SetArguments(Type& type, std::vector<const Type*> arguments) {
    for (auto argument : arguments) {
        if (argument->HasStoredName()) continue;
        throw ArgumentError("Type '" + argument->FullName() +
                            "' must be registered before generic types that use it.");
    }
    type.arguments = std::move(arguments);
}

bool TypeRegistry::Begin(Type& type, std::string fullName, std::vector<const Type*> parents) {
    if (type.IsRegistered()) {
        if (type.name == fullName) return false;
        throw ArgumentError("Type '" + type.FullName() + "' cannot be registered again as '" + fullName +
                            "'.");
    }
    for (auto& parent : type.parents) parents.push_back(parent.type);
    if (auto base = FindMissingBase(type.CppType(), parents)) {
        throw ArgumentError("Type '" + fullName + "' must be registered with its base class '" +
                            CppNameOf(*base) + "', or the fields of that are not stored.");
    }
    type.name = std::move(fullName);
    type.assembly = assembly;
    return true;
}

void TypeRegistry::MakeInterface(Type& type) {
    for (auto known : all) {
        if (known->base != &type) continue;
        throw ArgumentError("Interface '" + type.FullName() + "' must be registered before '" +
                            known->FullName() + "', which implements it.");
    }
    type.kind = TypeKind::Interface;
    type.isAbstract = true;
}

void TypeRegistry::AddParent(Type& type, Type::Parent parent) {
    if (parent.type->IsInterface()) {
        type.interfaces.push_back(parent.type);
    } else {
        type.base = parent.type;
    }
    std::erase_if(type.parents, [&](auto& known) { return known.type == parent.type; });
    type.parents.push_back(parent);
}

void TypeRegistry::End(const Type& type) {
    all.push_back(&type);
    ForgetContainerNames();
    auto [place, isNew] = byName.emplace(type.FullName(), &type);
    if (isNew) return;
    // Instances of a template can have the same name, for example if one has a list of strings and another a
    // list of nullable strings. The name then stands for the type whose elements can be null, because that
    // type can load the stored data of both.
    auto isWidest = [](const Type* argument) { return FindContainer(argument->FullName()) == argument; };
    if (!type.arguments.empty() && std::ranges::all_of(type.arguments, isWidest)) place->second = &type;
}

const Type* TypeRegistry::Find(std::string_view text) const {
    if (auto found = byName.find(std::string(text)); found != byName.end()) return found->second;
    auto name = TypeName::Parse(text);
    return name ? Find(*name, false) : nullptr;
}

const Type* TypeRegistry::FindIncludingFormerNames(std::string_view text) const {
    if (auto found = byName.find(std::string(text)); found != byName.end()) return found->second;
    auto name = TypeName::Parse(text);
    return name ? Find(*name, true) : nullptr;
}

const Type* TypeRegistry::Find(const TypeName& name, bool withFormerNames) const {
    if (HasPlainNullable(name)) return FindWithPlainNullables(name);
    // The arguments may have former names. Replace them by the current ones, because `byName` contains only
    // current names.
    auto wanted = name;
    for (auto& argument : wanted.arguments) {
        auto type = Find(argument, withFormerNames);
        if (!type) return nullptr;
        argument = *TypeName::Parse(type->QualifiedName());
    }
    wanted.arrayRanks.clear();
    auto type = FindDefinition(std::move(wanted), withFormerNames);
    for (auto rank : name.arrayRanks) {
        if (type) type = FindContainer(type->FullName() + '[' + std::string(rank - 1, ',') + ']');
    }
    return type;
}

/// Finds a type that isn't an array. The arguments in `wanted` must have their current names.
const Type* TypeRegistry::FindDefinition(TypeName wanted, bool withFormerNames) const {
    auto fullName = wanted.FullName();
    auto found = byName.find(fullName);
    if (found != byName.end()) {
        auto& assembly = found->second->AssemblyName();
        if (wanted.assembly.empty() || assembly.empty() || wanted.assembly == assembly) return found->second;
    } else if (auto container = FindContainer(fullName)) {
        return container;
    }
    if (!withFormerNames) return nullptr;
    auto current = CurrentName(wanted);
    if (!current) return nullptr;
    wanted.name = *current;
    wanted.assembly.clear();
    return FindDefinition(std::move(wanted), false);
}

/// Finds a type by a name that contains "System.Nullable" without a type argument. Older versions have stored
/// such names. Returns null if several different types match.
const Type* TypeRegistry::FindWithPlainNullables(const TypeName& wanted) const {
    // Maps each such name to its type, or to null if several types match. Rebuilt when there are new types.
    static std::mutex mutex;
    static std::unordered_map<std::string, const Type*> byPlainName;
    static size_t count = 0;

    auto types = AllContainers();
    types.insert(types.end(), all.begin(), all.end());
    std::lock_guard hold(mutex);
    if (std::exchange(count, types.size()) != types.size()) {
        byPlainName.clear();
        for (auto type : types) {
            auto name = TypeName::Parse(type->FullName());
            if (!name || !HasNullable(*name)) continue;
            DropNullableArguments(*name);
            auto [place, isNew] = byPlainName.emplace(name->FullName(), type);
            if (isNew || !place->second) continue;
            place->second = place->second->IsStoredLike(*type) ? type : nullptr;
        }
    }
    auto found = byPlainName.find(wanted.FullName());
    return found == byPlainName.end() ? nullptr : found->second;
}

void TypeRegistry::ReadFormerNames() const {
    for (; formerNamesRead < all.size(); ++formerNamesRead) {
        auto type = all[formerNamesRead];
        for (auto& former : type->FormerNames()) formerNames.emplace(former, type->GenericName());
    }
}

const std::string* TypeRegistry::CurrentName(const TypeName& name) const {
    std::lock_guard hold(formerNamesMutex);
    ReadFormerNames();
    auto found = formerNames.find(name.name + ", " + name.assembly);
    if (found == formerNames.end()) found = formerNames.find(name.name);
    return found == formerNames.end() ? nullptr : &found->second;
}

void AddTypes(TypeRegistry& types, std::string_view assembly, std::initializer_list<TypeSource*> sources) {
    // Restore the previous assembly at the end, because calls can be nested: if `add` writes the first log
    // message, that registers the types of the logger.
    auto before = types.CurrentAssembly();
    types.InAssembly(std::string(assembly));
    for (auto add : sources) add(types);
    types.InAssembly(std::move(before));
}

void TypeRegistry::AddFormerName(std::string currentName, std::string formerName) {
    std::lock_guard hold(formerNamesMutex);
    ReadFormerNames();  // first, so that the check below also finds names that types declare in Describe()
    if (!formerNames.emplace(formerName, std::move(currentName)).second) {
        throw ArgumentError("The former type name '" + formerName + "' is taken.");
    }
}

}  // namespace platform
