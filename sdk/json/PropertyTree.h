#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/OrderedMap.h"
#include "platform/core/Signal.h"
#include "sdk/json/SmartProperty.h"

namespace Veltrane {

/// Configuration or JSON data in memory. A tree contains properties, which are texts with a signal for
/// changes, and subtrees. Keys may be paths such as "audio/music/volume"; GetProperty() and GetPropertyTree()
/// first look for an entry whose own key contains the "/". Main thread only.
class PropertyTree : public std::enable_shared_from_this<PropertyTree> {
public:
    using PropertyRef = std::shared_ptr<TextProperty>;
    using TreeRef = std::shared_ptr<PropertyTree>;
    static constexpr char ConfigTreeSeparatorChar = '/';

    PropertyTree() = default;
    /// A key must not be in both maps.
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
    bool HasSequentialLayout = false;  ///< true for an array: the keys are "0", "1", …
    Signal<> ObjectChanged;            ///< raised after changes in this tree, but not in its subtrees

    bool ContainsKey(std::string_view key) const;
    bool ContainsPropertyKey(std::string_view key) const;
    bool ContainsPropertyTreeKey(std::string_view key) const;

    PropertyRef GetProperty(std::string_view key) const;
    /// Returns a property. If it doesn't exist, creates it with the default value, and missing subtrees on
    /// its path.
    PropertyRef GetProperty(std::string_view key, const NullableString& defaultValue);
    TreeRef GetPropertyTree(std::string_view key) const;

    /// Throws ArgumentError if a property or subtree has this key already. If it is a subtree, the error may
    /// only be logged, depending on the configuration (see Exceptions). AddProperty() then returns null.
    PropertyRef AddProperty(std::string key, NullableString value);
    void AddProperty(std::string key, PropertyRef property);
    PropertyRef AddOrUpdateProperty(std::string key, NullableString value);
    bool RemoveProperty(std::string_view key);
    void AddPropertyTree(std::string key, TreeRef tree);
    bool RemovePropertyTree(std::string_view key);

    /// Merges a patch into this tree. The tree may take over objects of the patch, so don't use the patch
    /// afterwards.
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
