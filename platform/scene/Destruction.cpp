/*
 * Ends objects and components in two passes: first the last callbacks run for everything affected,
 * then Detach() takes it out of the scene and puts it into ended. Callbacks can destroy more, so
 * the state is checked again after they have run. ReleaseMemory() later clears the references of
 * the components in ended and lets go of everything there.
 */
#include "platform/scene/Destruction.h"

#include <utility>

#include "platform/scene/DataCopier.h"
#include "platform/scene/WorldParts.h"

namespace platform {

void Destruction::EndDue(double now) {
    while (auto next = waiting.TakeDue(now)) {
        if (next->object) End(*next->object);
        if (next->component) End(*next->component);
    }
}

void Destruction::End(SceneObject& object) {
    if (object.isEnding || object.IsDestroyed()) return;
    // The whole subtree is marked before any callback runs, so ending one of these objects again
    // from a callback does nothing.
    MarkEnding(object);
    object.UpdateActivity();
    {
        auto& called = object.world.parts->called;
        ComponentWalk walk(called);
        object.Visit(true, [&](const SceneObject& each) {
            for (auto& component : each.components) called.push_back(component.Held());
            return false;
        });
        walk.ForEach([](Component& component) { RunLastCallbacks(component); });
    }
    if (object.IsDestroyed()) return;  // a callback has destroyed a parent, and this object with it
    object.AmongSiblings().Remove(object);
    Detach(object);
}

void Destruction::End(Component& component) {
    if (component.stage == Component::Stage::Ending || component.IsDestroyed()) return;
    RunLastCallbacks(component);
    if (component.IsDestroyed()) return;  // a callback has destroyed the whole object
    Detach(component);
    auto& owner = *component.owner;
    // Detach() has already put a Ref into ended, so the component survives this removal. Held() is
    // compared because a Ref to a destroyed component reads as null.
    std::erase_if(owner.components, [&](auto& other) { return other.Held() == &component; });
    ++owner.componentsVersion;
    auto above = owner.Parent();
    owner.SetMoveListener(above ? above->moveListener : nullptr, &component);
}

void Destruction::MarkEnding(SceneObject& object) {
    object.isEnding = true;
    for (auto child : object.children.All()) MarkEnding(*child);
}

void Destruction::RunLastCallbacks(Component& component) {
    if (component.stage == Component::Stage::Ending || component.IsDestroyed()) return;
    auto wasCreated = component.stage != Component::Stage::New;
    // Set before OnDestroy() runs, so that ending the component again from there does nothing. A
    // component that was still in stage New gets no OnDestroy().
    component.stage = Component::Stage::Ending;
    component.UpdateActivity();
    if (wasCreated) CallBack(component, "OnDestroy", [&] { component.OnDestroy(); });
}

void Destruction::Detach(SceneObject& object) {
    object.MarkDestroyed();
    object.moveListener = nullptr;
    for (auto& component : object.components) Detach(*component.Held());
    object.components.clear();
    for (auto child : object.children.TakeAll()) Detach(*child);
    object.parent = nullptr;
    object.scene = nullptr;
    ended.push_back(&object);
    object.LetGo();  // gives back the reference that World::Make() took to keep the object in memory
}

void Destruction::Detach(Component& component) {
    component.MarkDestroyed();
    component.World().parts->calls.Cancel(component);
    ended.push_back(&component);
}

void Destruction::ReleaseMemory() {
    while (!ended.empty()) {
        // Takes the list away before walking through it: whatever is added to ended meanwhile goes
        // into a fresh list, which the outer loop handles next.
        auto forgotten = std::exchange(ended, {});
        for (auto& object : forgotten) {
            if (auto component = dynamic_cast<Component*>(object.Held())) {
                ForgetReferences(component->Type(), component->Described());
            }
        }
    }
}

}  // namespace platform
