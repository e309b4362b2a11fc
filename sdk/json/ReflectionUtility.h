#pragma once

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/TypeRegistry.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane {

/// Which types GetInheritingTypes() returns beside the plain classes.
struct InheritingTypesFilter {
    bool includeAbstract = false;
    bool includeInterfaces = false;
    bool includeBaseType = false;
    std::string_view assembly = {};                       ///< empty: any
    std::vector<const Type*> excludingDerivingFrom = {};  ///< nor these themselves
};

/// Finds and makes types that configurations and stored data name. What a type tells of itself (fields,
/// parents, elements) is asked of the Type.
class ReflectionUtility {
public:
    /// By full name, with or without the assembly; None when the program knows no such type.
    static const Type* GetType(std::string_view fullName);
    /// The same for stored names: former ones count, also inside generic arguments.
    static const Type* GetTypeIncludingFormerNames(std::string_view typeName);

    /// None when there is no such type; throws NotSupportedError when no constructor takes the arguments.
    static std::shared_ptr<void> CreateInstance(std::string_view typeFullName,
                                                std::span<const Value> arguments = {});

    /// A new object of the class, which must be a T or implement it.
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
