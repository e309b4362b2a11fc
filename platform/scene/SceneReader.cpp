#include "platform/scene/SceneReader.h"

#include <nlohmann/json.hpp>
#include <unordered_map>

#include "platform/scene/AuthoredCalls.h"
#include "platform/scene/DataReader.h"
#include "platform/scene/Layers.h"
#include "platform/scene/ObjectCopier.h"
#include "platform/scene/WorldParts.h"

namespace platform {

/// Creates the objects of one file, and then sets the references between them.
class SceneReader {
public:
    SceneReader(World& world, Scene& scene, std::string file)
        : world(world),
          scene(scene),
          position(std::move(file)),
          data(position, [this](auto& type, auto& from, void* at) { return ReadSpecial(type, from, at); }) {}

    void ReadScene(std::string_view text);
    SceneObject* ReadTemplate(std::string_view text);

private:
    /// A field with a reference or AuthoredCalls. It is read after all objects were created, because it may
    /// name any of them.
    struct Pending {
        std::string position;
        SceneObject* object;
        const Type* type;
        Json from;
        void* at;
    };

    template <class Build>
    void ReadWhole(std::string_view text, Build build);
    Json Parse(std::string_view text) const;
    void Discard();

    void ReadObjects(const Json& from, SceneObject* parent);
    SceneObject* ReadObject(const Json& from, SceneObject* parent,
                            std::vector<SceneObject*>* known = nullptr);
    SceneObject* FindKnown(const std::string& name, std::vector<SceneObject*>& known) const;
    SceneObject* NewObject(const Json& from, const std::string& name, SceneObject* parent);
    void ReadLayer(const Json& from, SceneObject& object);
    void ReadComponents(const Json& from, SceneObject& object);
    void ReadComponent(const Json& from, SceneObject& object, std::vector<Component*>& fromTemplate);
    const ComponentClass& FindClass(const std::string& typeName) const;

    bool ReadSpecial(const Type& type, const Json& from, void* at);
    void ReadAsset(const World::AssetReader& read, const Type& type, const Json& from, void* at);
    void FindReference(const Type& type, const Json& from, void* at);
    void FindCall(const Json& from, AuthoredCalls::Call& call);
    std::vector<Value> FindArguments(const AuthoredCalls::Call& call, const Type* owner, const Json& from);
    SceneObject& FindObject(const std::string& path);

