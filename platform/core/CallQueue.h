#pragma once

#include <functional>
#include <mutex>
#include <utility>
#include <vector>

namespace platform {

/// Calls that any thread adds and one thread runs.
class CallQueue {
public:
    using Call = std::function<void()>;

    void Add(Call call) {
        std::lock_guard hold(mutex);
        calls.push_back(std::move(call));
    }
    /// What was added so far, in order.
    std::vector<Call> TakeAll() {
        std::lock_guard hold(mutex);
        return std::exchange(calls, {});
    }

private:
    std::mutex mutex;
    std::vector<Call> calls;
};

}  // namespace platform
