#include "platform/scene/DelayedCalls.h"

#include <algorithm>

#include "platform/scene/FrameCallbacks.h"

namespace platform {
namespace {

/// Returns `due`, or a slightly later time if the call would otherwise run in the current frame. RunDue()
/// runs calls up to Clock::Rounding early, so a call has to be due later than that: twice as much is safe.
double After(double now, double due) { return std::max(now + 2 * Clock::Rounding, due); }

}  // namespace

void DelayedCalls::Add(Component& component, const Method& method, double now, float seconds,
                       float repeatEvery) {
    Call call{++added, &method, After(now, now + seconds), repeatEvery};
    pending[&component].push_back(call);
    ++pendingCount;
    Queue(component, call);
}

void DelayedCalls::Queue(Component& component, const Call& call) {
    turns.Add(call.due, {&component, call.id});
    // Remove cancelled calls when there are many: a caller may cancel and add the same call in every frame.
    if (turns.Size() > pendingCount * 2 + 100)
        turns.RemoveIf([this](const Turn& turn) { return !Find(turn); });
}

DelayedCalls::Call* DelayedCalls::Find(const Turn& turn) {
    auto calls = pending.find(turn.component);
    if (calls == pending.end()) return nullptr;
    auto found = std::ranges::find(calls->second, turn.id, &Call::id);
    return found == calls->second.end() ? nullptr : &*found;
}

void DelayedCalls::Cancel(const Component& component, std::string_view method) {
    auto calls = pending.find(&component);
    if (calls == pending.end()) return;
    pendingCount -=
        std::erase_if(calls->second, [&](const Call& call) { return call.method->Name() == method; });
    if (calls->second.empty()) pending.erase(calls);
}

void DelayedCalls::Cancel(const Component& component) {
    if (pending.empty()) return;
    auto calls = pending.find(&component);
    if (calls == pending.end()) return;
    pendingCount -= calls->second.size();
    pending.erase(calls);
}

bool DelayedCalls::Has(const Component& component, std::string_view method) const {
    auto calls = pending.find(&component);
    if (calls == pending.end()) return false;
    return std::ranges::any_of(calls->second,
                               [&](const Call& call) { return call.method->Name() == method; });
}

void DelayedCalls::RunDue(double now) {
    while (auto turn = turns.TakeDue(now + Clock::Rounding)) {
        auto call = Find(*turn);
        if (!call) continue;
        auto& component = *turn->component;
        auto method = call->method;
        if (call->repeatEvery > 0) {
            call->due = After(now, call->due + call->repeatEvery);
            Queue(component, *call);
        } else {
            Forget(*turn);
        }
        CallBack(component, method->Name().c_str(), [&] { component.Invoke(*method, {}); });
    }
}

void DelayedCalls::Forget(const Turn& turn) {
    auto calls = pending.find(turn.component);
    std::erase_if(calls->second, [&](const Call& call) { return call.id == turn.id; });
    if (calls->second.empty()) pending.erase(calls);
    --pendingCount;
}

}  // namespace platform
