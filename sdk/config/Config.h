#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>

#include "platform/core/TypeOf.h"
#include "sdk/config/ConfigNode.h"
#include "sdk/json/PropertyTree.h"

namespace Veltrane {

/// Implement this interface in a class that is read from the root of the configuration, by passing the Config
/// itself to DeserializePropertyTree(). The method is called after each patch, because patches don't change
/// the fields of such an object. Read the new values from the tree: the fields of config nodes change only
/// after this call. Register the class with this interface as a parent.
class IPropertyTreeUpdateWatcher {
public:
    virtual ~IPropertyTreeUpdateWatcher() = default;
    virtual void OwnerPropertyTreeUpdated() = 0;
};
/// The older form of IPropertyTreeUpdateWatcher.
class IContainerUpdateWatcher {
public:
    virtual ~IContainerUpdateWatcher() = default;
    virtual void OwnerContainerUpdated() = 0;
};

/// The configuration of the program: a tree whose sections can be read as objects. All callers that read the
/// same section share one object, as long as one of them keeps it. When the configuration is patched, the
/// fields of these objects change in place. Main thread only.
///
///     auto audio = Core::Config->GetConfigNode<AudioConfigNode>("audio");
class Config : public PropertyTree {
public:
    Config() = default;
    explicit Config(const PropertyTree& content)  ///< doesn't copy values and subtrees, but shares them
        : PropertyTree(content.Properties(), content.PropertyTrees(), content.HasSequentialLayout) {}

    /// Reads a section. Never returns null: if there is no such section, the returned object has default
    /// values, and patches don't change this object.
    template <class T>
    std::shared_ptr<T> GetConfigNode(std::string_view key) {
        return std::static_pointer_cast<T>(GetDeserializedPropertyTree(TypeOf<T>(), key));
    }
    std::shared_ptr<void> GetDeserializedPropertyTree(const Type& type, std::string_view key);
    /// For types that define their section's key as ConfigKey.
    template <class T>
        requires std::is_base_of_v<ConfigNode, T>
    std::shared_ptr<T> GetConfigNode() {
        return GetConfigNode<T>(T::ConfigKey);
    }
    /// For types whose name is the key of their section.
    template <class T>
        requires std::is_base_of_v<JsonConfigNode, T>
    std::shared_ptr<T> GetConfigNode() {
        return GetConfigNode<T>(KeyOf(TypeOf<T>()));
    }

    /// Reads an object from any subtree of the configuration. It is shared and patched like a section.
    template <class T>
    std::shared_ptr<T> DeserializePropertyTree(const std::shared_ptr<PropertyTree>& tree) {
        return std::static_pointer_cast<T>(DeserializePropertyTree(tree, TypeOf<T>()));
    }
    std::shared_ptr<void> DeserializePropertyTree(const std::shared_ptr<PropertyTree>& tree,
                                                  const Type& type);

    void Update(const PropertyTree& patch) override;

    /// Detaches all objects that were read so far: patches don't change them any more, and the next callers
    /// get new objects.
    void ClearWeakReferences();

    // Deprecated names

    [[deprecated(
        "GetDeserializedContainer is obsolete and will be removed in the future. Use "
        "GetDeserializedPropertyTree instead.")]]
    std::shared_ptr<void> GetDeserializedContainer(const Type& type, std::string_view key) {
        return GetDeserializedPropertyTree(type, key);
    }
    template <class T>
    [[deprecated(
        "DeserializeContainer is obsolete and will be removed in the future. Use DeserializePropertyTree "
        "instead.")]]
    std::shared_ptr<T> DeserializeContainer(const std::shared_ptr<PropertyTree>& tree) {
        return DeserializePropertyTree<T>(tree);
    }
    [[deprecated(
        "DeserializeContainer is obsolete and will be removed in the future. Use DeserializePropertyTree "
        "instead.")]]
    std::shared_ptr<void> DeserializeContainer(const std::shared_ptr<PropertyTree>& tree, const Type& type) {
        return DeserializePropertyTree(tree, type);
    }

protected:
    void OnObjectChanged() override;

private:
    /// An object that callers have read and may still use.
    struct SharedObject {
        const Type* type = nullptr;
        std::weak_ptr<void> object;
        /// The subtree from which the object was read. Check that it still exists: after it was deleted, a
        /// new subtree may get the same address.
        std::weak_ptr<PropertyTree> section;
    };

    std::shared_ptr<void> GetDefault(std::string_view key, const Type& type);
    std::string KeyOf(const Type& type) const;
    void ResetObject(const std::string& key, const SharedObject& known);

    std::unordered_map<const PropertyTree*, SharedObject> objects;
    std::unordered_map<std::string, SharedObject> defaults;
};

}  // namespace Veltrane
