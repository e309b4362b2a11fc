#pragma once

#include <mutex>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "platform/core/TypeName.h"
#include "platform/core/TypeOf.h"

namespace platform {

/// Every type that stored data, configuration and scenes may name. Each source adds its own, see TypeSource.
///
/// Adding a type again under the same name changes nothing. Types are added on the main thread, before others
/// look for them; then any thread may.
class TypeRegistry {
public:
    static TypeRegistry& Instance();

    /// The assembly of the types added from here on.
    void InAssembly(std::string name) { assembly = std::move(name); }
    const std::string& CurrentAssembly() const { return assembly; }

    /// The parents are the base class, when it is a described one, and the interfaces in their order, which
    /// must have been registered before. Throws ArgumentError when a base class with described fields is
    /// missing: they would not be stored.
    template <class T, class... Parents>
    void Add(std::string fullName) {
        auto& type = TypeStorage<T>::Get();
        if (!Begin(type, std::move(fullName), {&TypeOf<Parents>()...})) return;
        (AddParent<T, Parents>(type), ...);
        End(type);
    }
    template <class T, class... Parents>
    void AddInterface(std::string fullName) {
        auto& type = TypeStorage<T>::Get();
        MakeInterface(type);
        Add<T, Parents...>(std::move(fullName));
    }
    /// An instance of a generic type; the name is the definition's, without a backquote and arguments. Throws
    /// ArgumentError when an argument has no name yet: register it before.
    template <class T, class... Parents>
    void AddGeneric(std::string definitionName, std::vector<const Type*> arguments) {
        SetArguments(TypeStorage<T>::Get(), std::move(arguments));
        Add<T, Parents...>(std::move(definitionName));
    }

    /// In the order of registration.
    const std::vector<const Type*>& All() const { return all; }

    /// By full name, or by qualified name with its assembly. Version, culture and key parts are ignored.
    /// Former names do not count. None when nothing has the name.
    const Type* Find(std::string_view name) const;
    /// The same, with former names accepted for the type itself and inside generic arguments.
    const Type* FindIncludingFormerNames(std::string_view name) const;

    /// Throws ArgumentError when the former name is taken.
    void AddFormerName(std::string currentName, std::string formerName);

private:
    TypeRegistry();
    void MakeInterface(Type& type);
    static bool LeadsTo(const Type& type, const std::type_info& base);
    static const std::type_info* FindMissingBase(const std::type_info& cppType,
                                                 const std::vector<const Type*>& parents);
    static void SetArguments(Type& type, std::vector<const Type*> arguments);
    bool Begin(Type& type, std::string fullName, std::vector<const Type*> parents);
    void End(const Type& type);

    template <class T, class Parent>
    void AddParent(Type& type) {
        static_assert(std::is_base_of_v<Parent, T>);
        ptrdiff_t offset = 0;
        constexpr bool isDirect = requires(Parent* parent) { static_cast<T*>(parent); };
        if constexpr (isDirect) {  // a virtual parent has no fixed place, and no stored fields
            auto probe = reinterpret_cast<T*>(alignof(T) * 4096);
            offset = reinterpret_cast<std::byte*>(static_cast<Parent*>(probe)) -
                     reinterpret_cast<std::byte*>(probe);
        }
        AddParent(type, {&TypeOf<Parent>(),
                         [](void* object) -> void* { return static_cast<Parent*>(static_cast<T*>(object)); },
                         offset});
    }
    void AddParent(Type& type, Type::Parent parent);
    const Type* Find(const TypeName& name, bool withFormerNames) const;
    const Type* FindDefinition(TypeName name, bool withFormerNames) const;
    const Type* FindWithPlainNullables(const TypeName& name) const;
    const std::string* CurrentName(const TypeName& name) const;

    std::string assembly;
    std::vector<const Type*> all;
    std::unordered_map<std::string, const Type*> byName;  ///< first registered wins

    mutable std::mutex formerNamesMutex;
    mutable std::unordered_map<std::string, std::string> formerNames;  ///< to current definition names
    mutable size_t formerNamesRead = 0;                                ///< how many of `all` have told theirs
};

}  // namespace platform
