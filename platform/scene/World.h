#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/Clock.h"
#include "platform/core/Reachable.h"
#include "platform/core/Signal.h"
#include "platform/scene/SceneObject.h"

namespace platform {

/// A set of objects that are loaded and unloaded together. A SceneHandle may be kept after the scene is
/// unloaded; IsValid() is false then.
class Scene {
public:
    const std::string& Name() const { return name; }
    bool IsValid() const { return isValid; }    ///< false once it is unloaded
    bool IsLoaded() const { return isLoaded; }  ///< true once its objects are active or being activated
    std::vector<SceneObject*> Roots() const;    ///< the objects without a parent

private:
    friend class World;
    friend class SceneObject;
    friend class ObjectCopier;
    explicit Scene(std::string name) : name(std::move(name)) {}

    std::string name;
    bool isValid = true;
    bool isLoaded = false;
    Siblings roots;
};
using SceneHandle = std::shared_ptr<Scene>;

enum class LoadMode {
    Single,    ///< unloads all other scenes, except World::KeptScene()
    Additive,  ///< keeps the other scenes
};

/// The progress of World::Load() or World::Unload().
class SceneOperation {
public:
    float Progress() const { return progress; }  ///< 0 to 1
    bool IsDone() const { return isDone; }
    bool HasFailed() const { return hasFailed; }
    SceneHandle Target() const { return scene; }  ///< the scene; null until Load() has read its file
    Signal<> Done;                                ///< raised at the end, also after a failure

private:
    friend class World;
    float progress = 0;
    bool isDone = false;
    bool hasFailed = false;
    SceneHandle scene;
};

/// Interface of the physics simulation, which the world calls in each frame.
class Simulation {
public:
    virtual void BeginSteps() = 0;  ///< called before the first OnStep() of each frame that has physics steps
    virtual void Step() = 0;        ///< called for each physics step, after OnStep()
    /// Called in every frame, after its physics steps if it has any. `share` is the frame's position between
    /// the last step (0) and the next (1), for interpolation.
    virtual void EndSteps(float share) = 0;

protected:
    ~Simulation() = default;
};

/// Returns the text of the scene file with a name, or nullopt if there is none. The application supplies this
/// function, so that tests can use texts of their own.
using SceneTexts = std::function<std::optional<std::string>(const std::string& name)>;

/// Holds all scenes and runs what happens in them. The order in each frame:
///
///     OnStart() of new components → OnStep() and physics steps → OnFrame() → routines and delayed calls that
///     are due → OnLateFrame() → (drawing) → routines that wait for the end of the frame → Destroy() takes
///     effect → scenes are loaded and unloaded
///
/// An exception in a callback is logged, and the other callbacks still run. Destroyed objects and components
/// stay in memory until the end of the frame, so a component may destroy itself in its own callback.
class World : public Reachable<World> {
public:
    World(Clock& clock, SceneTexts texts);
    ~World();  ///< destroys all objects first

    const Clock& Time() const { return clock; }
    RoutineRunner& Routines();

    // Creating, copying and finding objects
    /// Creates an object as the last child of its parent or, if that is null, as the last root object of the
    /// active scene.
    SceneObject* Create(std::string name, SceneObject* parent = nullptr);
    /// Like Create(), but the object is inactive: its components can be set up before OnCreate() runs.
    SceneObject* CreateInactive(std::string name, SceneObject* parent = nullptr);
    /// Copies an object with everything below it, including described fields. References between the copied
    /// objects lead to the copies. The copy is named "…(Clone)". If IsActiveSelf() is false for the original,
    /// the copy is inactive, too, and runs no callbacks before SetActive(true).
    SceneObject* Copy(const SceneObject& original, SceneObject* parent = nullptr);
    template <class T>
    T* FindAny(bool withInactive = false) const;
    template <class T>
    std::vector<T*> FindAll(bool withInactive = false) const;
    /// Returns the first active object with this name, or null.
    SceneObject* FindByName(std::string_view name) const;

