#pragma once

#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

#include "platform/core/Clock.h"
#include "platform/core/Reachable.h"

namespace platform {

/// The thread that all scenes, services and tasks live on, and the way back to it from others.
class MainThread : public Reachable<MainThread> {
public:
    explicit MainThread(TimeSource& time) : time(time) {}  ///< made on the main thread
    ~MainThread();                                         ///< waits for what still runs in the background

    bool IsHere() const { return std::this_thread::get_id() == thread; }

    void Post(std::function<void()> call);                      ///< from any thread; runs in the next Run()
    void PostAfter(float seconds, std::function<void()> call);  ///< real time; main thread only
    /// Runs what was posted before this call, in order, and what is due. An exception is logged.
    void Run();

    /// Runs the job on a thread of its own. An exception that it lets out is logged, nothing more.
    void RunInBackground(std::function<void()> job);
    /// Waits until no job runs in the background: for tests, which then call Run().
    void WaitForBackground();

private:
    struct Timed {
        Ticks due;
        uint64_t order;
        std::function<void()> call;
        bool operator<(const Timed& other) const {
            return due != other.due ? due > other.due : order > other.order;
        }
    };

    TimeSource& time;
    std::thread::id thread = std::this_thread::get_id();

    std::mutex mutex;
    std::vector<std::function<void()>> posted;
    std::vector<Timed> timed;  ///< a heap, the next one due first
    uint64_t timedSoFar = 0;

    std::condition_variable jobEnded;
    int jobs = 0;
};

}  // namespace platform
