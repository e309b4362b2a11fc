/*
 * Shares one object per section among its readers and changes it in place when a patch arrives.
 * Two maps of weak references keep track of these objects: one by the address of the subtree, the
 * other by key for sections that don't exist. Update() merges the patch into the tree first, then
 * resets objects whose sections are gone and patches those whose sections have changes. The maps
 * own nothing, so an object lives only while a reader holds it.
 */
#include "sdk/config/Config.h"

#include <vector>

#include "platform/core/EngineLog.h"
#include "platform/core/TypeRegistry.h"
#include "sdk/config/ObjectPatch.h"
#include "sdk/json/Json.h"
#include "sdk/log/Log.h"

namespace Veltrane {
namespace {

bool HasNulls(const PropertyTree& tree) {
    for (auto [key, property] : tree.Properties()) {
        auto& text = property->Value();
        // The text "null" counts as a null too, in upper or lower case.
        if (!text || ToLower(*text) == "null") return true;
    }
    for (auto [key, subtree] : tree.PropertyTrees()) {
        if (HasNulls(*subtree)) return true;
    }
    return false;
}

/// Calls the method if the object's class implements the interface.
template <class Interface>
void Tell(const Type& type, void* object, void (Interface::*method)()) {
    auto watcher = static_cast<Interface*>(type.Cast(object, TypeOf<Interface>()));
    if (watcher) RunLogged([&] { (watcher->*method)(); }, "Error after a change of the configuration: ");
}

}  // namespace

std::shared_ptr<void> Config::GetDeserializedPropertyTree(const Type& type, std::string_view key) {
    auto section = GetPropertyTree(key);
    return section ? DeserializePropertyTree(section, type) : GetDefault(key, type);
}

std::shared_ptr<void> Config::DeserializePropertyTree(const std::shared_ptr<PropertyTree>& tree,
                                                      const Type& type) {
    auto& known = objects[tree.get()];
    // The address alone isn't enough to find the object: the entry counts only if its section is
    // still alive and is this very tree.
    if (auto object = known.section.lock() == tree ? known.object.lock() : nullptr) {
        // The result points to the part of the object that has the requested type, but shares
        // ownership of the whole object.
        if (auto same = known.type->Cast(object.get(), type)) return {object, same};
        Log::ErrorFormat(
            "Requested property tree as type '{0}' is incompatible with instance cache (type '{1}'). "
            "This error might be caused because an incorrect type or property tree key was selected for "
            "getting a deserialized property tree from Config.",
            type.FullName(), known.type->FullName());
    }
    auto object = Serialization::Json::DeserializeFromPropertyTree(type, *tree);
    // After a type mismatch this replaces the entry, so later patches reach the new object and no
    // longer the old one.
    objects[tree.get()] = {&type, object, tree};
    return object;
}

std::shared_ptr<void> Config::GetDefault(std::string_view key, const Type& type) {
    auto& known = defaults[std::string(key)];
    // Unlike in DeserializePropertyTree(), the type must be exactly the same. Another type gets a
    // new object, which takes over the entry.
    auto object = known.type == &type ? known.object.lock() : nullptr;
    if (object) return object;
    Log::InfoFormat("Could not find property tree data under {0}. Defaulting values!", key);
    object = type.Create();
    known = {&type, object, {}};
    return object;
}

std::string Config::KeyOf(const Type& type) const {
    auto key = type.QualifiedName();
    if (propertyTrees.Contains(key)) return key;
    // The key ends with the module that contained the type when the configuration was written. The type may
    // have moved to another module since then.
    auto name = type.FullName() + ',';
    for (auto [other, section] : propertyTrees) {
        // The comma in the name prevents a match with longer names: "Game.Audio," fits
        // "Game.Audio, Old" but not "Game.AudioMix, Old".
        if (other.starts_with(name)) return other;
    }
    return key;
}

void Config::Update(const PropertyTree& patch) {
    // A plain value under a section's key may remove that section. Its object has to be looked up
    // before the merge, because afterwards the address of the section can't be found by its key.
    std::vector<std::pair<std::string, SharedObject>> withdrawn;
    for (auto [key, property] : patch.Properties()) {
        auto section = propertyTrees.Find(key);
        auto known = section ? objects.find(section->get()) : objects.end();
        if (known != objects.end()) withdrawn.emplace_back(key, known->second);
    }
    PropertyTree::Update(patch);
    for (auto& [key, known] : withdrawn) {
        if (!propertyTrees.Contains(key)) ResetObject(key, known);
    }
    auto hasNulls = HasNulls(patch);
    for (auto [key, changes] : patch.PropertyTrees()) {
        auto section = propertyTrees.Find(key);
        auto known = section ? objects.find(section->get()) : objects.end();
        // Skips sections that nobody has read, and entries left by a deleted subtree whose address
        // is now in use again.
        if (known == objects.end() || known->second.section.lock() != *section) continue;
        auto& type = *known->second.type;
        auto object = known->second.object.lock();
        if (!object) continue;
        std::shared_ptr<void> fresh;
        // Read from the section after the merge, and only if the patch contains nulls. Otherwise
        // PatchObject() gets a null pointer.
        if (hasNulls) fresh = Serialization::Json::DeserializeFromPropertyTree(type, **section);
        PatchObject(type, object.get(), *changes, fresh.get());
    }
}

/// Sets an object to default values, because a patch has removed its section. Callers that read the missing
/// section later get this object.
void Config::ResetObject(const std::string& key, const SharedObject& known) {
    auto object = known.object.lock();
    if (!object) return;
    auto node = static_cast<PatchedNode*>(known.type->Cast(object.get(), TypeOf<PatchedNode>()));
    if (node && !node->WantsExternalUpdates()) return;
    auto fresh = known.type->Create();
    for (auto& field : known.type->Fields()) {
        // Copies the default into the existing object, so that its holders keep their pointers.
        // Fields whose type has no assign function keep their values.
        auto assign = field.FieldType().Access().assign;
        if (assign) assign(field.In(object.get()), field.In(fresh.get()));
    }
    defaults[key] = known;
    // Comes last, so that receivers see the default values and find this object if they read the
    // section again.
    if (node) node->RaiseUpdated();
}

void Config::OnObjectChanged() {
    PropertyTree::OnObjectChanged();
    auto known = objects.find(this);
    if (known == objects.end()) return;
    auto& type = *known->second.type;
    // Type and object are taken from the entry before the calls below, because a watcher may read
    // other sections and so change the map.
    auto object = known->second.object.lock();
    if (!object) return;
    Tell(type, object.get(), &IContainerUpdateWatcher::OwnerContainerUpdated);
    Tell(type, object.get(), &IPropertyTreeUpdateWatcher::OwnerPropertyTreeUpdated);
}

void Config::ClearWeakReferences() {
    objects.clear();
    defaults.clear();
}

void RegisterConfig(TypeRegistry& types) {
    types.AddInterface<IContainerUpdateWatcher>("Veltrane.Config.IContainerUpdateWatcher");
    types.AddInterface<IPropertyTreeUpdateWatcher>("Veltrane.Config.IPropertyTreeUpdateWatcher");
}

}  // namespace Veltrane
