#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/core/Clock.h"
#include "platform/core/Reachable.h"
#include "platform/core/Signal.h"
#include "platform/scene/SceneObject.h"

namespace platform {

/// A set of objects that come and go together. Kept alive by whoever holds it; it tells whether it still counts.
class Scene {
public:
    const std::string& Name() const { return name; }
    bool IsValid() const { return isValid; }    ///< until it is unloaded
    bool IsLoaded() const { return isLoaded; }  ///< its objects are created and enabled
    std::vector<SceneObject*> Roots() const;    ///< in order

private:
    friend class World;
    friend class SceneObject;
    World* world = nullptr;
    std::string name;
    bool isValid = true;
    bool isLoaded = false;
    std::vector<SceneObject*> roots;  ///< held through Hold()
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
    SceneHandle Target() const { return scene; }
    Signal<> Done;

private:
    friend class World;
    float progress = 0;
    bool isDone = false;
    bool hasFailed = false;
    SceneHandle scene;
};

/// Reads scene files: supplied by the application, so that tests can bring their own texts. None when there is
/// no such scene.
using SceneTexts = std::function<std::optional<std::string>(const std::string& name)>;

/// All scenes and everything that happens in them, frame by frame:
///
///     starts of new components → physics steps → frame callbacks → routines and delayed calls that are due
///     → late callbacks → (drawing) → ends of frame → destruction of what was marked
///
/// An exception in one callback is logged; the others go on.
class World : public Reachable<World> {
public:
    World(Clock& clock, SceneTexts texts);
    ~World();

    const Clock& Time() const { return clock; }
    RoutineRunner& Routines();

    // Objects
    SceneObject* Create(std::string name, SceneObject* parent = nullptr);  ///< in the parent's or active scene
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
    /// Begins at once, ends in the next frame. Creation and enabling of all objects come first, then
    /// SceneLoaded; their starts follow in the frame after. A bad file is an error in the log and HasFailed().
    std::shared_ptr<SceneOperation> Load(const std::string& name, LoadMode mode = LoadMode::Single);
    /// The same within the call; none when it failed.
    SceneHandle LoadNow(const std::string& name, LoadMode mode = LoadMode::Single);
    std::shared_ptr<SceneOperation> Unload(const SceneHandle& scene);  ///< none when it is not loaded
    SceneHandle ActiveScene() const;  ///< new objects go there
    void SetActiveScene(const SceneHandle& scene);
    const std::vector<SceneHandle>& Scenes() const;
    SceneHandle KeptScene();  ///< holds what is kept through loads

    Signal<const SceneHandle&, LoadMode> SceneLoaded;
    Signal<const SceneHandle&> SceneUnloaded;

    /// An object to copy from, read from a text in the form of scene files. It never runs itself. Throws
    /// FormatError with the name, the place and the reason.
    SceneObject* ReadTemplate(const std::string& name, std::string_view text);

    // Frame
    void BeginFrame();   ///< up to and including the late callbacks
    void EndFrame();     ///< after the drawing
    void TellPause(bool isPaused);
    void TellFocus(bool hasFocus);
    void TellQuit();

private:
    friend class SceneObject;
    friend class Component;
    struct Parts;

    Clock& clock;
    std::unique_ptr<Parts> parts;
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
