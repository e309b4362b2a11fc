/*
 * Looks up types by name in the TypeRegistry, creates objects from them and lists the types that
 * derive from a base. A failed lookup returns null; if the name is generic, which a "`" shows,
 * ReportGenericName() then checks it step by step and reports the first problem it finds.
 */
#include "sdk/json/ReflectionUtility.h"

#include <algorithm>

#include "sdk/json/Exceptions.h"
#include "sdk/log/Log.h"

namespace Veltrane {
namespace {

/// Reports what is wrong with the name of a generic type that wasn't found.
void ReportGenericName(std::string_view typeName) {
    // A name that ends with its type arguments has no assembly behind them: "A`1[[B, Core]]" is
    // reported here, "A`1[[B, Core]], Core" is not.
    if (Trim(typeName).ends_with("]]")) {
        Exceptions::Throw(
            ArgumentError(Format("Invalid type name exception for type '{0}'. Generic types names are "
                                 "required to have assembly name specified",
                                 typeName)));
        return;
    }
    // The name must contain a "`", which the caller has checked; otherwise substr() would throw.
    auto generic = typeName.substr(typeName.find('`'));
    if (generic.find("[[") == std::string_view::npos) {
        Log::ErrorFormat(
            "Invalid generic arguments format for type '{0}'. Passed arguments string was: '{1}'", typeName,
            generic);
        return;
    }
    auto name = TypeName::Parse(typeName);
    if (!name) {
        Log::ErrorFormat("'{0}' is not a valid generic arguments format.", typeName);
        return;
    }
    // Only the first unknown argument is logged. If all are known, nothing is reported and the
    // caller just gets null.
    for (auto& argument : name->arguments) {
        auto argumentName = argument.QualifiedName();
        if (TypeRegistry::Instance().FindIncludingFormerNames(argumentName)) continue;
        Log::ErrorFormat("Unknown type '{0}' while resolving generic type.", argumentName);
        return;
    }
}

}  // namespace

const Type* ReflectionUtility::GetType(std::string_view fullName) {
    return TypeRegistry::Instance().Find(fullName);
}

const Type* ReflectionUtility::GetTypeIncludingFormerNames(std::string_view typeName) {
    if (auto type = TypeRegistry::Instance().FindIncludingFormerNames(typeName)) return type;
    if (typeName.find('`') != std::string_view::npos) ReportGenericName(typeName);
    return nullptr;
}

std::shared_ptr<void> ReflectionUtility::CreateInstance(std::string_view typeFullName,
                                                        std::span<const Value> arguments) {
    auto type = GetTypeIncludingFormerNames(typeFullName);
    return type ? type->Create(arguments) : nullptr;
}

std::vector<const Type*> ReflectionUtility::GetInheritingTypes(const Type& baseType,
                                                               const InheritingTypesFilter& filter) {
    std::vector<const Type*> found;
    for (auto type : TypeRegistry::Instance().All()) {
        if (!type->IsAssignableTo(baseType)) continue;
        // A type must pass all filters, so `includeBaseType` alone does not bring in an abstract
        // base; that also needs `includeAbstract`.
        if (type == &baseType && !filter.includeBaseType) continue;
        if (type->IsAbstract() && !filter.includeAbstract) continue;
        if (type->IsInterface() && !filter.includeInterfaces) continue;
        if (!filter.assembly.empty() && type->AssemblyName() != filter.assembly) continue;
        auto isExcluded = std::ranges::any_of(filter.excludingDerivingFrom, [&](const Type* excluded) {
            return type->IsAssignableTo(*excluded);
        });
        if (!isExcluded) found.push_back(type);
    }
    return found;
}

}  // namespace Veltrane
