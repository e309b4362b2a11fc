#include "sdk/json/JsonDocument.h"

#include <charconv>

#include "sdk/json/PropertyTree.h"

// The constructor that reads a text is in JsonReader.cpp.

namespace Veltrane::Serialization {

JsonDocument::JsonDocument(const PropertyTree& tree) {
    nodes.emplace_back();
    Add(tree);
}

void JsonDocument::Add(const PropertyTree& tree) {
    auto self = nodes.size() - 1;
    nodes[self].start = &tree;
    nodes[self].kind = tree.HasSequentialLayout ? JsonObjectType::Array : JsonObjectType::Object;
    nodes[self].size = static_cast<uint32_t>(tree.Properties().size() + tree.PropertyTrees().size());
    auto addNode = [this](const std::string& key) -> Node& {
        auto& node = nodes.emplace_back();
        node.keyStart = key.data();
        node.keySize = static_cast<uint32_t>(key.size());
        return node;
    };
    for (auto [key, property] : tree.Properties()) {
        auto leaf = JsonProperty::From(*property);
        if (JsonProperty::IsAbsent(*property)) {
            --nodes[self].size;
            continue;
        }
        auto& node = addNode(key);
        auto& text = property->Value();
        node.kind = !text ? JsonObjectType::Null : leaf ? leaf->ObjectType : JsonObjectType::String;
        std::string_view view = text ? std::string_view(*text) : "null";
        node.start = view.data();
        node.size = static_cast<uint32_t>(view.size());
    }
    for (auto [key, subtree] : tree.PropertyTrees()) {
        addNode(key);
        Add(*subtree);
    }
    nodes[self].nodeCount = static_cast<uint32_t>(nodes.size() - self);
}

std::shared_ptr<PropertyTree> JsonDocument::Node::Tree() const {
    if (start) return const_cast<PropertyTree*>(static_cast<const PropertyTree*>(start))->shared_from_this();
    uint32_t scalars = 0;
    auto child = FirstChild();
    for (uint32_t i = 0; i < Count(); ++i, child = child->Next()) scalars += child->IsScalar();

    // All leaves of a level share one memory allocation, because a configuration has thousands of leaves.
    std::shared_ptr<JsonProperty[]> leaves;
    if (scalars > 0) leaves = std::make_shared_for_overwrite<JsonProperty[]>(scalars);
    auto leaf = leaves.get();
    OrderedMap<std::string, PropertyTree::PropertyRef> properties;
    OrderedMap<std::string, PropertyTree::TreeRef> trees;
    properties.Reserve(scalars);
    trees.Reserve(Count() - scalars);
    child = FirstChild();
    for (uint32_t i = 0; i < Count(); ++i, child = child->Next()) {
        char position[12];
        auto positionEnd = std::to_chars(position, std::end(position), i).ptr;
        auto key = child->HasKey() ? child->Key() : std::string_view(position, positionEnd);
        if (child->IsScalar()) {
            leaf->Become(child->Text(), child->Kind());
            properties.AddNew(key, PropertyTree::PropertyRef(leaves, leaf++));
        } else {
            trees.AddNew(key, child->Tree());
        }
    }
    return std::make_shared<PropertyTree>(std::move(properties), std::move(trees),
                                          kind == JsonObjectType::Array);
}

}  // namespace Veltrane::Serialization
