/*
 * Holds free-form data as JSON text and as a tree that is parsed from it on first use. Once
 * parsed, the tree is what callers read and edit. Edits reach the text only if MarkDirty() is
 * called, and then UpdateIfDirty().
 */
#include "sdk/config/ConfigNode.h"

#include "sdk/json/Json.h"

namespace Veltrane {
namespace {

/// Removes the first name from a path such as "audio/music" and returns it.
std::string_view TakeName(std::string_view& path) {
    auto name = path.substr(0, path.find(PropertyTree::ConfigTreeSeparatorChar));
    // Also drops the separator: "audio/music" leaves "music", and the last name leaves an empty
    // path, which ends the callers' loops.
    path.remove_prefix(std::min(path.size(), name.size() + 1));
    return name;
}

}  // namespace

std::shared_ptr<PropertyTree> SerializedConfigNode::GenericData() {
    if (!genericData) genericData = Serialization::Json::GetPropertyTreeFromJson(serializedGenericData);
    return genericData;
}

std::shared_ptr<PropertyTree> SerializedConfigNode::GetGenericData(std::string_view path) {
    auto tree = GenericData();
    while (tree && !path.empty()) tree = tree->GetPropertyTree(TakeName(path));
    return tree;
}

std::shared_ptr<PropertyTree> SerializedConfigNode::GetOrCreateGenericData(std::string_view path) {
    auto tree = GenericData();
    while (!path.empty()) {
        auto name = TakeName(path);
        auto next = tree->GetPropertyTree(name);
        // Adds each missing level to the tree, but doesn't mark the data as dirty.
        if (!next) {
            next = std::make_shared<PropertyTree>();
            tree->AddPropertyTree(std::string(name), next);
        }
        tree = next;
    }
    return tree;
}

void SerializedConfigNode::UpdateIfDirty() {
    if (!isDirty) return;
    // Without a parsed tree the text is still current, so only the mark is removed.
    if (genericData) serializedGenericData = Serialization::Json::GetJsonFromPropertyTree(*genericData);
    isDirty = false;
}

}  // namespace Veltrane
