#include "sdk/core/ServiceOrder.h"

#include <algorithm>

#include "platform/core/CppBases.h"
#include "sdk/core/ServiceAttributes.h"
#include "sdk/json/PropertyTree.h"
#include "sdk/json/ReflectionUtility.h"
#include "sdk/log/Log.h"
#include "sdk/util/ExtensionMethods.h"

namespace Veltrane::Initialization {
namespace {

using Services = std::vector<CoreServiceInitializer>;
using Chosen = std::vector<const CoreServiceInitializer*>;

std::vector<const Type*> FindKeyedInterfaces(std::span<const Type* const> types) {
    std::vector<const Type*> keyed;
    std::ranges::copy_if(types, std::back_inserter(keyed),
                         [](auto type) { return type->Markers().template Has<ServiceTypeKeyAttribute>(); });
    return keyed;
}

/// Returns the class that the configuration names for this interface, or null if there is no such class. The
/// default class is used if the name is missing or reads "null". It reads "null" if one patch has added the
/// name and a later patch has removed it.
const Type* ImplementationOf(const Type& keyedInterface, const PropertyTree& config) {
    auto attribute = keyedInterface.Markers().Find<ServiceTypeKeyAttribute>();
    if (config.ContainsPropertyTreeKey(attribute->TypeKey)) {
        Log::ErrorFormat(
            "The configuration has an object where '{0}' should name a class. The default is used.",
            attribute->TypeKey);
    }
    auto property = config.GetProperty(attribute->TypeKey);
    auto name = property ? property->Value().value_or("") : "";
    return ReflectionUtility::GetType(name.empty() || name == "null" ? attribute->DefaultType : name);
}

/// Finds the first interface with a ServiceIdentifyingTypeAttribute. Searches the type's own interfaces
/// before those of its base class. Returns null if there is none.
const Type* FindIdentifyingInterface(const Type& type) {
    if (type.IsInterface() && type.Markers().Has<ServiceIdentifyingTypeAttribute>()) return &type;
    for (auto interface : type.Interfaces()) {
        if (auto found = FindIdentifyingInterface(*interface)) return found;
    }
    return type.Base() ? FindIdentifyingInterface(*type.Base()) : nullptr;
}

const Type& IdentifyingTypeOf(const Type& service) {
    auto found = FindIdentifyingInterface(service);
    return found ? *found : service;
}

/// The registry knows only the base classes that a type was registered with.
void WarnIfBaseIsMissing(const Type& type) {
    if (type.IsAbstract() || type.IsAssignableTo(TypeOf<ICoreService>())) return;
    if (!platform::DerivesFrom(type.CppType(), typeid(ICoreService))) return;
    Log::WarningFormat(
        "The service '{0}' doesn't start, because it was registered without its base class. Add the base, "
        "for example types.Add<MyService, CoreService>(…).",
        type.FullName());
}

/// Finds all services: first the classes without a ServiceTypeKeyAttribute, in the order of `types`, then the
/// class that the configuration names for each interface with this attribute (`keyedInterfaces`).
Services FindServices(std::span<const Type* const> types, std::span<const Type* const> keyedInterfaces,
                      const PropertyTree& config) {
    Services services;
    for (auto type : types) {
        WarnIfBaseIsMissing(*type);
        auto isKeyed =
            std::ranges::any_of(keyedInterfaces, [&](auto keyed) { return type->IsAssignableTo(*keyed); });
        if (isKeyed || type->IsAbstract() || !type->IsAssignableTo(TypeOf<ICoreService>())) continue;
        services.push_back({type, &IdentifyingTypeOf(*type), nullptr});
    }
    for (auto keyed : keyedInterfaces) {
        if (auto type = ImplementationOf(*keyed, config)) services.push_back({type, keyed, nullptr});
    }
    return services;
}

/// The services whose class or identifying type is one of these types, in the order of `services`.
Chosen ServicesKnownAs(const Services& services, std::span<const Type* const> types) {
    Chosen chosen;
    for (auto& service : services) {
        if (std::ranges::any_of(types, [&](auto type) { return service.IsKnownAs(type); }))
            chosen.push_back(&service);
    }
    return chosen;
}

std::vector<const Type*> TypesOf(const std::vector<std::string>& names) {
    std::vector<const Type*> types;  // null for unknown names, which match no service
    std::ranges::transform(names, std::back_inserter(types), &ReflectionUtility::GetType);
    return types;
}

/// Whether there is exactly one of each required service. Otherwise, logs which are missing or exist twice.
bool CheckRequirements(const Services& services, const Type& dependent,
                       const RequiredServicesAttribute& required) {
    std::string missing, redundant;
    for (auto& name : required.RequiredServicesTypeNames) {
        auto found = ServicesKnownAs(services, TypesOf({name}));
        if (found.empty()) missing += (missing.empty() ? "'" : ", '") + name + "'";
        if (found.size() < 2) continue;
        redundant += "\n'" + name + "': ";
        for (auto service : found) redundant += "'" + service->serviceType->FullName() + "', ";
    }
    if (missing.empty() && redundant.empty()) return true;
    Log::Error([&] {
        auto text = "Cannot Initialize Core. Services required by '" + dependent.FullName() +
                    "' are not set up correctly.";
        if (!missing.empty()) text += "\nMissing required services: " + missing + ".";
        if (!redundant.empty())
            text += "\nRedundant implementations found of required service types:" + redundant;
        return text +
               "\nCheck Service Facade Config Node, install missing services or remove redundant "
               "implementations of services.";
    });
    return false;
}

/// The services that must start before `dependent`: first the optional ones, then the required ones.
Chosen DependenciesOf(const Services& services, const Type& dependent,
                      std::span<const Type* const> keyedInterfaces) {
    Chosen dependencies;
    if (auto after = dependent.Markers().Find<InitializeAfterServicesAttribute>()) {
        dependencies = ServicesKnownAs(services, TypesOf(after->ServicesTypeNames));
    }
    auto required = dependent.Markers().Find<RequiredServicesAttribute>();
    auto needed = required ? ServicesKnownAs(services, TypesOf(required->RequiredServicesTypeNames))
                           : ServicesKnownAs(services, keyedInterfaces);
    dependencies.insert(dependencies.end(), needed.begin(), needed.end());
    return dependencies;
}

}  // namespace

bool CoreServiceInitializer::FailsCoreInitialization() const {
    for (auto type : {serviceIdentifyingType, serviceType}) {
        if (auto attribute = type->Markers().Find<ServiceInitializationConfigurationAttribute>()) {
            return attribute->FailCoreInitializationOnServiceInitializationFail;
        }
    }
    return false;
}

std::optional<Services> FindServicesInOrder(std::span<const Type* const> types, const PropertyTree& config) {
    auto keyedInterfaces = FindKeyedInterfaces(types);
    auto services = FindServices(types, keyedInterfaces, config);

    auto isComplete = true;
    Chosen unordered;
    for (auto& service : services) {
        auto required = service.serviceType->Markers().Find<RequiredServicesAttribute>();
        if (required && !CheckRequirements(services, *service.serviceType, *required)) isComplete = false;
        unordered.push_back(&service);
    }
    if (!isComplete) return std::nullopt;

    auto dependencies = [&](auto& service) {
        return DependenciesOf(services, *service->serviceType, keyedInterfaces);
    };
    try {
        Services ordered;
        for (auto service : TopologicalSort(unordered, dependencies, true)) ordered.push_back(*service);
        return ordered;
    } catch (const std::runtime_error& ring) {
        Log::ErrorFormat(
            "Core initialization failed. Cyclic dependency between services found. Details can be found "
            "in inner exception:\n'{0}'",
            ring.what());
        return std::nullopt;
    }
}

}  // namespace Veltrane::Initialization
