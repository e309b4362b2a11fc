/*
 * Writes a PropertyTree as compact JSON by appending to one string that all levels of the
 * recursion share. AppendTree() writes the leaves of a level and then calls itself for each
 * subtree. For each leaf, AppendLeaf() chooses between null, bare text and quoted text.
 */
#include "sdk/json/JsonParser.h"

#include "sdk/json/JsonUtility.h"

namespace Veltrane::Serialization {
namespace {

/// Whether the value was a number, boolean or null in the JSON text, but code has replaced it by another
/// text. It must then be written in quotes.
bool HasBecomeText(const JsonProperty& leaf) {
    // The value must not be null here; AppendLeaf() tests that first. A number whose text became
    // "abc" gets quotes, one that became "12" stays bare.
    auto& text = *leaf.Value();
    auto isOther = leaf.ObjectType == JsonObjectType::Object || leaf.ObjectType == JsonObjectType::Array;
    return !isOther && text != "null" && text != "true" && text != "false" &&
           !JsonUtility::IsValidJsonNumber(text);
}

void AppendLeaf(std::string& json, const TextProperty& leaf) {
    // Null for a plain TextProperty, whose text is then quoted even if it is "12".
    auto typed = JsonProperty::From(leaf);
    if (!leaf.Value()) {
        json += "null";
    } else if (typed && !typed->EnquoteValue && !HasBecomeText(*typed)) {
        json += *leaf.Value();
    } else {
        JsonUtility::AppendQuoted(json, *leaf.Value());
    }
}

}  // namespace

std::string JsonParser::GetJsonFromPropertyTree(const PropertyTree& tree) {
    std::string json;
    AppendTree(json, tree);
    return json;
}

void JsonParser::AppendTree(std::string& json, const PropertyTree& tree) {
    auto isArray = tree.HasSequentialLayout;
    json += isArray ? '[' : '{';
    bool isFirst = true;
    // Both loops share this, so a comma also separates the last leaf from the first subtree.
    auto begin = [&](const std::string& key) {
        if (!isFirst) json += ',';
        isFirst = false;
        if (isArray) return;
        JsonUtility::AppendQuoted(json, key);
        json += ':';
    };
    for (auto [key, property] : tree.Properties()) {
        begin(key);
        AppendLeaf(json, *property);
    }
    for (auto [key, subtree] : tree.PropertyTrees()) {
        begin(key);
        AppendTree(json, *subtree);
    }
    json += isArray ? ']' : '}';
}

}  // namespace Veltrane::Serialization
