/*
 * Runs the observation of objects from a single component, whose scene object survives the loading
 * of scenes. OnFrame() moves completed requests to a second list and then calls them back from
 * there.
 */
#include "sdk/audio/Supervisor.h"

#include <algorithm>

#include "platform/core/TypeRegistry.h"
#include "platform/scene/SceneObject.h"
#include "platform/scene/World.h"

namespace Veltrane::Audio {

Supervisor& Supervisor::Instance() {
    if (!instance) {
        auto object = World::Current().Create("Supervisor");
        object->KeepThroughLoads();
        instance = object->Add<Supervisor>();
    }
    return *instance;
}

void Supervisor::Deinitialize() {
    // StopWatchingAll() goes through Instance(), which would otherwise create a supervisor only to
    // destroy it.
    if (!instance) return;
    StopWatchingAll();
    instance->Owner().Destroy();
    instance = nullptr;
}

/// Checks all requests before the first callback, because callbacks may change the list of requests.
void Supervisor::OnFrame() {
    std::erase_if(observedObjects, [this](auto& request) {
        // This calls the observer's validateFunction in the middle of the loop, so that function
        // must not change the list through Observe() or StopWatchingAll().
        if (!request->IsCompleted()) return false;
        removeList.push_back(request);
        return true;
    });
    if (removeList.empty()) return;
    // The exchange empties removeList before the callbacks run, so no request is called twice. A
    // callback that calls StopWatchingAll() doesn't cancel the others of this frame.
    for (auto& request : std::exchange(removeList, {})) {
        RunLogged([&] { request->ValidateConditionFulfilled(); }, "Error after the end of a sound: ");
    }
}

void RegisterSupervisor(TypeRegistry& types) { AddComponent<Supervisor>(types, "Veltrane.Audio.Supervisor"); }

}  // namespace Veltrane::Audio
