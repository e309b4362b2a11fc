#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "platform/scene/DelayedCalls.h"
#include "platform/scene/Destruction.h"
#include "platform/scene/FrameCallbacks.h"
#include "platform/scene/World.h"

namespace platform {

/// The private data of World, kept out of World.h because only a few files need it.
struct World::Parts {
    Parts(const Clock& clock, SceneTexts texts) : texts(std::move(texts)), routines(clock) {}

    SceneTexts texts;
    std::function<SceneObject*(const std::string&)> findTemplate;
    std::vector<std::string> templatesBeingRead;
    std::unordered_map<const SceneObject*, std::string> templateNames;  ///< by the template's root object
    std::unordered_map<const Type*, AssetReader> assetReaders;
    RoutineRunner routines;
    FrameCallbacks frameCallbacks;
    DelayedCalls calls;

    Destruction destruction;

    std::vector<SceneHandle> scenes;  ///< the first one is KeptScene()
    SceneHandle active;
    std::vector<SceneHandle> removed;  ///< unloaded in this frame; kept in memory until its end
    SceneHandle templates;  ///< has the objects of all templates; never active, so no callbacks run

    struct Operation {
        std::shared_ptr<SceneOperation> handle;  ///< the object that Load() or Unload() returned
        std::optional<std::string> load;         ///< name of the scene to load; nullopt for an unload
        LoadMode mode = LoadMode::Single;
    };
    std::vector<Operation> operations;

    std::vector<Component*> called;  ///< the stack that all ComponentWalks share
};

/// Calls components one after the other, safely even if the calls change the scene. First create the walk,
/// then push the components on the stack, then call ForEach(). All walks share one stack to avoid
/// allocations.
class ComponentWalk {
public:
    explicit ComponentWalk(std::vector<Component*>& stack) : stack(stack), first(stack.size()) {}
    ~ComponentWalk() { stack.resize(first); }
    ComponentWalk(const ComponentWalk&) = delete;
    ComponentWalk& operator=(const ComponentWalk&) = delete;

    template <class Call>
    void ForEach(Call call) {
        auto last = stack.size();
        for (auto at = first; at < last; ++at) call(*stack[at]);
    }

private:
    std::vector<Component*>& stack;
    size_t first;
};

}  // namespace platform
