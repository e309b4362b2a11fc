#pragma once

#include <cstdint>
#include <vector>

#include "platform/scene/Component.h"

namespace platform {

/// Runs `call`, which calls the component's callback `name`. Exceptions are logged and not passed on.
template <class Call>
void CallBack(Component& component, const char* name, Call call);
/// Logs the exception that a callback has thrown. Call it in a catch block.
void LogFailure(Component& component, const char* callback);

/// The components that need one kind of callback, in the order in which they were added. A component that is
/// removed during ForEach() is no longer called.
class ComponentList {
public:
    explicit ComponentList(size_t slotIndex) : slotIndex(slotIndex) {}
    void Add(Component& component);
    void Remove(Component& component);
    bool Has(const Component& component) const;
    void CloseGaps();

    template <class Call>
    void ForEach(const char* callback, Call call) {
        // No component is added to a list during its own ForEach(), so the pointers stay valid.
        for (auto slot = components.data(), end = slot + components.size(); slot != end; ++slot) {
            if (auto component = *slot) CallBack(*component, callback, [&] { call(*component); });
        }
    }
    Component* TakeFirst();  ///< removes and returns the first component; null if the list is empty

private:
    size_t slotIndex;  ///< index of this list in Component::slots
    size_t first = 0;
    size_t gaps = 0;
    std::vector<Component*> components;
};

/// Calls OnStart(), OnStep(), OnFrame() and OnLateFrame() of the active components. The first calls of a
/// component come in the frame after it became active.
class FrameCallbacks {
public:
    void Join(Component& component);
    void Leave(Component& component);

    void RunStarts();
    void RunSteps();
    void RunFrames();
    void RunLateFrames();

private:
    ComponentList joining{0}, steps{1}, frames{2}, lateFrames{3};
};

template <class Call>
void CallBack(Component& component, const char* name, Call call) {
    try {
        call();
    } catch (...) {
        LogFailure(component, name);
    }
}

}  // namespace platform
