/*
 * Stores properties and subtrees under text keys and resolves paths by handing the part behind the
 * first "/" to the subtree named before it, so each tree looks only into its own two maps.
 * Additions are checked against the other map and then raise ObjectChanged. Update() merges a
 * patch: subtrees first, then properties, whose previous values are collected so that their
 * signals go out only after all entries are merged. Meanwhile `disableEvents` mutes ObjectChanged
 * of this tree, but its subtrees still raise theirs.
 */
#include "sdk/json/PropertyTree.h"

#include <vector>

#include "sdk/json/Exceptions.h"
#include "sdk/json/JsonProperty.h"
#include "sdk/log/Log.h"

namespace Veltrane {
namespace {

// Both parts are views into the key given to Split(), so they are valid only as long as its text.
struct Path {
    std::string_view head, rest;
};

/// Splits a path at its first "/". Returns nullopt for a key without "/".
std::optional<Path> Split(std::string_view key) {
    // For "audio/music/volume", head is "audio" and rest is "music/volume", which the subtree
    // splits again.
    auto separator = key.find(PropertyTree::ConfigTreeSeparatorChar);
    if (separator == std::string_view::npos) return std::nullopt;
    return Path{key.substr(0, separator), key.substr(separator + 1)};
}

// Turns the result of a map lookup into a shared pointer, null if there is no entry. The copy
// keeps the object alive even if the entry is removed later.
template <class Mapped>
Mapped Found(const Mapped* entry) {
    return entry ? *entry : nullptr;
}

/// Copies the text and its JSON type from `source` without notifying listeners.
void StoreSilently(TextProperty& target, const TextProperty& source) {
    using Serialization::JsonProperty;
    target.Update(source.Value());
    auto from = JsonProperty::From(source);
    auto to = const_cast<JsonProperty*>(JsonProperty::From(target));
    // If either property has no JSON data, only the text is taken over.
    if (!from || !to) return;
    to->ObjectType = from->ObjectType;
    to->EnquoteValue = from->EnquoteValue;
    to->IsWithdrawn = from->IsWithdrawn;
}

}  // namespace

bool PropertyTree::ContainsKey(std::string_view key) const {
    return ContainsPropertyKey(key) || ContainsPropertyTreeKey(key);
}

bool PropertyTree::ContainsPropertyKey(std::string_view key) const {
    auto path = Split(key);
    if (!path) return properties.Contains(key);
    auto tree = propertyTrees.Find(path->head);
    return tree && (*tree)->ContainsPropertyKey(path->rest);
}

bool PropertyTree::ContainsPropertyTreeKey(std::string_view key) const {
    auto path = Split(key);
    if (!path) return propertyTrees.Contains(key);
    auto tree = propertyTrees.Find(path->head);
    return tree && (*tree)->ContainsPropertyTreeKey(path->rest);
}

// Tries the whole key before the path. A subtree does the same with the rest, so an entry "b/c" in
// the subtree "a" is found for "a/b/c".
PropertyTree::PropertyRef PropertyTree::GetProperty(std::string_view key) const {
    if (auto found = properties.Find(key)) return *found;
    auto path = Split(key);
    if (!path) return nullptr;
    auto tree = propertyTrees.Find(path->head);
    return tree ? (*tree)->GetProperty(path->rest) : nullptr;
}

PropertyTree::PropertyRef PropertyTree::GetProperty(std::string_view key,
                                                    const NullableString& defaultValue) {
    if (auto found = properties.Find(key)) return *found;
    auto path = Split(key);
    if (!path) return AddProperty(std::string(key), defaultValue);
    auto tree = Found(propertyTrees.Find(path->head));
    if (!tree) {
        // When a patch is undone, "null" may remain in place of a subtree. Remove it to make room for the new
        // subtree.
        auto taken = properties.Find(path->head);
        if (taken && (*taken)->Value() == "null") properties.Remove(path->head);
        tree = std::make_shared<PropertyTree>();
        // This raises ObjectChanged while the new subtree is still empty; the property follows in
        // the call below.
        AddPropertyTree(std::string(path->head), tree);
    }
    return tree->GetProperty(path->rest, defaultValue);
}

PropertyTree::TreeRef PropertyTree::GetPropertyTree(std::string_view key) const {
    if (auto found = propertyTrees.Find(key)) return *found;
    auto path = Split(key);
    if (!path) return nullptr;
    if (auto tree = propertyTrees.Find(path->head)) return (*tree)->GetPropertyTree(path->rest);
    // Logged by the tree where the path breaks off, with the rest of the path: if "a" has no
    // subtree "b", a request for "a/b/c" logs "b/c". If just the last part is missing, the result
    // is null without a warning.
    Log::WarningFormat("Requested path {0} cannot be resolved in property tree ", key);
    return nullptr;
}

PropertyTree::PropertyRef PropertyTree::AddProperty(std::string key, NullableString value) {
    auto property = std::make_shared<TextProperty>(std::move(value));
    return TryAddProperty(std::move(key), property) ? property : nullptr;
}

void PropertyTree::AddProperty(std::string key, PropertyRef property) {
    TryAddProperty(std::move(key), std::move(property));
}

// Does the work for both versions of AddProperty(). The key is stored whole, without splitting it
// at "/".
bool PropertyTree::TryAddProperty(std::string key, PropertyRef property) {
    if (ContainsPropertyTreeKey(key)) {
        Exceptions::Throw(ArgumentError(
            Format("A property with the same key '{0}' already exists in the property tree. Consider using "
                   "AddOrUpdateProperty method if you want different behaviour.",
                   key)));
        // Reached if Exceptions::Throw() only logs. Adding the property anyway would make the key
        // stand for a property and a subtree at once.
        return false;
    }
    properties.Add(std::move(key), std::move(property));
    if (!disableEvents) OnObjectChanged();
    return true;
}

// Changes the property where GetProperty() finds it, which may be in a subtree. A new property is
// added to this tree under the whole key.
PropertyTree::PropertyRef PropertyTree::AddOrUpdateProperty(std::string key, NullableString value) {
    auto existing = GetProperty(key);
    if (!existing) return AddProperty(std::move(key), std::move(value));
    existing->SetValue(std::move(value));
    // Raised for an equal value too, although SetValue() then sends no signal.
    if (!disableEvents) OnObjectChanged();
    return existing;
}

// Removes only an entry of this tree with exactly this key; paths are not followed.
bool PropertyTree::RemoveProperty(std::string_view key) {
    if (!properties.Remove(key)) return false;
    if (!disableEvents) OnObjectChanged();
    return true;
}

void PropertyTree::AddPropertyTree(std::string key, TreeRef tree) {
    if (ContainsPropertyKey(key)) {
        Exceptions::Throw(ArgumentError(
            Format("A property tree with the same key '{0}' already exists in the property tree.", key)));
        return;
    }
    propertyTrees.Add(std::move(key), std::move(tree));
    if (!disableEvents) OnObjectChanged();
}

bool PropertyTree::RemovePropertyTree(std::string_view key) {
    if (!propertyTrees.Remove(key)) return false;
    if (!disableEvents) OnObjectChanged();
    return true;
}

void PropertyTree::Update(const PropertyTree& patch) {
    // Handlers of subtrees may change this tree during the update. Raise no event for that, because the event
    // at the end covers all changes.
    disableEvents = true;
    std::vector<Change> changes;
    for (auto [key, tree] : patch.propertyTrees) MergeTree(key, tree);
    for (auto [key, property] : patch.properties) MergeProperty(key, property, changes);
    disableEvents = false;
    // Sent after `disableEvents` is cleared, so changes that listeners make to this tree raise
    // ObjectChanged again. `changes` shares ownership of the properties, so one that a listener
    // removes still exists when its turn comes.
    for (auto& change : changes) change.property->SendUpdateEvent(change.previous);
    OnObjectChanged();
}

void PropertyTree::MergeTree(const std::string& key, const TreeRef& patch) {
    // An existing subtree is merged in place, so pointers to it and its listeners stay valid. A
    // missing one is filled with the patch's own object.
    if (auto existing = Found(propertyTrees.Find(key))) {
        existing->Update(*patch);
        return;
    }
    properties.Remove(key);
    propertyTrees.Add(key, patch);
}

void PropertyTree::MergeProperty(const std::string& key, const PropertyRef& patch,
                                 std::vector<Change>& changes) {
    if (propertyTrees.Contains(key)) {
        // Only the text "null" can replace a subtree. For other values, the subtree stays and the
        // patch's property is dropped.
        if (patch->Value() != "null") {
            Log::Warning(
                "The change from PropertyTree to Property is not supported for values other than 'null'!");
            return;
        }
        propertyTrees.Remove(key);
        properties.Add(key, patch);
        return;
    }
    auto existing = GetProperty(key);
    if (!existing) {
        properties.Add(key, patch);
    } else if (existing->Value() != patch->Value()) {
        // Record the old value before StoreSilently() overwrites it, because listeners receive it
        // as the previous value.
        changes.push_back({existing, existing->Value()});
        StoreSilently(*existing, *patch);
    } else if (auto known =
                   const_cast<Serialization::JsonProperty*>(Serialization::JsonProperty::From(*existing))) {
        // The text is equal, so no signal is due, but the flag still has to follow the patch.
        known->IsWithdrawn = Serialization::JsonProperty::IsAbsent(*patch);
    }
}

}  // namespace Veltrane
