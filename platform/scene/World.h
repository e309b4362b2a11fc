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

/// A set of objects that come and go together. Kept alive by whoever holds it; it tells whether it still
/// counts.
class Scene {
public:
    const std::string& Name() const { return name; }
    bool IsValid() const { return isValid; }    ///< until it is unloaded
    bool IsLoaded() const { return isLoaded; }  ///< its objects are created and enabled, or about to be
    std::vector<SceneObject*> Roots() const;    ///< in order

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
    Single,    ///< in place of all others, but for what is kept through loads
    Additive,  ///< beside them
};

/// A load or unload that takes more than a frame.
class SceneOperation {
public:
    float Progress() const { return progress; }  ///< 0 to 1
    bool IsDone() const { return isDone; }
    bool HasFailed() const { return hasFailed; }
    SceneHandle Target() const { return scene; }  ///< of a load: none until its file is read
    Signal<> Done;                                ///< also when it failed

private:
    friend class World;
    float progress = 0;
    bool isDone = false;
    bool hasFailed = false;
    SceneHandle scene;
};

/// Moves objects by more than their callbacks do: physics.
class Simulation {
public:
    virtual void BeginSteps() = 0;           ///< before the first step callback of a frame that has steps
    virtual void Step() = 0;                 ///< after the step callbacks, once per step
    virtual void EndSteps(float share) = 0;  ///< in every frame: how far it is on the way to the next step

protected:
    ~Simulation() = default;
};

/// Reads scene files: supplied by the application, so that tests can bring their own texts. None when there
/// is no such scene.
using SceneTexts = std::function<std::optional<std::string>(const std::string& name)>;

/// All scenes and everything that happens in them, frame by frame:
///
///     starts of new components → physics steps → frame callbacks → routines and delayed calls that are due
///     → late callbacks → (drawing) → ends of frame → destruction of what was marked → scene loads
///
/// An exception in one callback is logged; the others go on. What is destroyed within a frame keeps its
/// memory to the end of that frame, so whoever is just being called may go on.
class World : public Reachable<World> {
public:
    World(Clock& clock, SceneTexts texts);
    ~World();  ///< destroys all objects first

    const Clock& Time() const { return clock; }
    RoutineRunner& Routines();

    // Objects
    /// Last among the parent's children, or among the roots of the active scene.
    SceneObject* Create(std::string name, SceneObject* parent = nullptr);
    SceneObject* CreateInactive(std::string name, SceneObject* parent = nullptr);
    /// The subtree with its described fields and its own activity; references into it point into the copy.
    /// The root is named "…(Clone)". A copy of an inactive object runs nothing until it is first activated.
    SceneObject* Copy(const SceneObject& original, SceneObject* parent = nullptr);
    template <class T>
    T* FindAny(bool withInactive = false) const;
    template <class T>
    std::vector<T*> FindAll(bool withInactive = false) const;
    SceneObject* FindByName(std::string_view name) const;  ///< active ones only

    // Scenes
    SceneHandle CreateScene(std::string name);
    /// Ends in the next frame, after the drawing: the objects are created and enabled, then SceneLoaded;
    /// their starts begin the frame after. A bad file changes nothing, is an error in the log, and
    /// HasFailed().
    std::shared_ptr<SceneOperation> Load(const std::string& name, LoadMode mode = LoadMode::Single);
    /// The same within the call; none when it failed.
    SceneHandle LoadNow(const std::string& name, LoadMode mode = LoadMode::Single);
    std::shared_ptr<SceneOperation> Unload(const SceneHandle& scene);  ///< none when it is not loaded
    SceneHandle ActiveScene() const;                                   ///< new objects go there
    void SetActiveScene(const SceneHandle& scene);
    const std::vector<SceneHandle>& Scenes() const;  ///< what is kept through loads comes first
    SceneHandle KeptScene() const;                   ///< holds that, and is never unloaded

    Signal<const SceneHandle&, LoadMode> SceneLoaded;
    Signal<const SceneHandle&> SceneUnloaded;

    // Resources
    /// An object to copy from, read from the text of a template file. It never runs itself. Throws
    /// FormatError with the name, the place and the reason. See SceneReader for the form of both kinds of
    /// files.
    SceneObject* ReadTemplate(const std::string& name, std::string_view text);
    /// Finds the templates that scene files place by name; it gives none for an unknown one.
    void FindTemplatesWith(std::function<SceneObject*(const std::string& name)> find);
    SceneObject* FindTemplate(const std::string& name) const;          ///< none for an unknown name
    const std::string* NameOfTemplate(const SceneObject& root) const;  ///< none for what is no template
    /// Files give fields of type std::shared_ptr<T> a path, and this gives them what lies there, or none.
    /// Copies share it.
    template <class T>
    void ReadAssetsWith(std::function<std::shared_ptr<T>(const std::string& path)> read) {
        ReadAssetsWith(TypeOf<T>(), std::move(read));
    }

    void SimulateWith(Simulation* value) { simulation = value; }  ///< none for no more

    // Frame. The clock's own frame has begun before.
    void BeginFrame();  ///< up to and including the late callbacks
    void EndFrame();    ///< after the drawing
    void TellPause(bool isPaused);
    void TellFocus(bool hasFocus);
    void TellQuit();

private:
    friend class SceneObject;
    friend class Component;
    friend class Destruction;
    friend class ObjectCopier;
    friend class SceneReader;
    struct Parts;
    using AssetReader = std::function<std::shared_ptr<void>(const std::string& path)>;

    SceneObject* Make(std::string name, SceneObject* parent, Scene& scene);  ///< not yet active
    void ReadAssetsWith(const Type& type, AssetReader read);
    SceneHandle Read(const std::string& sceneName);  ///< not yet among the scenes; none when it is refused
    void Begin(const SceneHandle& scene, LoadMode mode);
    void Activate(Scene& scene);
    void Remove(SceneHandle scene);
    void Empty(Scene& scene);
    void ContinueOperations();
    template <class Call>
    void TellAll(bool ComponentCallbacks::* overrides, const char* callback, Call call);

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