    // Loading and unloading scenes
    SceneHandle CreateScene(std::string name);  ///< empty and already loaded
    /// Loads a scene, which is complete at the end of the next frame, after the drawing: OnCreate() and
    /// OnEnable() run, then SceneLoaded is raised. OnStart() follows one frame later. If the file is missing
    /// or damaged, an error is logged, HasFailed() becomes true, and the other scenes stay.
    std::shared_ptr<SceneOperation> Load(const std::string& name, LoadMode mode = LoadMode::Single);
    /// Like Load(), but the scene is complete when the function returns. Returns null on failure.
    SceneHandle LoadNow(const std::string& name, LoadMode mode = LoadMode::Single);
    /// Unloads a scene at the end of the frame. Returns null if it isn't loaded, and for KeptScene().
    std::shared_ptr<SceneOperation> Unload(const SceneHandle& scene);
    SceneHandle ActiveScene() const;  ///< new objects without a parent are added to this scene
    void SetActiveScene(const SceneHandle& scene);
    const std::vector<SceneHandle>& Scenes() const;  ///< KeptScene() comes first
    SceneHandle KeptScene() const;                   ///< never unloaded; see SceneObject::KeepThroughLoads()

    Signal<const SceneHandle&, LoadMode> SceneLoaded;
    Signal<const SceneHandle&> SceneUnloaded;

    // Templates and resources
    /// Reads the text of a template file; SceneReader.h explains the format. Returns an object to pass to
    /// Copy(), whose own callbacks never run. Throws a FormatError with the name, the position and the
    /// reason.
    SceneObject* ReadTemplate(const std::string& name, std::string_view text);
    /// Sets the function that finds a template by its name, for scene files and FindTemplate(). It returns
    /// null for an unknown name.
    void FindTemplatesWith(std::function<SceneObject*(const std::string& name)> find);
    SceneObject* FindTemplate(const std::string& name) const;          ///< null for an unknown name
    const std::string* NameOfTemplate(const SceneObject& root) const;  ///< null if it isn't a template
    /// Sets the function that loads resources of type T, for example pictures. It returns null if there is no
    /// such resource. In scene files, a field of type std::shared_ptr<T> is given as the resource's path.
    /// Copies of a component share the resource.
    template <class T>
    void ReadAssetsWith(std::function<std::shared_ptr<T>(const std::string& path)> read) {
        ReadAssetsWith(TypeOf<T>(), std::move(read));
    }

    void SimulateWith(Simulation* value) { simulation = value; }  ///< null: no physics

    // For the main loop of the application. Call Clock::BeginFrame() before BeginFrame().
    void BeginFrame();  ///< runs everything that comes before the drawing
    void EndFrame();    ///< call it after the drawing
    void NotifyPause(bool isPaused);
    void NotifyFocus(bool hasFocus);
    void NotifyQuit();

private:
    friend class SceneObject;
    friend class Component;
    friend class Destruction;
    friend class ObjectCopier;
    friend class SceneReader;
    struct Parts;
    using AssetReader = std::function<std::shared_ptr<void>(const std::string& path)>;

    /// Creates an object that is inactive until UpdateActivity(). It is added to its parent or,
    /// if that is null, to the root objects of `scene`.
    SceneObject* Make(std::string name, SceneObject* parent, Scene& scene);
    void ReadAssetsWith(const Type& type, AssetReader read);
    /// Reads a scene file, but doesn't add the scene to Scenes(). On failure it logs an error and returns
    /// null.
    SceneHandle Read(const std::string& sceneName);
    void Begin(const SceneHandle& scene, LoadMode mode);
    void Activate(Scene& scene);
    void Remove(SceneHandle scene);
    void Empty(Scene& scene);
    void ContinueOperations();
    template <class Call>
    void NotifyAll(bool ComponentCallbacks::* overrides, const char* callback, Call call);

    Clock& clock;
    std::unique_ptr<Parts> parts;
    Simulation* simulation = nullptr;
};

template <class T>
std::vector<T*> World::FindAll(bool withInactive) const {
    std::vector<T*> all;
    for (auto& scene : Scenes()) {
        for (auto root : scene->Roots()) {
            auto here = root->template FindAllBelow<T>(withInactive);
            all.insert(all.end(), here.begin(), here.end());
        }
    }
    return all;
}

template <class T>
T* World::FindAny(bool withInactive) const {
    for (auto& scene : Scenes()) {
        for (auto root : scene->Roots()) {
            if (auto found = root->template FindBelow<T>(withInactive)) return found;
        }
    }
    return nullptr;
}

}  // namespace platform
