#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "platform/scene/DelayedCalls.h"
#include "platform/scene/Destruction.h"
#include "platform/scene/FrameCallbacks.h"
#include "platform/scene/World.h"

namespace platform {

struct World::Parts {
    Parts(const Clock& clock, SceneTexts texts) : texts(std::move(texts)), routines(clock) {}

    SceneTexts texts;
    std::function<SceneObject*(const std::string&)> findTemplate;
    std::vector<std::string> templatesBeingRead;
    std::unordered_map<const SceneObject*, std::string> templateNames;  ///< by their roots
    std::unordered_map<const Type*, AssetReader> assetReaders;
    RoutineRunner routines;
    FrameCallbacks frameCallbacks;
    DelayedCalls calls;

    Destruction destruction;

    std::vector<SceneHandle> scenes;  ///< the first holds what is kept through loads
    SceneHandle active;
    std::vector<SceneHandle> removed;  ///< within this frame
    SceneHandle templates;             ///< never loaded, so nothing in it runs

    struct Operation {
        std::shared_ptr<SceneOperation> told;
        std::optional<std::string> load;  ///< the scene's name; none for an unload
        LoadMode mode = LoadMode::Single;
    };
    std::vector<Operation> operations;

    std::vector<Component*> called;  ///< the stack of all ComponentWalks
};

/// Calls components one after the other, whatever the calls do to the scene: those pushed on the stack since
/// the walk was made. All walks share the stack, so they allocate nothing.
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
