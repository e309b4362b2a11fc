#pragma once

#include <functional>
#include <memory>
#include <unordered_map>
#include <vector>

#include "sdk/ui/Window.h"
#include "sdk/util/ObjectPools.h"

namespace Veltrane::UI {

/// The copies of one origin window: idle ones wait under an inactive object, beside the origin.
class IWindowPool {
public:
    virtual ~IWindowPool() = default;
    /// In the order in which they were taken.
    virtual const std::vector<Ref<Window>>& InstancesInUse() const = 0;
    virtual Window* GetInstance() = 0;
    virtual void ReleaseInstance(Window& instance) = 0;
    virtual void Populate(uint32_t size) = 0;
    virtual void RemovePool() = 0;  ///< with the origin
};

class IWindowsPools {
public:
    virtual ~IWindowsPools() = default;
    virtual void Initialize() = 0;
    virtual void Deinitialize() = 0;
    virtual Window* GetPooledWindowInstance(Window& originWindow) = 0;
    /// A copy goes back; an origin goes, with its pool.
    virtual void ReleasePooledWindow(Window& window) = 0;
    virtual IWindowPool* GetWindowPool(const Window& window) = 0;    ///< of a copy or of an origin
    virtual IWindowPool* GetOrCreateWindowPool(Window& window) = 0;  ///< null unless the window manager runs
};

class WindowPool : public IWindowPool, private BaseObjectPool<Ref<Window>> {
public:
    /// Copies are registered with the window manager when they are taken.
    WindowPool(Window& originWindow, SceneObject& poolParent, std::function<void(Window&)> registerWindow);

    const std::vector<Ref<Window>>& InstancesInUse() const override { return ObjectsInUse(); }
    Window* GetInstance() override;
    void ReleaseInstance(Window& instance) override;
    void Populate(uint32_t size) override { BaseObjectPool::Populate(size); }
    void RemovePool() override;

protected:
    Ref<Window> CreateElement() override;
    void DestroyElement(const Ref<Window>&) override {}
    void OnObjectTaken(const Ref<Window>& instance) override;
    void OnObjectReturned(const Ref<Window>& instance) override;

private:
    Ref<Window> originWindow;
    Ref<SceneObject> poolParent;
    std::function<void(Window&)> registerWindow;
    int made = 0;            ///< numbers the copies' keys
    bool isRemoved = false;  ///< gives nothing any more
};

class WindowsPools : public IWindowsPools {
public:
    explicit WindowsPools(std::function<void(Window&)> registerWindow)
        : registerWindow(std::move(registerWindow)) {}

    void Initialize() override;
    void Deinitialize() override;
    Window* GetPooledWindowInstance(Window& originWindow) override;
    void ReleasePooledWindow(Window& window) override;
    IWindowPool* GetWindowPool(const Window& window) override;
    IWindowPool* GetOrCreateWindowPool(Window& window) override;
    void RegisterPooledWindow(Window& originWindow);  ///< throws ArgumentError when it has a pool

private:
    std::function<void(Window&)> registerWindow;
    Ref<SceneObject> poolsParent;
    std::unordered_map<const Window*, std::shared_ptr<WindowPool>> pools;               ///< by origin
    std::unordered_map<const Window*, std::shared_ptr<WindowPool>> instancesFromPools;  ///< those in use
};

}  // namespace Veltrane::UI
