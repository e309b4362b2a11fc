#include "sdk/host/BehaviourHostService.h"

#include <algorithm>

#include "platform/core/TypeRegistry.h"
#include "platform/scene/World.h"
#include "sdk/core/ServiceAttributes.h"
#include "sdk/host/LoggerConfigurator.h"
#include "sdk/log/Log.h"

namespace Veltrane::Host {
namespace {

template <class Map, class Key>
auto FindEntry(Map& map, const Key& key) {
    return std::find_if(map.begin(), map.end(), [&](auto& entry) { return entry.first == key; });
}

template <class Map, class Key>
void Remove(Map& map, const Key& key) {
    if (auto entry = FindEntry(map, key); entry != map.end()) map.erase(entry);
}

template <class Map, class Key>
void Set(Map& map, const Key& key, const Routine& routine) {
    Remove(map, key);
    map.emplace_back(key, routine);
}

/// Waits for `time` seconds, at least until the next frame. `delta` selects real time or game time. The wait
/// is counted from the previous frame, not from now, so a wait of one frame's length ends in the next frame.
Routine Wait(const Clock& clock, float time, float (Clock::*delta)() const) {
    float progress = 0;
    do {
        progress += time > 0 ? (clock.*delta)() / time : 1;
        co_yield NextFrame();
    } while (progress < 1);
}

}  // namespace

void HostComponent::OnFrame() {
    FrameUpdateEvent.RaiseLogged(ListenerError);
    Utility::ThreadUtility::InvokeAwaitingCallbacks();
}

void IBehaviourHostService::Describe(TypeBuilder<IBehaviourHostService>& type) {
    type.With(ServiceTypeKeyAttribute{"servicesFacade/servicesConfig/behaviourHostServiceType",
                                      "Veltrane.Host.BehaviourHostService"})
        .With(ServiceInitializationConfigurationAttribute{true});
}

void BehaviourHostService::Describe(TypeBuilder<BehaviourHostService>& type) {
    type.With(RequiredServicesAttribute())
        .With(InitializeAfterServicesAttribute::Of<ILoggerConfiguratorService>());
}

BehaviourHostService::BehaviourHostService() { Utility::ThreadUtility::InvokeAwaitingCallbacks(); }

void BehaviourHostService::Initialize() {
    auto object = World::Current().Create("BehaviourHost");
    behaviour = object->Add<HostComponent>();
    object->KeepThroughLoads();
    dispatch.Take();
}

void BehaviourHostService::Deinitialize() {
    dispatch.Release();
    if (!behaviour) return;
    behaviour->StopAllRoutines();
    callbackRoutinesMap.clear();
    behaviour->Owner().Destroy();
}

HostComponent& BehaviourHostService::Host() const {
    if (!behaviour.Held()) throw NotSupportedError("The behaviour host is not initialized.");
    return *behaviour.Held();
}

Routine BehaviourHostService::StartRoutine(Routine routine) {
    return behaviour ? behaviour->StartRoutine(std::move(routine)) : Routine();
}

Routine BehaviourHostService::StartRoutine(Routine routine, std::function<void(const Routine&)> callback) {
    if (!behaviour) return {};
    auto wrapper = RunAndCall(routine, std::move(callback));
    Set(callbackRoutinesMap, routine, wrapper);
    return behaviour->StartRoutine(wrapper);
}

Routine BehaviourHostService::RunAndCall(Routine routine, std::function<void(const Routine&)> callback) {
    StartRoutine(routine);
    co_yield routine;
    Remove(callbackRoutinesMap, routine);
    if (callback) callback(routine);
}

void BehaviourHostService::StopRoutine(const Routine& routine) {
    if (!behaviour) return;
    if (auto entry = FindEntry(callbackRoutinesMap, routine); entry != callbackRoutinesMap.end()) {
        behaviour->StopRoutine(entry->second);
    }
    behaviour->StopRoutine(routine);
    Remove(callbackRoutinesMap, routine);
}

void BehaviourHostService::InvokeAfterRealtime(Action<> callback, float time) {
    CallAfter(std::move(callback), time, &Clock::UnscaledDelta);
}

void BehaviourHostService::InvokeAfter(Action<> callback, float time) {
    CallAfter(std::move(callback), time, &Clock::Delta);
}

void BehaviourHostService::CallAfter(Action<> callback, float time, float (Clock::*delta)() const) {
    if (!callback) return;
    auto waiting = Wait(Clock::Current(), time, delta);
    Set(invokeAfterCallbackMap, callback, waiting);
    StartRoutine(waiting, [this, callback](const Routine&) {
        Remove(invokeAfterCallbackMap, callback);
        callback();
    });
}

void BehaviourHostService::CancelInvokeAfter(const Action<>& callback) {
    auto entry = FindEntry(invokeAfterCallbackMap, callback);
    if (entry == invokeAfterCallbackMap.end()) {
        Log::Warning("Could not find delegate. Impossible to cancel invokation.");
        return;
    }
    auto waiting = entry->second;
    invokeAfterCallbackMap.erase(entry);
    StopRoutine(waiting);
}

void RegisterBehaviourHostService(TypeRegistry& types) {
    types.AddInterface<IBehaviourHostService, ICoreService>("Veltrane.Host.IBehaviourHostService");
    types.AddInterface<BehaviourHost, IBehaviourHostService>("Veltrane.Host.BehaviourHost");
    types.Add<BehaviourHostService, CoreService, BehaviourHost>("Veltrane.Host.BehaviourHostService");
    AddComponent<HostComponent>(types, "Veltrane.Host.HostComponent");
}

}  // namespace Veltrane::Host
