/*
 * Rebuilds nested generic data from a flat list of nodes. Converter first indexes the nodes by
 * propertyGuid, then follows each root recursively: nodes with children become subtrees, and the
 * values of the others are parsed as JSON and wrapped. One converter handles all roots, so they
 * share its object count, and whatever exceeds a limit is left out without an error.
 */
#include "sdk/json/LegacyGenericData.h"

#include <unordered_map>

#include "sdk/json/JsonParser.h"
#include "sdk/json/JsonSerializer.h"

namespace Veltrane::Serialization {
namespace {

// The key under which the old format repeats an object's type. Its value isn't converted, because
// GenericObjectNode::type contains the type, too.
constexpr std::string_view TypeName = "type";
// Limits for damaged data whose nodes refer to each other in a cycle.
constexpr int DeepestNesting = 256;
constexpr int MostObjects = 100'000;

using TreeRef = PropertyTree::TreeRef;

/// Wraps each value in a subtree, as generic data requires: "a": 1 becomes "a": {"core_InstanceValue": 1}.
void WrapValues(PropertyTree& tree) {
    // Existing subtrees come first, since the wrappers added below are subtrees too and would be
    // wrapped again. The values are collected before the tree is changed, so that no loop runs
    // over a collection being modified.
    for (auto [key, subtree] : tree.PropertyTrees()) WrapValues(*subtree);
    std::vector<std::pair<std::string, PropertyTree::PropertyRef>> values;
    for (auto [key, property] : tree.Properties()) {
        if (key != TypeName) values.emplace_back(key, property);
    }
    for (auto& [key, property] : values) {
        auto wrapped = std::make_shared<PropertyTree>();
        wrapped->AddProperty(std::string(EncodedValueKey), property);
        tree.RemoveProperty(key);
        tree.AddPropertyTree(key, wrapped);
    }
}

TreeRef FindOrAdd(TreeRef tree, std::string_view path) {
    while (true) {
        // Without a further separator, find() returns npos, which min() turns into the path's
        // length, so the last name is handled like the others.
        auto separator = std::min(path.find(PropertyTree::ConfigTreeSeparatorChar), path.size());
        auto name = path.substr(0, separator);
        if (auto found = tree->PropertyTrees().Find(name)) {
            tree = *found;
        } else {
            auto added = std::make_shared<PropertyTree>();
            tree->AddPropertyTree(std::string(name), added);
            tree = added;
        }
        if (separator == path.size()) return tree;
        path.remove_prefix(separator + 1);
    }
}

class Converter {
public:
    explicit Converter(const std::vector<GenericObjectNode>& nodes) {
        // The index holds views and pointers into `nodes`, which must outlive the converter
        // unchanged. If a propertyGuid occurs twice, the first node wins.
        for (auto& node : nodes) byGuid.emplace(node.propertyGuid, &node);
    }

    void Convert(const GenericObjectNode& node, const std::string& name, const TreeRef& parent,
                 int depth = 0) {
        // Depth alone isn't enough: a node with two children that lead back to it doubles the
        // calls at each level. The total count stops that.
        if (name == TypeName || depth > DeepestNesting || ++objects > MostObjects) return;
        if (node.children.empty()) {
            if (node.value.empty()) return;
            auto tree = JsonParser::ParseJsonToPropertyTree(node.value);
            WrapValues(*tree);
            parent->AddPropertyTree(name, tree);
            return;
        }
        auto tree = FindOrAdd(parent, name);
        if (!node.type.empty()) tree->AddOrUpdateProperty(std::string(EncodedTypeKey), node.type);
        for (size_t i = 0; i < node.children.size(); ++i) {
            auto& child = node.children[i];
            auto found = byGuid.find(child.propertyGuid);
            // A child whose node doesn't exist is skipped, but still uses up its index: an unnamed
            // third child is always called "2".
            if (found == byGuid.end()) continue;
            Convert(*found->second, child.name.empty() ? std::to_string(i) : child.name, tree, depth + 1);
        }
    }

private:
    std::unordered_map<std::string_view, const GenericObjectNode*> byGuid;
    int objects = 0;
};

}  // namespace

std::shared_ptr<PropertyTree> LegacyGenericDataConverter::ConvertLegacyGenericDataToContainer(
    const ILegacyGenericDataProvider& provider) {
    auto result = std::make_shared<PropertyTree>();
    Converter converter(provider.GenericObjects());
    for (auto& root : provider.RootGenericObjects()) converter.Convert(root, root.path, result);
    return result;
}

}  // namespace Veltrane::Serialization
