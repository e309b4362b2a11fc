#include "platform/scene/Component.h"

#include "platform/core/EngineLog.h"
#include "platform/scene/WorldParts.h"

namespace platform {

Component::~Component() = default;

platform::World& Component::World() const { return owner->World(); }

bool Component::IsActive() const { return isEnabled && owner->IsActive() && !IsDestroyed(); }

void Component::SetEnabled(bool enabled) {
    isEnabled = enabled;
    UpdateActivity();
}

void Component::UpdateActivity() {
    if (IsDestroyed() || !owner) return;
    if (stage == Stage::New && owner->IsActive()) {
        stage = Stage::Creating;
        CallBack(*this, "OnCreate", [this] { OnCreate(); });
        if (stage == Stage::Creating) stage = Stage::Created;
    }
    auto mayRun = owner->IsActive() && stage != Stage::Ending;
    if (isRunning != (mayRun && isEnabled && stage == Stage::Created)) {
        isRunning = !isRunning;
        if (isRunning) {
            World().parts->frameCallbacks.Join(*this);
            CallBack(*this, "OnEnable", [this] { OnEnable(); });
        } else {
            World().parts->frameCallbacks.Leave(*this);
            CallBack(*this, "OnDisable", [this] { OnDisable(); });
        }
    }
    if (!owner->IsActive() || stage == Stage::Ending) routines.StopAll();
}

void Component::Destroy() { DestroyAfter(0); }

void Component::DestroyAfter(float seconds) {
    if (IsDestroyed()) return;
    auto& world = World();
    world.parts->destruction.Add(*this, world.clock.Time() + std::max(0.0f, seconds));
}

void Component::DestroyNow() { World().parts->destruction.End(*this); }

Routine Component::StartRoutine(Routine routine) {
    if (owner->IsActive() && stage != Stage::Ending && !IsDestroyed()) {
        World().parts->routines.Start(routines, routine);
    } else {
        EngineLog::Error("A routine cannot start: '" + owner->Name() + "' is inactive.", this);
    }
    return routine;
}

void Component::StopRoutine(const Routine& routine) { RoutineRunner::Stop(routine); }
void Component::StopAllRoutines() { routines.StopAll(); }

void Component::CallLater(std::string_view name, float seconds, float repeatEvery) {
    if (IsDestroyed()) return;
    auto& world = World();
    if (auto method = Type().FindMethod(name, {})) {
        world.parts->calls.Add(*this, *method, world.clock.Time(), seconds, repeatEvery);
    } else {
        EngineLog::Error(Type().Name() + " has no parameterless method '" + std::string(name) + "' to call.",
                         this);
    }
}

void Component::CancelCalls(std::string_view method) { World().parts->calls.Cancel(*this, method); }
bool Component::HasPendingCall(std::string_view method) const {
    return World().parts->calls.Has(*this, method);
}

bool Component::CallByName(std::string_view name, const Value& value) {
    return CallByName(name, std::span(&value, value.IsNull() ? 0 : 1));
}

bool Component::CallByName(std::string_view name, std::span<const Value> arguments) {
    auto method = Type().FindMethodFor(name, arguments);
    if (method) Invoke(*method, arguments.first(method->Parameters().size()));
    return method != nullptr;
}

Value Component::Invoke(const Method& method, std::span<const Value> arguments) {
    return method.Invoke(Type().Cast(Described(), method.DeclaringType()), arguments);
}

}  // namespace platform
