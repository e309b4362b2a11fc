#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/TypeRegistry.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane {

/// Options for GetInheritingTypes(). By default, it returns only classes that aren't abstract.
struct InheritingTypesFilter {
    bool includeAbstract = false;
    bool includeInterfaces = false;
    bool includeBaseType = false;
    std::string_view assembly = {};  ///< if set, only types of this module, see Type::AssemblyName()
    std::vector<const Type*> excludingDerivingFrom = {};  ///< these types and their subclasses are left out
};

/// Finds types by their names in configurations and stored data, and creates objects of them. For the fields,
/// parents and elements of a type, see Type.
class ReflectionUtility {
public:
    /// Finds a type by its full name, with or without the assembly, which is the name of its module. Returns
    /// null if there is none.
    static const Type* GetType(std::string_view fullName);
    /// Like GetType(), but also finds types by former names, even within type arguments.
    static const Type* GetTypeIncludingFormerNames(std::string_view typeName);

    /// Returns null if there is no such type. Throws NotSupportedError if no constructor takes the arguments.
    static std::shared_ptr<void> CreateInstance(std::string_view typeFullName,
                                                std::span<const Value> arguments = {});

    /// Creates an object of `type`, which must be T or derive from it.
    template <class T>
    static std::shared_ptr<T> CreateAs(const Type& type) {
        auto object = type.Create();
        return {object, static_cast<T*>(type.Cast(object.get(), TypeOf<T>()))};
    }

    /// Classes that derive from the type or implement it, in the order of their registration.
    static std::vector<const Type*> GetInheritingTypes(const Type& baseType,
                                                       const InheritingTypesFilter& filter = {});
};

}  // namespace Veltrane
