/*
 * Keeps process-wide tables that lead from C++ types and stored names to Type objects. One mutex
 * guards all of them, and they hold plain pointers, so a remembered Type must stay alive for as
 * long as it can be looked up. Container names are resolved lazily: the first FindContainer()
 * after a change builds the name cache from the list of containers, and later calls only read it.
 */
#include "platform/core/KnownTypes.h"

#include <mutex>
#include <typeindex>
#include <unordered_map>
#include <unordered_set>

#include "platform/core/Type.h"

namespace platform {
namespace {

struct Known {
    std::mutex mutex;
    std::unordered_map<std::type_index, const Type*> byCppType;
    std::unordered_set<std::type_index> withFields;
    std::vector<const Type*> containers;
    std::unordered_map<std::string, const Type*> containersByName;  ///< cache of FindContainer()
};
/// Never destroyed, because destructors of other static objects may still look up types.
Known& All() {
    static auto& known = *new Known();
    return known;
}

/// How many of a type's elements and keys can be null. FindContainer() prefers the type with the highest
/// number. References to scene objects count as -1, because stored data can't contain them.
int CountNullables(const Type& type) {
    switch (type.Kind()) {
        case TypeKind::String:
            return type.IsNullable();
        case TypeKind::Pointer:
            return 1;
        case TypeKind::Reference:
            return -1;
        case TypeKind::Dictionary:
            // A map from nullable strings to pointers counts 1 + 1 = 2, one from non-nullable
            // strings to pointers 0 + 1 = 1. If both have the same name, FindContainer() returns
            // the first.
            return CountNullables(*type.Key()) + CountNullables(*type.Element());
        case TypeKind::List:
        case TypeKind::Array:
        case TypeKind::Nullable:
            return CountNullables(*type.Element());
        default:
            return 0;
    }
}

}  // namespace

void RememberCppType(const Type& type) {
    std::lock_guard hold(All().mutex);
    // If the C++ type already has an entry, emplace() keeps the old one.
    All().byCppType.emplace(type.CppType(), &type);
}

const Type& TypeByCppType(const std::type_info& cppType, const Type& fallback) {
    auto& known = All();
    std::lock_guard hold(known.mutex);
    auto found = known.byCppType.find(cppType);
    return found == known.byCppType.end() ? fallback : *found->second;
}

void RememberContainer(const Type& type) {
    std::lock_guard hold(All().mutex);
    All().containers.push_back(&type);
    // An empty cache makes the next FindContainer() rebuild it, now with this type.
    All().containersByName.clear();
}

const Type* FindContainer(std::string_view fullName) {
    auto& known = All();
    std::lock_guard hold(known.mutex);
    if (known.containersByName.empty()) {
        for (auto type : known.containers) {
            auto& named = known.containersByName[type->FullName()];
            // A new name starts with a null pointer, which the first type replaces. Later types
            // need a strictly higher count, so in a tie the one remembered first stays. FullName()
            // runs under the mutex, which isn't recursive, so it must not call the functions of
            // these tables.
            if (!named || CountNullables(*type) > CountNullables(*named)) named = type;
        }
    }
    auto found = known.containersByName.find(std::string(fullName));
    return found == known.containersByName.end() ? nullptr : found->second;
}

void ForgetContainerNames() {
    std::lock_guard hold(All().mutex);
    All().containersByName.clear();
}

std::vector<const Type*> AllContainers() {
    std::lock_guard hold(All().mutex);
    return All().containers;
}

void RememberFieldsOf(const std::type_info& cppType) {
    std::lock_guard hold(All().mutex);
    All().withFields.insert(cppType);
}

bool DescribesFields(const std::type_info& cppType) {
    std::lock_guard hold(All().mutex);
    return All().withFields.contains(cppType);
}

}  // namespace platform
