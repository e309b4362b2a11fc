#include "sdk/config/Config.h"

#include <vector>

#include "sdk/config/ObjectPatch.h"
#include "sdk/json/Json.h"
#include "sdk/log/Log.h"

namespace Veltrane {
namespace {

bool HasNulls(const PropertyTree& tree) {
    for (auto [key, property] : tree.Properties()) {
        auto& text = property->Value();
        if (!text || ToLower(*text) == "null") return true;
    }
    for (auto [key, subtree] : tree.PropertyTrees()) {
        if (HasNulls(*subtree)) return true;
    }
    return false;
}

}  // namespace

std::shared_ptr<void> Config::GetObject(std::string_view key, const Kind& kind) {
    auto section = GetPropertyTree(key);
    if (!section) return GetDefault(key, kind);

    auto& known = objects[section.get()];
    if (auto object = known.section.lock() == section ? known.object.lock() : nullptr) {
        if (auto same = known.kind.type->Cast(object.get(), *kind.type)) return {object, same};
        Log::ErrorFormat(
            "Requested property tree as type '{0}' is incompatible with instance cache (type '{1}'). "
            "This error might be caused because an incorrect type or property tree key was selected for "
            "getting a deserialized property tree from Config.",
            kind.type->FullName(), known.kind.type->FullName());
    }
    auto object = Serialization::Json::DeserializeFromPropertyTree(*kind.type, *section);
    objects[section.get()] = {kind, object, section};
    return object;
}

std::shared_ptr<void> Config::GetDefault(std::string_view key, const Kind& kind) {
    auto& known = defaults[std::string(key)];
    auto object = known.kind.type == kind.type ? known.object.lock() : nullptr;
    if (object) return object;
    Log::InfoFormat("Could not find property tree data under {0}. Defaulting values!", key);
    object = kind.create();
    known = {kind, object, {}};
    return object;
}

std::string Config::KeyOf(const Type& type) const {
    auto key = type.QualifiedName();
    if (propertyTrees.Contains(key)) return key;
    // Written when the type's code lay in another module.
    auto name = type.FullName() + ',';
    for (auto [other, section] : propertyTrees) {
        if (other.starts_with(name)) return other;
    }
    return key;
}

void Config::Update(const PropertyTree& patch) {
    std::vector<std::pair<std::string, HandedOut>> withdrawn;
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
        if (known == objects.end() || known->second.section.lock() != *section) continue;
        auto kind = known->second.kind;
        auto object = known->second.object.lock();
        if (!object) continue;
        auto node = kind.node(object.get());
        if (node && !node->WantsExternalUpdates()) continue;
        std::shared_ptr<void> fresh;
        if (hasNulls) fresh = Serialization::Json::DeserializeFromPropertyTree(*kind.type, **section);
        PatchObject(*kind.type, object.get(), *changes, fresh.get());
        if (node) node->TellUpdated();
    }
}

/// Its section is gone: it holds what an object without one does, and is handed out as that.
void Config::ResetObject(const std::string& key, const HandedOut& known) {
    auto object = known.object.lock();
    if (!object) return;
    auto node = known.kind.node(object.get());
    if (node && !node->WantsExternalUpdates()) return;
    auto fresh = known.kind.create();
    for (auto& field : known.kind.type->Fields()) {
        auto assign = field.FieldType().Access().assign;
        if (assign) assign(field.In(object.get()), field.In(fresh.get()));
    }
    defaults[key] = known;
    if (node) node->TellUpdated();
}

void Config::ClearWeakReferences() {
    objects.clear();
    defaults.clear();
}

}  // namespace Veltrane
