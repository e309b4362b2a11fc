#pragma once

#include <functional>
#include <memory>
#include <unordered_map>
#include <vector>

#include "platform/core/TypeRegistry.h"

namespace platform {

/// Copies authored data: described fields, and whole values that describe none. Lists, records and shared
/// objects are copied with all that they hold; run-time state and subscribers start fresh. References to what
/// has a copy lead to that copy, others stay.
class DataCopier {
public:
    /// Shared objects of the type are no data of their holder: copies share them.
    using IsAsset = std::function<bool(const Type& type)>;
    explicit DataCopier(IsAsset isAsset) : isAsset(std::move(isAsset)) {}

    void AddCopy(const Object& original, Object& copy) { copies.emplace(&original, &copy); }
    /// The target is a fresh object of the same type.
    void CopyFields(const Type& type, const void* from, void* to);

private:
    struct Rest {
        const Type* type;
        const void* from;
        void* to;
    };
    void Later(const Type& type, const void* from, void* to) { rest.push_back({&type, from, to}); }
    void CopyValue(const Type& type, const void* from, void* to);
    void CopyList(const Type& type, const void* from, void* to);
    void CopyDictionary(const Type& type, const void* from, void* to);
    void CopyPointer(const Type& type, const void* from, void* to);
    void CopyErased(const Value& from, Value& to);

    IsAsset isAsset;
    std::unordered_map<const Object*, Object*> copies;
    std::unordered_map<const void*, std::shared_ptr<void>> sharedCopies;
    std::vector<Rest> rest;  ///< what is still to be copied: a list, for data may be nested to any depth
};

/// Empties the described references of an object, through records, lists, and what nobody else shares.
void ForgetReferences(const Type& type, void* object);

}  // namespace platform
