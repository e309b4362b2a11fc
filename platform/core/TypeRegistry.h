#pragma once

#include <mutex>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "platform/core/TypeName.h"
#include "platform/core/TypeOf.h"

namespace platform {

/// All types that can be named in stored data, in the configuration and in scenes. Each source file registers
/// its own types, see TypeSource.
///
/// Registering a type again under the same name changes nothing. Register types on the main thread, before
/// other threads search for types.
class TypeRegistry {
public:
    static TypeRegistry& Instance();

    /// Sets the assembly, which is the name of the module, for all types that are registered after this call.
    void InAssembly(std::string name) { assembly = std::move(name); }
    const std::string& CurrentAssembly() const { return assembly; }

    /// Registers T. `Parents` are its base class, if that has a Describe(), and its interfaces. Register an
    /// interface before the classes that implement it. Throws ArgumentError if `Parents` lacks a base class
    /// with described fields, because these fields would not be stored.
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
    /// Registers an instance of a template. `definitionName` is the template's name without arguments, for
    /// example "Veltrane.SmartProperty". Throws ArgumentError if a type in `arguments` isn't registered yet.
    template <class T, class... Parents>
    void AddGeneric(std::string definitionName, std::vector<const Type*> arguments) {
        SetArguments(TypeStorage<T>::Get(), std::move(arguments));
        Add<T, Parents...>(std::move(definitionName));
    }

    /// All registered types, in the order of registration.
    const std::vector<const Type*>& All() const { return all; }

    /// Finds a type by its full name, with or without its assembly. Ignores what follows the assembly, for
    /// example ", Version=1.0.0.0". Returns null if no type has this name now; former names aren't searched.
    const Type* Find(std::string_view name) const;
    /// Like Find(), but also finds types by former names, even within type arguments.
    const Type* FindIncludingFormerNames(std::string_view name) const;

    /// Makes FindIncludingFormerNames() find a type by a former name. Both names are without type arguments.
    /// Throws ArgumentError if the former name is already in use.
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
        // A virtual base class has no fixed offset, so it stays 0. That does no harm: only stored fields need
        // the offset, and virtual base classes can't have any.
        if constexpr (isDirect) {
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
    /// Adds the former names that types declare in Describe() to `formerNames`. Lock `formerNamesMutex`
    /// before the call.
    void ReadFormerNames() const;
    const std::string* CurrentName(const TypeName& name) const;

    std::string assembly;
    std::vector<const Type*> all;
    /// If several types have the same name, this contains the one that can load the stored data of all.
    std::unordered_map<std::string, const Type*> byName;

    mutable std::mutex formerNamesMutex;
    mutable std::unordered_map<std::string, std::string> formerNames;  ///< former name → current name
    mutable size_t formerNamesRead = 0;  ///< number of types in `all` whose former names were read
};

}  // namespace platform
