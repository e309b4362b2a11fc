#pragma once

#include <vector>

#include "platform/core/DueQueue.h"
#include "platform/scene/SceneObject.h"

namespace platform {

/// Destroys objects and components, in these steps:
///
///     Destroy(), DestroyAfter() ── waits until the end of the frame in which it is due
///          DestroyNow() ──────────┐
///                                 ▼
///     the object and all below it become inactive: routines stop, OnDisable() and OnDestroy() run
///                                 ▼
///     it leaves the scene: every Ref to it reads as null, its delayed calls are cancelled
///                                 ▼
///     end of the frame: its own references are set to null, so that objects that refer to each other
///     don't keep each other in memory; the memory is freed with the last Ref
class Destruction {
public:
    /// Destroys the object in the first EndDue() at or after the time `due`, in seconds of scaled time.
    void Add(SceneObject& object, double due) { waiting.Add(due, {&object, nullptr}); }
    void Add(Component& component, double due) { waiting.Add(due, {nullptr, &component}); }
    void EndDue(double now);

    void End(SceneObject& object);  ///< destroys the object immediately
    void End(Component& component);

    /// Releases the memory of the objects and components that were destroyed since the last call. Don't call
    /// it while a component's callback runs: it could free that component.
    void ReleaseMemory();

private:
    struct Waiting {
        Ref<SceneObject> object;
        Ref<Component> component;
    };
    static void MarkEnding(SceneObject& object);
    static void RunLastCallbacks(Component& component);
    void Detach(SceneObject& object);
    void Detach(Component& component);

    DueQueue<Waiting> waiting;
    std::vector<Ref<Object>> ended;  ///< destroyed objects, held in memory until the end of the frame
};

}  // namespace platform
