#pragma once

#include <functional>
#include <memory>
#include <unordered_map>
#include <vector>

#include "sdk/ui/Window.h"
#include "sdk/util/ObjectPools.h"

namespace Veltrane::UI {

/// The copies of one window, which is called their origin. Unused copies are kept below an inactive object,
/// like the origin itself.
class IWindowPool {
public:
    virtual ~IWindowPool() = default;
    /// The copies in use, in the order in which they were taken.
    virtual const std::vector<Ref<Window>>& InstancesInUse() const = 0;
    virtual Window* GetInstance() = 0;
    virtual void ReleaseInstance(Window& instance) = 0;
    virtual void Populate(uint32_t size) = 0;
    virtual void RemovePool() = 0;  ///< destroys the copies and the origin
};

/// The pools of all windows that have `useWindowPool` set.
class IWindowsPools {
public:
    virtual ~IWindowsPools() = default;
    virtual void Initialize() = 0;
    virtual void Deinitialize() = 0;
    /// Takes a copy from the window's pool. Throws ArgumentError unless the service is running. Returns null
    /// while the pool is being removed.
    virtual Window* GetPooledWindowInstance(Window& originWindow) = 0;
    /// If the window is a copy, returns it to its pool. If it is an origin, destroys it with its pool and all
    /// copies.
    virtual void ReleasePooledWindow(Window& window) = 0;
    /// The pool to which a copy or an origin belongs. Null if the window has no pool.
    virtual IWindowPool* GetWindowPool(const Window& window) = 0;
    virtual IWindowPool* GetOrCreateWindowPool(Window& window) = 0;  ///< null before the service has started
};

class WindowPool : public IWindowPool, private BaseObjectPool<Ref<Window>> {
public:
    /// `registerWindow` is called for each copy that is taken from the pool.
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
    int made = 0;            ///< number of copies; the key of each copy ends with its number
    bool isRemoved = false;  ///< if true, GetInstance() returns null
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
    /// Creates a pool for the window. Throws ArgumentError if there is one already.
    void RegisterPooledWindow(Window& originWindow);

private:
    std::function<void(Window&)> registerWindow;
    Ref<SceneObject> poolsParent;
    // The pool of each origin, and of each copy in use
    std::unordered_map<const Window*, std::shared_ptr<WindowPool>> pools;
    std::unordered_map<const Window*, std::shared_ptr<WindowPool>> instancesFromPools;
};

}  // namespace Veltrane::UI
