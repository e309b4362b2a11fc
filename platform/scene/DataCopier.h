#pragma once

#include <functional>
#include <memory>
#include <unordered_map>
#include <vector>

#include "platform/core/TypeRegistry.h"

namespace platform {

/// Copies the described fields of components, for copies of scene objects. Lists, records and objects behind
/// pointers are copied with everything in them. Fields that aren't described, and the subscribers of signals,
/// are not copied. A reference to an object that has been copied as well leads to its copy; other references
/// stay as they are.
class DataCopier {
public:
    /// Whether objects of a type are resources, such as pictures, which copies share with the original.
    using IsAsset = std::function<bool(const Type& type)>;
    explicit DataCopier(IsAsset isAsset) : isAsset(std::move(isAsset)) {}

    /// Makes references to the original lead to the copy. Call it for all objects before CopyFields().
    void AddCopy(const Object& original, Object& copy) { copies.emplace(&original, &copy); }
    /// Copies the described fields. `to` is a new object of the same type.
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
    /// Values still to be copied. With a list instead of recursion, deeply nested data can't overflow the
    /// call stack.
    std::vector<Rest> rest;
};

/// Sets all references in an object's described fields to null, also within records, lists, and objects that
/// only this one points to. Otherwise destroyed objects that refer to each other would never be freed.
void ForgetReferences(const Type& type, void* object);

}  // namespace platform
