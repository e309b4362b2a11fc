#pragma once

#include <memory>
#include <string_view>

namespace Veltrane {
class PropertyTree;
}

namespace Veltrane::Serialization {

/// A configuration node that keeps, beside its fields, a tree of what they cannot hold: objects known only by
/// an interface, each with the name of its type, every scalar as a text.
///
///     an object        a subtree for each field, and "core_InstanceType" where its type must stand
///     a list           subtrees "0", "1", …
///     a scalar         the value "core_InstanceValue"
class IGenericDataProvider {
public:
    virtual ~IGenericDataProvider() = default;
    virtual std::shared_ptr<PropertyTree> GenericData() = 0;
    virtual void MarkDirty() = 0;
    virtual void UpdateIfDirty() = 0;
    /// The subtree at a path of names joined by "/", or none.
    virtual std::shared_ptr<PropertyTree> GetGenericData(std::string_view path) = 0;
    virtual std::shared_ptr<PropertyTree> GetOrCreateGenericData(std::string_view path) = 0;
};

}  // namespace Veltrane::Serialization
