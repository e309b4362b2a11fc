#pragma once

#include <cstdint>
#include <vector>

#include "platform/scene/Component.h"

namespace platform {

/// Calls a component back. What it throws is logged, and the others go on.
template <class Call>
void CallBack(Component& component, const char* name, Call call);
void LogFailure(Component& component, const char* callback);  ///< inside a catch block

/// The components that want one kind of callback, in the order in which they joined. One that leaves during a
/// walk is not called any more.
class ComponentList {
public:
    explicit ComponentList(size_t number) : number(number) {}
    void Add(Component& component);
    void Remove(Component& component);
    bool Has(const Component& component) const;
    void CloseGaps();

    template <class Call>
    void ForEach(const char* callback, Call call) {
        // Nobody joins while a list is walked, so its slots stay where they are.
        for (auto slot = components.data(), end = slot + components.size(); slot != end; ++slot) {
            if (auto component = *slot) CallBack(*component, callback, [&] { call(*component); });
        }
    }
    Component* TakeFirst();  ///< none when it is empty

private:
    size_t number;  ///< which of the component's slots belongs to this list
    size_t first = 0;
    size_t gaps = 0;
    std::vector<Component*> components;
};

/// Who is called in each part of a frame. A component that becomes active takes part from the next frame on.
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
