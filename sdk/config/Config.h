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

/// The configuration of the whole program: a tree that hands out its sections as typed objects. An object is
/// shared by all who ask while somebody keeps it, and follows every patch. Main thread only.
///
///     auto audio = Core::Config->GetConfigNode<AudioConfigNode>("audio");
class Config : public PropertyTree {
public:
    Config() = default;
    explicit Config(const PropertyTree& content)  ///< shares its values and subtrees
        : PropertyTree(content.Properties(), content.PropertyTrees(), content.HasSequentialLayout) {}

    /// Never none: without such a section an object with its defaults, which no patch reaches.
    template <class T>
    std::shared_ptr<T> GetConfigNode(std::string_view key) {
        return std::static_pointer_cast<T>(GetDeserializedPropertyTree(TypeOf<T>(), key));
    }
    std::shared_ptr<void> GetDeserializedPropertyTree(const Type& type, std::string_view key);
    /// For nodes that have a key of their own.
    template <class T>
        requires std::is_base_of_v<ConfigNode, T>
    std::shared_ptr<T> GetConfigNode() {
        return GetConfigNode<T>(T::ConfigKey);
    }
    /// For sections whose key is their type's name.
    template <class T>
        requires std::is_base_of_v<JsonConfigNode, T>
    std::shared_ptr<T> GetConfigNode() {
        return GetConfigNode<T>(KeyOf(TypeOf<T>()));
    }

    /// The object read from a subtree of the configuration, shared like the others.
    template <class T>
    std::shared_ptr<T> DeserializePropertyTree(const std::shared_ptr<PropertyTree>& tree) {
        return std::static_pointer_cast<T>(DeserializePropertyTree(tree, TypeOf<T>()));
    }
    std::shared_ptr<void> DeserializePropertyTree(const std::shared_ptr<PropertyTree>& tree,
                                                  const Type& type);

    void Update(const PropertyTree& patch) override;

    /// Objects handed out so far stay as they are from now on.
    void ClearWeakReferences();

private:
    struct HandedOut {
        const Type* type = nullptr;
        std::weak_ptr<void> object;           ///< of the type
        std::weak_ptr<PropertyTree> section;  ///< tells a new subtree at an old one's address
    };

    std::shared_ptr<void> GetDefault(std::string_view key, const Type& type);
    std::string KeyOf(const Type& type) const;
    void ResetObject(const std::string& key, const HandedOut& known);

    std::unordered_map<const PropertyTree*, HandedOut> objects;
    std::unordered_map<std::string, HandedOut> defaults;
};

}  // namespace Veltrane
