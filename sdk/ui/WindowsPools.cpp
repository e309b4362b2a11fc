/*
 * Lends out copies of windows and takes them back for reuse. WindowsPools creates a pool when an
 * origin is first asked for a copy, and remembers the pool of each copy it hands out, so that a
 * release works with a copy or an origin. WindowPool makes the copies, registers them when they
 * are taken and parks them below its own object afterwards. Initialize() has to run first, because
 * it creates the object that holds the pools.
 */
#include "sdk/ui/WindowsPools.h"

#include "platform/canvas/Rectangle.h"
#include "platform/core/Text.h"
#include "platform/scene/World.h"
#include "sdk/ui/Hierarchy.h"

namespace Veltrane::UI {

WindowPool::WindowPool(Window& originWindow, SceneObject& poolParent,
                       std::function<void(Window&)> registerWindow)
    : originWindow(&originWindow), poolParent(&poolParent), registerWindow(std::move(registerWindow)) {
    auto& object = originWindow.Owner();
    auto& rectangle = Rectangle::Of(object);
    auto scale = object.LocalScale();
    auto lower = rectangle.LowerOffset(), upper = rectangle.UpperOffset();
    // The scale and offsets are read before the move and written back after it, so that the new
    // parent can't alter the layout that the copies inherit.
    object.SetParent(&poolParent, false);
    object.SetLocalScale(scale);
    rectangle.SetOffsets(lower, upper);
}

Ref<Window> WindowPool::CreateElement() {
    if (!poolParent || !originWindow) return nullptr;
    auto object = World::Current().Copy(originWindow->Owner(), poolParent.Get());
    auto instance = object->Find<Window>();
    instance->isInstance = true;
    // Gives each copy a key of its own: for the origin "Shop", the first copies become "Shop1" and
    // "Shop2". The counter never goes down, so a pool doesn't use a number twice.
    instance->ChangeKey(originWindow->Key() + std::to_string(++made));
    return instance;
}

void WindowPool::OnObjectTaken(const Ref<Window>& instance) {
    if (!instance) return;
    registerWindow(*instance);
    // A reused copy may still have the scale and offsets of its last use. Both are reset after
    // registerWindow(), so values set there are overwritten.
    instance->Owner().SetLocalScale(originWindow->Owner().LocalScale());
    Rectangle::Of(instance->Owner()).SetOffsets({}, {});
}

Window* WindowPool::GetInstance() {
    if (isRemoved) return nullptr;
    auto instance = Get();
    return isRemoved ? nullptr : instance.Get();  // a handler may have removed the pool
}

/// Returns the copy to the pool last, so that no handler can take it again while it is being unregistered.
void WindowPool::ReleaseInstance(Window& instance) {
    instance.SetSourceScene("");
    if (auto hierarchy = instance.ParentHierarchy()) hierarchy->RemoveWindow(instance.Key());
    Release(Ref<Window>(&instance));
}

void WindowPool::OnObjectReturned(const Ref<Window>& instance) {
    // An object that is being destroyed, or whose pool is, must not be moved to a new parent.
    if (instance && !instance->Owner().IsEnding() && poolParent && !poolParent->IsEnding()) {
        instance->Owner().SetParent(poolParent.Get(), false);
    }
}

void WindowPool::RemovePool() {
    // Set before the loop, so that handlers can't take new copies while the old ones are released.
    isRemoved = true;
    while (!InstancesInUse().empty()) {
        // The list is read again in each round, because a release changes it. `last` is a copy of
        // the entry, so it stays valid meanwhile.
        auto last = InstancesInUse().back();
        if (last.Held()) {
            ReleaseInstance(*last.Held());
        } else {
            // There is no window to unregister, but the entry must still leave the list, or the
            // loop wouldn't end.
            Release(last);
        }
    }
    // The origin is a child of this object and is destroyed with it.
    if (poolParent) poolParent->Destroy();
}

void WindowsPools::Initialize() {
    poolsParent = World::Current().CreateInactive("CoreWindowsPools");
    poolsParent->KeepThroughLoads();
}

void WindowsPools::Deinitialize() {
    if (poolsParent) poolsParent->Destroy();
    instancesFromPools.clear();
    pools.clear();
}

void WindowsPools::RegisterPooledWindow(Window& originWindow) {
    if (pools.contains(&originWindow)) {
        throw ArgumentError(
            Format("WindowPool with the same origin window is already registered. Type of origin "
                   "window: {0}, key of origin window: {1}.",
                   RuntimeTypeOf(originWindow).FullName(), originWindow.Key()));
    }
    auto parent = World::Current().Create(originWindow.Owner().Name() + " Pool", poolsParent.Get());
    pools.emplace(&originWindow, std::make_shared<WindowPool>(originWindow, *parent, registerWindow));
}

Window* WindowsPools::GetPooledWindowInstance(Window& originWindow) {
    if (!GetOrCreateWindowPool(originWindow)) {
        throw ArgumentError("Could not create window pool for origin window with key: " + originWindow.Key() +
                            ".");
    }
    // This shared pointer keeps the pool alive if a handler removes it from the map during
    // GetInstance().
    auto pool = pools.at(&originWindow);
    auto instance = pool->GetInstance();
    if (instance) instancesFromPools[instance] = pool;
    return instance;
}

void WindowsPools::ReleasePooledWindow(Window& window) {
    // The entry is taken out before the release, so a handler that releases the same copy again
    // finds nothing. The extracted node keeps the pool alive until then.
    if (auto instance = instancesFromPools.extract(&window)) {
        instance.mapped()->ReleaseInstance(window);
    } else if (auto found = pools.find(&window); found != pools.end()) {
        auto pool = found->second;
        // RemovePool() releases the copies itself, so they are forgotten first. Otherwise, a
        // handler could return one of them a second time.
        std::erase_if(instancesFromPools, [&](auto& taken) { return taken.second == pool; });
        pool->RemovePool();
        pools.erase(&window);  // last, so that no handler can create a new pool for the window
    }
}

IWindowPool* WindowsPools::GetWindowPool(const Window& window) {
    if (auto found = instancesFromPools.find(&window); found != instancesFromPools.end())
        return found->second.get();
    auto found = pools.find(&window);
    return found == pools.end() ? nullptr : found->second.get();
}

IWindowPool* WindowsPools::GetOrCreateWindowPool(Window& window) {
    if (auto pool = GetWindowPool(window)) return pool;
    if (!poolsParent) return nullptr;
    RegisterPooledWindow(window);
    return GetWindowPool(window);
}

}  // namespace Veltrane::UI