    World& world;
    Scene& scene;
    FilePosition position;
    DataReader data;
    SceneObject* current = nullptr;  ///< the object whose components are being read
    std::vector<SceneObject*> roots;
    std::vector<Pending> pending;
    bool isComplete = false;
    /// All objects of the file by their paths, for example "/Menu/Play". Filled at the first search.
    std::unordered_map<std::string, SceneObject*> byPath;
};

void ReadScene(World& world, Scene& scene, const std::string& name, std::string_view text) {
    SceneReader(world, scene, "Scene '" + name + "'").ReadScene(text);
}

SceneObject* ReadTemplate(World& world, Scene& scene, const std::string& name, std::string_view text) {
    return SceneReader(world, scene, "Template '" + name + "'").ReadTemplate(text);
}

void SceneReader::ReadScene(std::string_view text) {
    ReadWhole(text, [this](const Json& file) {
        data.AllowOnly(file, {"objects"});
        if (auto objects = file.find("objects"); objects != file.end()) ReadObjects(*objects, nullptr);
    });
}

SceneObject* SceneReader::ReadTemplate(std::string_view text) {
    ReadWhole(text, [this](const Json& file) { ReadObject(file, nullptr); });
    return roots.front();
}

template <class Build>
void SceneReader::ReadWhole(std::string_view text, Build build) {
    try {
        build(Parse(text));
        isComplete = true;
        for (auto& one : pending) {
            position.GoTo(one.position);
            current = one.object;
            ReadSpecial(*one.type, one.from, one.at);
        }
        return;
    } catch (const FormatError&) {
        Discard();
        throw;
    } catch (const std::exception& error) {  // from a component's constructor or an asset reader
        Discard();
        position.Refuse(error.what());
    }
}

void SceneReader::Discard() {
    for (auto root : roots) root->DestroyNow();
}

Json SceneReader::Parse(std::string_view text) const {
    try {
        return Json::parse(text, nullptr, true, true);
    } catch (const Json::exception& error) {
        std::string_view reason =
            error.what();  // for example "[json.exception.parse_error.101] parse error at line 3"
        position.Refuse(reason.substr(reason.find(']') + 2));
    }
}

// Reading objects and their components

void SceneReader::ReadObjects(const Json& from, SceneObject* parent) {
    if (!from.is_array()) data.Expect("A list of objects", from);
    // Children that the parent has from its template. An entry with the name of such a child changes that
    // child; any other entry creates a new object.
    std::vector<SceneObject*> known;
    if (parent) known.assign(parent->Children().begin(), parent->Children().end());
    for (auto& object : from) ReadObject(object, parent, parent ? &known : nullptr);
}

SceneObject* SceneReader::ReadObject(const Json& from, SceneObject* parent,
                                     std::vector<SceneObject*>* known) {
    std::string name;
    if (from.is_object()) data.ReadMember(from, "name", name);
    FilePosition::Step step(position, "/", name);
    data.AllowOnly(from, {"name", "tag", "layer", "active", "position", "rotation", "scale", "template",
                          "components", "children"});
    auto object = known && !from.contains("template") ? FindKnown(name, *known) : nullptr;
    if (!object) object = NewObject(from, name, parent);
    data.ReadMember(from, "tag", object->tag);
    data.ReadMember(from, "active", object->isActiveSelf);
    data.ReadMember(from, "position", object->position);
    data.ReadMember(from, "rotation", object->rotation);
    data.ReadMember(from, "scale", object->scale);
    if (auto layer = from.find("layer"); layer != from.end()) ReadLayer(*layer, *object);
    if (auto components = from.find("components"); components != from.end())
        ReadComponents(*components, *object);
    if (auto children = from.find("children"); children != from.end()) ReadObjects(*children, object);
    return object;
}

/// Finds the template's child that an entry of the file changes; null if there is none with this name. Each
/// child is found only once: if the template has several children with the same name, the first entry with
/// that name changes the first child, the second entry the second child, and so on.
SceneObject* SceneReader::FindKnown(const std::string& name, std::vector<SceneObject*>& known) const {
    auto slash = name.find('/');
    auto found = std::ranges::find(known, std::string_view(name).substr(0, slash), &SceneObject::Name);
    if (slash == std::string::npos) {
        if (found == known.end()) return nullptr;
        auto child = *found;
        known.erase(found);
        return child;
    }
    auto below =
        found == known.end() ? nullptr : (*found)->FindChild(std::string_view(name).substr(slash + 1));
    if (!below) position.Refuse("The template has no object '" + name + "'.");
    return below;
}

SceneObject* SceneReader::NewObject(const Json& from, const std::string& name, SceneObject* parent) {
    std::string path;
    SceneObject* object = nullptr;
    if (data.ReadMember(from, "template", path)) {
        auto original = world.parts->findTemplate ? world.parts->findTemplate(path) : nullptr;
        if (!original) position.Refuse("There is no template '" + path + "'.");
        object = ObjectCopier(world).Copy(*original, parent, scene);
        if (!name.empty()) object->name = name;
    } else {
        if (name.empty()) position.Refuse("An object needs a name.");
        object = world.Make(name, parent, scene);
    }
    if (!parent) roots.push_back(object);
    return object;
}

void SceneReader::ReadLayer(const Json& from, SceneObject& object) {
    FilePosition::Step step(position, ", ", "layer");
    auto layer = from.is_string() ? Layers::ByName(from.get_ref<const std::string&>()) : -1;
    if (from.is_number_integer()) data.ReadValue(TypeOf<int>(), from, &layer);
    if (layer < 0 || layer > 31) data.Expect("The name of a layer, or its number from 0 to 31,", from);
    object.layer = layer;
}

void SceneReader::ReadComponents(const Json& from, SceneObject& object) {
    if (!from.is_array()) data.Expect("A list of components", from);
    std::vector<Component*> fromTemplate(object.components.begin(), object.components.end());
    current = &object;
    for (auto& component : from) ReadComponent(component, object, fromTemplate);
}

void SceneReader::ReadComponent(const Json& from, SceneObject& object,
                                std::vector<Component*>& fromTemplate) {
    auto isNamed = from.is_object() && from.size() - from.count("enabled") == 1;
    if (!isNamed) data.Expect("A component, { \"its type\": { its fields } } and perhaps \"enabled\",", from);
    auto named = from.begin();
    if (named.key() == "enabled") ++named;

    FilePosition::Step step(position, ", ", named.key());
    auto& kind = FindClass(named.key());
    auto existing = std::ranges::find(fromTemplate, &kind, &Component::kind);
    auto component = existing == fromTemplate.end() ? kind.create() : *existing;
    if (existing == fromTemplate.end()) {
        object.Attach(component, kind);
    } else {
        fromTemplate.erase(existing);
    }
    data.ReadMember(from, "enabled", component->isEnabled);
    data.ReadFields(kind.type, *named, component->Described());
}

const ComponentClass& SceneReader::FindClass(const std::string& typeName) const {
    auto type = TypeRegistry::Instance().FindIncludingFormerNames(typeName);
    auto marker = type ? type->Markers().Find<const ComponentClass*>() : nullptr;
    if (!marker || !(*marker)->create) position.Refuse("There is no component type '" + typeName + "'.");
    return **marker;
}

// Reading fields that hold resources, references or calls

bool SceneReader::ReadSpecial(const Type& type, const Json& from, void* at) {
    if (type.Kind() == TypeKind::Pointer) {
        auto reader = world.parts->assetReaders.find(type.Element());
        if (reader == world.parts->assetReaders.end()) return false;
        ReadAsset(reader->second, type, from, at);
        return true;
    }
    auto isCalls = &type == &TypeOf<AuthoredCalls>();
    if (!isCalls && type.Kind() != TypeKind::Reference) return false;
    if (!isComplete) {
        pending.push_back({position.Text(), current, &type, from, at});
    } else if (isCalls) {
        if (!from.is_array()) data.Expect("A list of calls", from);
        auto& calls = static_cast<AuthoredCalls*>(at)->calls;
        calls.assign(from.size(), {});
        for (size_t i = 0; i < from.size(); ++i) {
            FilePosition::Step step(position, "[", std::to_string(i) + "]");
            FindCall(from[i], calls[i]);
        }
    } else {
        FindReference(type, from, at);
    }
    return true;
}

void SceneReader::ReadAsset(const World::AssetReader& read, const Type& type, const Json& from, void* at) {
    if (!from.is_string() && !from.is_null()) data.Expect("The path of a resource", from);
    auto asset = from.is_null() ? nullptr : read(from.get<std::string>());
    if (!asset && !from.is_null())
        position.Refuse("There is no " + type.Name() + " '" + from.get<std::string>() + "'.");
    type.Access().setTarget(at, asset);
}

void SceneReader::FindReference(const Type& type, const Json& from, void* at) {
    auto& access = type.Access();
    if (from.is_null()) {
        access.refer(at, nullptr);
        return;
    }
    if (!from.is_string()) data.Expect("The path of an object", from);
    auto& path = from.get_ref<const std::string&>();
    auto& object = FindObject(path);
    if (access.refer(at, &object)) return;
    for (auto& component : object.components) {
        if (access.refer(at, component.Held())) return;
    }
    position.Refuse("'" + path + "' has no " + type.FullName() + ".");
}

SceneObject& SceneReader::FindObject(const std::string& path) {
    if (path == ".") return *current;
    if (!path.starts_with('/')) {
        if (auto found = current->FindChild(path)) return *found;
        position.Refuse("There is no object '" + path + "' below this one.");
    }
    if (byPath.empty()) {
        auto add = [this](auto& self, const std::string& above, SceneObject& object) -> void {
            auto own = above + '/' + object.name;
            byPath.emplace(own, &object);  // keeps the first of several objects with the same path
            for (auto child : object.Children()) self(self, own, *child);
        };
        for (auto root : roots) add(add, "", *root);
    }
    auto found = byPath.find(path);
    if (found == byPath.end()) position.Refuse("There is no object '" + path + "' in this file.");
    return *found->second;
}

void SceneReader::FindCall(const Json& from, AuthoredCalls::Call& call) {
    data.AllowOnly(from, {"target", "component", "class", "call", "argument", "arguments"});
    const Type* owner = nullptr;
    std::string componentType;
    if (!data.ReadMember(from, "call", call.operation)) position.Refuse("It does not say what to \"call\".");
    if (data.ReadMember(from, "class", call.className)) {
        owner = TypeRegistry::Instance().FindIncludingFormerNames(call.className);
        if (!owner) position.Refuse("There is no class '" + call.className + "'.");
    } else if (!data.ReadMember(from, "target", call.target) || !call.target) {
        position.Refuse("A call needs a \"target\" or a \"class\".");
    } else if (data.ReadMember(from, "component", componentType)) {
        auto& kind = FindClass(componentType);
        for (auto& component : call.target->components) {
            if (!call.component && component->Type().IsAssignableTo(kind.type)) call.component = component;
        }
        if (!call.component) position.Refuse("'" + call.target->name + "' has no " + componentType + ".");
        owner = &call.component->Type();
    } else if (call.operation != AuthoredCalls::SetActive) {
        position.Refuse("It does not say of which \"component\".");
    }
    call.arguments = FindArguments(call, owner, from);
}

/// Finds the method that a call names and that fits its arguments. Returns the arguments, converted to the
/// types of the method's parameters. If the file gives no arguments, the method may have one parameter, which
/// gets the value that is passed to AuthoredCalls::Run(). `owner` is the class that has the method, or null
/// for "SetActive" of an object.
std::vector<Value> SceneReader::FindArguments(const AuthoredCalls::Call& call, const Type* owner,
                                              const Json& from) {
    auto one = from.find("argument"), several = from.find("arguments");
    std::span<const Json> given;
    if (one != from.end()) given = {&*one, 1};
    if (several != from.end()) {
        if (!several->is_array() || !given.empty()) data.Expect("One list of all arguments", *several);
        given = several->get_ref<const Json::array_t&>();
    }

    static const Type* const ofSetActive[] = {&TypeOf<bool>()};
    std::optional<std::span<const Type* const>> parameters;
    // Whether the file gives a list for each parameter that is a list. Among methods with the same name and
    // number of parameters, one that suits is preferred.
    auto suits = [&](std::span<const Type* const> taken) {
        for (size_t i = 0; i < given.size(); ++i) {
            if (taken[i]->Kind() == TypeKind::List && !given[i].is_array()) return false;
        }
        return true;
    };
    auto consider = [&](std::span<const Type* const> taken) {
        auto fits = taken.size() == given.size() || (given.empty() && taken.size() == 1);
        if (fits && (!parameters || (!suits(*parameters) && suits(taken)))) parameters = taken;
    };
    if (!owner) consider(ofSetActive);
    for (auto type = owner; type; type = type->Base()) {
        for (auto& method : type->Methods()) {
            auto isCallable = call.className.empty() || method.IsStatic();
            if (isCallable && method.Name() == call.operation) consider(method.Parameters());
        }
    }
    if (!parameters) {
        position.Refuse((owner ? owner->FullName() : "An object") + " has no such operation '" +
                        call.operation + "'.");
    }

    std::vector<Value> arguments;
    for (size_t i = 0; i < given.size(); ++i) {
        FilePosition::Step step(position, ", ",
                                one != from.end() ? "argument" : "arguments[" + std::to_string(i) + "]");
        auto& type = *(*parameters)[i];
        auto argument = type.Create();
        data.ReadValue(type, given[i], argument.get());
        arguments.push_back(Value::CopyOf(type, argument.get()));
    }
    return arguments;
}

}  // namespace platform
