#pragma once

#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>

#include "platform/core/CallQueue.h"
#include "platform/core/Clock.h"
#include "platform/core/DueQueue.h"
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
    TimeSource& time;
    std::thread::id thread = std::this_thread::get_id();

    CallQueue posted;
    DueQueue<CallQueue::Call, Ticks> timed;

    std::mutex mutex;  ///< of the count of jobs
    std::condition_variable jobEnded;
    int jobs = 0;
};

}  // namespace platform
