#include "platform/core/TypeRegistry.h"

#include "platform/core/TypeName.h"
#include "platform/core/TypeSource.h"

namespace platform {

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

bool TypeRegistry::Begin(Type& type, std::string fullName) {
    if (type.IsRegistered()) {
        if (type.name == fullName) return false;
        throw ArgumentError("Type '" + type.FullName() + "' cannot be registered again as '" + fullName +
                            "'.");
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
    byName.emplace(type.FullName(), &type);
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
    // Arguments first: written back as their types call themselves now, they make the registered name.
    auto wanted = name;
    for (auto& argument : wanted.arguments) {
        auto type = Find(argument, withFormerNames);
        if (!type) return nullptr;
        argument = *TypeName::Parse(type->QualifiedName());
    }
    if (wanted.arrayRank > 0) {
        auto element = wanted;
        element.arrayRank = 0;
        auto type = Find(element, withFormerNames);
        return type ? FindContainer(type->FullName() + '[' + std::string(wanted.arrayRank - 1, ',') + ']')
                    : nullptr;
    }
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
    return Find(wanted, false);
}

const std::string* TypeRegistry::CurrentName(const TypeName& name) const {
    std::lock_guard hold(formerNamesMutex);
    for (; formerNamesRead < all.size(); ++formerNamesRead) {
        auto type = all[formerNamesRead];
        for (auto& former : type->FormerNames()) formerNames.emplace(former, type->GenericName());
    }
    auto found = formerNames.find(name.name + ", " + name.assembly);
    if (found == formerNames.end()) found = formerNames.find(name.name);
    return found == formerNames.end() ? nullptr : &found->second;
}

void AddTypes(TypeRegistry& types, std::string_view assembly, std::initializer_list<TypeSource*> sources) {
    auto before = types.CurrentAssembly();  // the first message registers the logger's types, at any time
    types.InAssembly(std::string(assembly));
    for (auto add : sources) add(types);
    types.InAssembly(std::move(before));
}

void TypeRegistry::AddFormerName(std::string currentName, std::string formerName) {
    CurrentName({});  // what the types tell of themselves comes first
    std::lock_guard hold(formerNamesMutex);
    if (!formerNames.emplace(formerName, std::move(currentName)).second) {
        throw ArgumentError("The former type name '" + formerName + "' is taken.");
    }
}

}  // namespace platform
