#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/OrderedMap.h"
#include "platform/core/Signal.h"
#include "sdk/json/SmartProperty.h"

namespace Veltrane {

/// Configuration and JSON data in memory: subtrees by key, and leaves that hold texts and can be observed. A
/// key with "/" is a path, unless the whole of it names something here. Main thread only.
class PropertyTree : public std::enable_shared_from_this<PropertyTree> {
public:
    using PropertyRef = std::shared_ptr<TextProperty>;
    using TreeRef = std::shared_ptr<PropertyTree>;
    static constexpr char ConfigTreeSeparatorChar = '/';

    PropertyTree() = default;
    /// A key stands in one of the two at most.
    PropertyTree(OrderedMap<std::string, PropertyRef> properties,
                 OrderedMap<std::string, TreeRef> propertyTrees, bool hasSequentialLayout)
        : HasSequentialLayout(hasSequentialLayout),
          properties(std::move(properties)),
          propertyTrees(std::move(propertyTrees)) {}
    PropertyTree(const PropertyTree&) = delete;
    PropertyTree& operator=(const PropertyTree&) = delete;
    virtual ~PropertyTree() = default;

    const OrderedMap<std::string, PropertyRef>& Properties() const { return properties; }
    const OrderedMap<std::string, TreeRef>& PropertyTrees() const { return propertyTrees; }
    bool HasSequentialLayout = false;  ///< stands for an array; the keys are "0", "1", …
    Signal<> ObjectChanged;            ///< this level's content changed

    bool ContainsKey(std::string_view key) const;
    bool ContainsPropertyKey(std::string_view key) const;
    bool ContainsPropertyTreeKey(std::string_view key) const;

    PropertyRef GetProperty(std::string_view key) const;
    /// Makes the value, and the subtrees on the way to it, when it is absent.
    PropertyRef GetProperty(std::string_view key, const NullableString& defaultValue);
    TreeRef GetPropertyTree(std::string_view key) const;

    PropertyRef AddProperty(std::string key, NullableString value);
    void AddProperty(std::string key, PropertyRef property);
    PropertyRef AddOrUpdateProperty(std::string key, NullableString value);
    bool RemoveProperty(std::string_view key);
    void AddPropertyTree(std::string key, TreeRef tree);
    bool RemovePropertyTree(std::string_view key);

    /// Merges a patch. Its objects may be adopted, so it must not be used again.
    virtual void Update(const PropertyTree& patch);

protected:
    virtual void OnObjectChanged() { ObjectChanged.RaiseLogged("Error after a change of a tree: "); }

    OrderedMap<std::string, PropertyRef> properties;
    OrderedMap<std::string, TreeRef> propertyTrees;

private:
    struct Change {
        PropertyRef property;
        NullableString previous;
    };

    bool TryAddProperty(std::string key, PropertyRef property);
    void MergeTree(const std::string& key, const TreeRef& patch);
    void MergeProperty(const std::string& key, const PropertyRef& patch, std::vector<Change>& changes);

    bool disableEvents = false;
};

}  // namespace Veltrane
