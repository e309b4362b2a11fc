#pragma once

#include <vector>

#include "platform/core/DueQueue.h"
#include "platform/scene/SceneObject.h"

namespace platform {

/// The end of objects and components, from the wish to the last byte:
///
///     Destroy(), DestroyAfter() ── waits until the end of the frame in which it is due
///          DestroyNow() ──────────┐
///                                 ▼
///     everything in it is ending: inactive, its routines stopped, OnDisable, OnDestroy
///                                 ▼
///     out of the scene: references read as none, its delayed calls are cancelled
///                                 ▼
///     end of the frame: its own references are emptied, so that rings of them end,
///     and the memory goes with the last holder
class Destruction {
public:
    void Add(SceneObject& object, double due) { waiting.Add(due, {&object, nullptr}); }
    void Add(Component& component, double due) { waiting.Add(due, {nullptr, &component}); }
    void EndDue(double now);

    void End(SceneObject& object);
    void End(Component& component);

    void Forget();  ///< when nobody is being called: what has ended since the last time

private:
    struct Waiting {
        Ref<SceneObject> object;
        Ref<Component> component;
    };
    static void MarkEnding(SceneObject& object);
    static void SayFarewell(Component& component);
    void Bury(SceneObject& object);
    void Bury(Component& component);

    DueQueue<Waiting> waiting;
    std::vector<Ref<Object>> ended;  ///< keep their memory to the end of the frame
};

}  // namespace platform
