#include "platform/scene/World.h"

#include "platform/core/EngineLog.h"
#include "platform/scene/ObjectCopier.h"
#include "platform/scene/SceneReader.h"
#include "platform/scene/WorldParts.h"

namespace platform {
namespace {

// SceneOperation::Progress() after the file was read and before the scene's objects become active.
constexpr auto ReadShare = 0.9f;

constexpr std::string_view ListenerError = "Error while telling of a scene: ";

/// Exists while a template is being read. Throws a FormatError if the template contains itself, directly or
/// through other templates.
class TemplateReading {
public:
    TemplateReading(std::vector<std::string>& names, const std::string& name) : names(names) {
        if (std::ranges::find(names, name) != names.end()) {
            throw FormatError("Template '" + name + "' is refused. It is placed within itself.");
        }
        names.push_back(name);
    }
    ~TemplateReading() { names.pop_back(); }
    TemplateReading(const TemplateReading&) = delete;
    TemplateReading& operator=(const TemplateReading&) = delete;

private:
    std::vector<std::string>& names;
};

}  // namespace

std::vector<SceneObject*> Scene::Roots() const {
    auto all = roots.All();
    return {all.begin(), all.end()};
}

World::World(Clock& clock, SceneTexts texts)
    : clock(clock), parts(std::make_unique<Parts>(clock, std::move(texts))) {
    parts->templates.reset(new Scene("Templates"));
    CreateScene("Kept");
    SetActiveScene(CreateScene("Empty"));
}

World::~World() {
    auto last = KeptScene();
    while (parts->scenes.size() > 1) {
        auto scene = parts->scenes.back();
        Empty(*scene);
        std::erase(parts->scenes, scene);
    }
    Empty(*last);
    for (auto& operation : parts->operations) {
        if (operation.load && operation.handle->scene) Empty(*operation.handle->scene);
    }
    Empty(*parts->templates);
    parts->destruction.ReleaseMemory();
    parts->removed.clear();
}

RoutineRunner& World::Routines() { return parts->routines; }

// Creating, copying and finding objects

SceneObject* World::Make(std::string name, SceneObject* parent, Scene& scene) {
    auto object = new SceneObject(*this, std::move(name));
    object->Hold();
    object->parent = parent;
    object->scene = parent ? parent->scene : &scene;
    object->moveListener = parent ? parent->moveListener : nullptr;
    object->AmongSiblings().Add(*object);
    return object;
}

SceneObject* World::Create(std::string name, SceneObject* parent) {
    auto object = Make(std::move(name), Living(parent), *parts->active);
    object->UpdateActivity();
    return object;
}

SceneObject* World::CreateInactive(std::string name, SceneObject* parent) {
    auto object = Make(std::move(name), Living(parent), *parts->active);
    object->isActiveSelf = false;
    return object;
}

SceneObject* World::Copy(const SceneObject& original, SceneObject* parent) {
    auto copy = ObjectCopier(*this).Copy(original, Living(parent), *parts->active);
    copy->SetName(original.Name() + "(Clone)");
    copy->NotifyMoved(Movement::Arrived);
    copy->UpdateActivity();
    return copy;
}

SceneObject* World::FindByName(std::string_view name) const {
    SceneObject* found = nullptr;
    for (auto& scene : parts->scenes) {
        for (auto root : scene->roots.All()) {
            auto isFound = root->Visit(false, [&](const SceneObject& object) {
                if (object.Name() == name) found = const_cast<SceneObject*>(&object);
                return found != nullptr;
            });
            if (isFound) return found;
        }
    }
    return nullptr;
}

// Loading and unloading scenes

const std::vector<SceneHandle>& World::Scenes() const { return parts->scenes; }
SceneHandle World::KeptScene() const { return parts->scenes.front(); }
SceneHandle World::ActiveScene() const { return parts->active; }

void World::SetActiveScene(const SceneHandle& scene) {
    if (!scene || !scene->isLoaded) throw ArgumentError("Only a loaded scene can be the active one.");
    parts->active = scene;
}

SceneHandle World::CreateScene(std::string name) {
    SceneHandle scene(new Scene(std::move(name)));
    scene->isLoaded = true;
    parts->scenes.push_back(scene);
    return scene;
}

SceneHandle World::Read(const std::string& sceneName) {
    try {
        auto text = parts->texts ? parts->texts(sceneName) : std::nullopt;
        if (!text) throw FormatError("There is no scene '" + sceneName + "'.");
        SceneHandle scene(new Scene(sceneName));
        ReadScene(*this, *scene, sceneName, *text);
        return scene;
    } catch (const std::exception& error) {
        EngineLog::Error(error.what());
        return nullptr;
    }
}

SceneHandle World::LoadNow(const std::string& name, LoadMode mode) {
    auto scene = Read(name);
    if (scene) Begin(scene, mode);
    return scene;
}

/// Adds a scene that Read() has returned to the world, and activates its objects. In mode Single, the old
/// scenes are removed before OnCreate() runs for the new objects.
void World::Begin(const SceneHandle& scene, LoadMode mode) {
    auto old = parts->scenes;
    parts->scenes.push_back(scene);
    if (mode == LoadMode::Single) {
        parts->active = scene;
        for (size_t i = 1; i < old.size(); ++i) Remove(old[i]);
    }
    if (!scene->isValid) return;  // an OnDestroy() has loaded another scene instead
    Activate(*scene);
    SceneLoaded.RaiseLogged(ListenerError, scene, mode);
}

void World::Activate(Scene& scene) {
    scene.isLoaded = true;
    ComponentWalk walk(parts->called);
    for (auto root : scene.roots.All()) root->SpreadActivity();
    walk.ForEach([](Component& component) { component.UpdateActivity(); });
}

std::shared_ptr<SceneOperation> World::Load(const std::string& name, LoadMode mode) {
    auto operation = std::make_shared<SceneOperation>();
    parts->operations.push_back({operation, name, mode});
    return operation;
}

std::shared_ptr<SceneOperation> World::Unload(const SceneHandle& scene) {
    if (!scene || !scene->isValid || !scene->isLoaded || scene == KeptScene()) return nullptr;
    auto operation = std::make_shared<SceneOperation>();
    operation->scene = scene;
    parts->operations.push_back({operation, std::nullopt, {}});
    return operation;
}

void World::ContinueOperations() {
    auto operations = std::exchange(parts->operations, {});
    std::vector<Parts::Operation> unfinished;
    for (auto& operation : operations) {
        auto& handle = *operation.handle;
        if (operation.load && !handle.scene) {
            handle.scene = Read(*operation.load);
            handle.hasFailed = !handle.scene;
            if (handle.scene) {
                handle.progress = ReadShare;
                unfinished.push_back(operation);
                continue;
            }
        } else if (operation.load) {
            Begin(handle.scene, operation.mode);
        } else {
            Remove(handle.scene);
        }
        if (!handle.hasFailed) handle.progress = 1;
        handle.isDone = true;
        handle.Done.RaiseLogged(ListenerError);
    }
    // Keep the order in which the operations were started: callbacks may have added new ones in the loop
    // above.
    parts->operations.insert(parts->operations.begin(), unfinished.begin(), unfinished.end());
}

void World::Remove(SceneHandle scene) {
    if (!scene->isValid) return;
    if (parts->active == scene) {
        auto other = std::find_if(parts->scenes.begin() + 1, parts->scenes.end(),
                                  [&](auto& candidate) { return candidate != scene; });
        parts->active = other == parts->scenes.end() ? CreateScene("Empty") : *other;
    }
    Empty(*scene);
    if (!scene->isValid) return;  // an OnDestroy() has already removed the scene
    scene->isValid = false;
    std::erase(parts->scenes, scene);
    parts->removed.push_back(scene);
    SceneUnloaded.RaiseLogged(ListenerError, scene);
}

/// Destroys all objects of a scene. Objects that OnDestroy() callbacks add to it never become active and
/// are destroyed as well. Skips root objects whose destruction has already begun: one of their
/// OnDestroy() callbacks is unloading the scene, and their destruction goes on when it returns.
void World::Empty(Scene& scene) {
    scene.isLoaded = false;
    while (true) {
        auto roots = scene.Roots();
        std::erase_if(roots, [](SceneObject* root) { return root->isEnding; });
        if (roots.empty()) return;
        for (auto root : roots) root->DestroyNow();
    }
}

// Templates and resources

void World::ReadAssetsWith(const Type& type, AssetReader read) {
    parts->assetReaders[&type] = std::move(read);
}

void World::FindTemplatesWith(std::function<SceneObject*(const std::string&)> find) {
    parts->findTemplate = std::move(find);
}

SceneObject* World::ReadTemplate(const std::string& name, std::string_view text) {
    TemplateReading reading(parts->templatesBeingRead, name);
    auto root = platform::ReadTemplate(*this, *parts->templates, name, text);
    parts->templateNames[root] = name;
    return root;
}

SceneObject* World::FindTemplate(const std::string& name) const {
    return parts->findTemplate ? parts->findTemplate(name) : nullptr;
}

const std::string* World::NameOfTemplate(const SceneObject& root) const {
    auto found = parts->templateNames.find(&root);
    return found == parts->templateNames.end() ? nullptr : &found->second;
}

// Frames and events of the application

void World::BeginFrame() {
    parts->frameCallbacks.RunStarts();
    auto steps = clock.TakeFixedSteps();
    if (simulation && steps > 0) simulation->BeginSteps();
    for (; steps > 0; --steps) {
        parts->frameCallbacks.RunSteps();
        if (simulation) simulation->Step();
    }
    if (simulation) simulation->EndSteps(clock.StepShare());
    parts->frameCallbacks.RunFrames();
    parts->routines.ResumeFrame();
    parts->calls.RunDue(clock.Time());
    parts->frameCallbacks.RunLateFrames();
}

void World::EndFrame() {
    parts->routines.ResumeEndOfFrame();
    parts->destruction.EndDue(clock.Time() + Clock::Rounding);
    if (!parts->operations.empty()) ContinueOperations();
    parts->destruction.ReleaseMemory();
    parts->removed.clear();
}

template <class Call>
void World::NotifyAll(bool ComponentCallbacks::* overrides, const char* callback, Call call) {
    ComponentWalk walk(parts->called);
    for (auto& scene : parts->scenes) {
        for (auto root : scene->roots.All()) {
            root->Visit(false, [&](const SceneObject& object) {
                for (auto& component : object.components) {
                    if (component->kind->callbacks.*overrides) parts->called.push_back(component.Held());
                }
                return false;
            });
        }
    }
    walk.ForEach([&](Component& component) {
        if (component.isRunning) CallBack(component, callback, [&] { call(component); });
    });
}

void World::NotifyPause(bool isPaused) {
    NotifyAll(&ComponentCallbacks::applicationPause, "OnApplicationPause",
              [=](Component& component) { component.OnApplicationPause(isPaused); });
}
void World::NotifyFocus(bool hasFocus) {
    NotifyAll(&ComponentCallbacks::applicationFocus, "OnApplicationFocus",
              [=](Component& component) { component.OnApplicationFocus(hasFocus); });
}
void World::NotifyQuit() {
    NotifyAll(&ComponentCallbacks::applicationQuit, "OnApplicationQuit",
              [](Component& component) { component.OnApplicationQuit(); });
}

}  // namespace platform
