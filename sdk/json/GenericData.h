#pragma once

#include <memory>
#include <string_view>

namespace Veltrane {
class PropertyTree;
}

namespace Veltrane::Serialization {

/// A configuration node with generic data: a tree for values that its fields can't store, for example objects
/// whose class is known only at run time. The tree contains only texts:
///
///     object        a subtree for each field, and "core_InstanceType" if the class must be named
///     list          subtrees "0", "1", …
///     dictionary    a subtree for each key
///     scalar        the value "core_InstanceValue"
class IGenericDataProvider {
public:
    virtual ~IGenericDataProvider() = default;
    virtual std::shared_ptr<PropertyTree> GenericData() = 0;
    virtual void MarkDirty() = 0;      ///< call this after changing the tree
    virtual void UpdateIfDirty() = 0;  ///< if the tree was changed, stores it as text
    /// Finds a subtree by a path of names joined by "/"; null if there is none.
    virtual std::shared_ptr<PropertyTree> GetGenericData(std::string_view path) = 0;
    virtual std::shared_ptr<PropertyTree> GetOrCreateGenericData(std::string_view path) = 0;
};

}  // namespace Veltrane::Serialization
