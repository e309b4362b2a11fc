#include "platform/core/Together.h"

#include <algorithm>
#include <atomic>
#include <thread>
#include <vector>

#include "platform/core/EngineLog.h"

namespace platform {

void RunTogether(size_t count, const std::function<void(size_t)>& job) {
    constexpr size_t WorthAThread = 16, MostThreads = 4;  // one more thread for every 16 calls, at most 4
    std::atomic<size_t> next = 0;
    auto work = [&] {
        for (size_t i; (i = next++) < count;) RunLogged([&] { job(i); }, "Error in work that is shared: ");
    };
    std::vector<std::jthread> others(std::min(count / WorthAThread, MostThreads - 1));
    for (auto& other : others) other = std::jthread(work);
    work();
}

}  // namespace platform
