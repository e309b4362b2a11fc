/*
 * Calls the start, step, frame and late-frame callbacks of components through four lists. Each
 * component stores its index in every list in `slots`, so leaving a list needs no search. A
 * component enters through `joining` alone; RunStarts() starts it and passes it on to the lists of
 * the callbacks its class wants, so the other Run functions reach it only after that. Removal just
 * empties an entry, which keeps a running ForEach() valid, and the gaps are closed later.
 */
#include "platform/scene/FrameCallbacks.h"

#include "platform/core/EngineLog.h"
#include "platform/scene/SceneObject.h"

namespace platform {
namespace {

constexpr uint32_t Nowhere = ~0u;

}  // namespace

// The component must not be in this list yet: a second Add() would overwrite the slot that
// Remove() needs to find the first entry.
void ComponentList::Add(Component& component) {
    component.slots[slotIndex] = static_cast<uint32_t>(components.size());
    components.push_back(&component);
}

void ComponentList::Remove(Component& component) {
    auto& slot = component.slots[slotIndex];
    if (slot == Nowhere) return;
    components[slot] = nullptr;
    slot = Nowhere;
    ++gaps;
}

bool ComponentList::Has(const Component& component) const { return component.slots[slotIndex] != Nowhere; }

void ComponentList::CloseGaps() {
    // Moves entries only when more than a quarter are empty: 25 gaps in 100 entries stay, 26 are
    // closed.
    if (gaps * 4 <= components.size()) return;
    std::erase(components, nullptr);
    for (size_t i = 0; i < components.size(); ++i) components[i]->slots[slotIndex] = static_cast<uint32_t>(i);
    gaps = 0;
}

Component* ComponentList::TakeFirst() {
    // Components that join during OnStart() are appended behind `first`, so the same RunStarts()
    // still reaches them.
    while (first < components.size()) {
        auto component = components[first++];
        if (!component) continue;
        // Cleared before the component is returned, so that its OnStart() can make it join again.
        component->slots[slotIndex] = Nowhere;
        return component;
    }
    components.clear();
    first = gaps = 0;
    return nullptr;
}

void FrameCallbacks::Join(Component& component) {
    auto& wants = component.kind->callbacks;
    if (wants.start || wants.step || wants.frame || wants.lateFrame) joining.Add(component);
}

void FrameCallbacks::Leave(Component& component) {
    for (auto list : {&joining, &steps, &frames, &lateFrames}) list->Remove(component);
}

void FrameCallbacks::RunStarts() {
    for (auto list : {&steps, &frames, &lateFrames}) list->CloseGaps();
    while (auto component = joining.TakeFirst()) {
        auto& wants = component->kind->callbacks;
        if (wants.start && !component->isStarted) {
            // Set before the call, so OnStart() isn't repeated when it throws or when the
            // component joins again.
            component->isStarted = true;
            CallBack(*component, "OnStart", [&] { component->OnStart(); });
            // OnStart() may have disabled the component. If OnStart() also enabled it again, it is back in
            // `joining`, and a later round of this loop adds it to the lists below.
            if (!component->isRunning || joining.Has(*component)) continue;
        }
        if (wants.step) steps.Add(*component);
        if (wants.frame) frames.Add(*component);
        if (wants.lateFrame) lateFrames.Add(*component);
    }
}

void FrameCallbacks::RunSteps() {
    steps.ForEach("OnStep", [](Component& component) { component.OnStep(); });
}
void FrameCallbacks::RunFrames() {
    frames.ForEach("OnFrame", [](Component& component) { component.OnFrame(); });
}
void FrameCallbacks::RunLateFrames() {
    lateFrames.ForEach("OnLateFrame", [](Component& component) { component.OnLateFrame(); });
}

void LogFailure(Component& component, const char* callback) {
    EngineLog::CaughtError("Error in " + RuntimeTypeOf(component).Name() + "." + callback + " of '" +
                               component.Owner().Name() + "': ",
                           &component);
}

}  // namespace platform
