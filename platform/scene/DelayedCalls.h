#pragma once

#include <string_view>
#include <unordered_map>
#include <vector>

#include "platform/core/DueQueue.h"
#include "platform/scene/Component.h"

namespace platform {

/// Described methods of components that wait for their time.
class DelayedCalls {
public:
    /// The method is one of the component's type or of a base.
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
        Component* component;  ///< only a key: it may be gone
        uint64_t id;
    };
    Call* Find(const Turn& turn);
    void Queue(Component& component, const Call& call);
    void Forget(const Turn& turn);

    std::unordered_map<const Component*, std::vector<Call>> pending;
    DueQueue<Turn> turns;  ///< those of cancelled calls come to nothing
    size_t pendingCount = 0;
    uint64_t added = 0;
};

}  // namespace platform
