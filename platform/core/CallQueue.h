#pragma once

#include <functional>
#include <mutex>
#include <utility>
#include <vector>

namespace platform {

/// A queue of function calls. Any thread may add calls; one thread takes and runs them.
class CallQueue {
public:
    using Call = std::function<void()>;

    void Add(Call call) {
        std::lock_guard hold(mutex);
        calls.push_back(std::move(call));
    }
    /// Removes and returns all calls, in the order in which they were added.
    std::vector<Call> TakeAll() {
        std::lock_guard hold(mutex);
        return std::exchange(calls, {});
    }

private:
    std::mutex mutex;
    std::vector<Call> calls;
};

}  // namespace platform
