#pragma once

#include <string_view>
#include <unordered_map>
#include <vector>

#include "platform/core/DueQueue.h"
#include "platform/scene/Component.h"

namespace platform {

/// The pending calls of Component::CallLater(). All times are seconds of scaled time.
class DelayedCalls {
public:
    /// `method` belongs to the component's type or a base of it.
    void Add(Component& component, const Method& method, double now, float seconds, float repeatEvery);
    void Cancel(const Component& component, std::string_view method);
    void Cancel(const Component& component);
    bool Has(const Component& component, std::string_view method) const;
    void RunDue(double now);

private:
    struct Call {
        uint64_t id;
        const Method* method;
        double due;
        float repeatEvery;
    };
    struct Turn {
        Component* component;  ///< may be deleted: use it only if Find() returns the call
        uint64_t id;
    };
    Call* Find(const Turn& turn);
    void Queue(Component& component, const Call& call);
    void Forget(const Turn& turn);

    std::unordered_map<const Component*, std::vector<Call>> pending;
    DueQueue<Turn> turns;  ///< by due time; may contain cancelled calls, which are skipped
    size_t pendingCount = 0;
    uint64_t added = 0;
};

}  // namespace platform
