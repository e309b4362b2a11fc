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
    object.SetParent(&poolParent, false);
    object.SetLocalScale(scale);
    rectangle.SetOffsets(lower, upper);
}

Ref<Window> WindowPool::CreateElement() {
    if (!poolParent || !originWindow) return nullptr;
    auto object = World::Current().Copy(originWindow->Owner(), poolParent.Get());
    auto instance = object->Find<Window>();
    instance->isInstance = true;
    instance->ChangeKey(originWindow->Key() + std::to_string(Count() + 1));
    return instance;
}

void WindowPool::OnObjectTaken(const Ref<Window>& instance) {
    if (!instance) return;
    registerWindow(*instance);
    instance->Owner().SetLocalScale(originWindow->Owner().LocalScale());
    Rectangle::Of(instance->Owner()).SetOffsets({}, {});
}

void WindowPool::OnObjectReturned(const Ref<Window>& instance) {
    if (!instance.Held()) return;
    instance.Held()->SetSourceScene("");
    if (auto hierarchy = instance.Held()->ParentHierarchy()) hierarchy->RemoveWindow(instance.Held()->Key());
    if (instance && !instance->isEnding && poolParent) instance->Owner().SetParent(poolParent.Get(), false);
}

void WindowPool::RemovePool() {
    while (!InstancesInUse().empty()) Release(Ref<Window>(InstancesInUse().back()));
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
    pools.emplace(&originWindow, std::make_unique<WindowPool>(originWindow, *parent, registerWindow));
}

Window* WindowsPools::GetPooledWindowInstance(Window& originWindow) {
    auto pool = GetOrCreateWindowPool(originWindow);
    auto instance = pool->GetInstance();
    if (instance) instancesFromPools[instance] = static_cast<WindowPool*>(pool);
    return instance;
}

void WindowsPools::ReleasePooledWindow(Window& window) {
    if (auto instance = instancesFromPools.extract(&window)) {
        instance.mapped()->ReleaseInstance(window);
    } else if (auto pool = pools.extract(&window)) {
        pool.mapped()->RemovePool();
    }
}

IWindowPool* WindowsPools::GetWindowPool(const Window& window) {
    if (auto found = instancesFromPools.find(&window); found != instancesFromPools.end())
        return found->second;
    auto found = pools.find(&window);
    return found == pools.end() ? nullptr : found->second.get();
}

IWindowPool* WindowsPools::GetOrCreateWindowPool(Window& window) {
    if (auto pool = GetWindowPool(window)) return pool;
    RegisterPooledWindow(window);
    return GetWindowPool(window);
}

}  // namespace Veltrane::UI
