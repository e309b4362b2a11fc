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

/// The thread that runs all scenes, services and tasks. Other threads pass calls to it by Post().
class MainThread : public Reachable<MainThread> {
public:
    explicit MainThread(TimeSource& time) : time(time) {}  ///< create it on the main thread
    /// Waits for the background jobs. Drops posted and delayed calls without running them.
    ~MainThread();

    bool IsHere() const { return std::this_thread::get_id() == thread; }

    void Post(std::function<void()> call);  ///< runs it in the next Run(); any thread may call this
    void PostAfter(float seconds, std::function<void()> call);  ///< real time; main thread only
    /// Runs the calls posted so far, in order, then the delayed calls that are due. Exceptions are logged.
    void Run();

    /// Runs the job on a new thread. If it throws, the exception is only logged.
    void RunInBackground(std::function<void()> job);
    /// Waits until all background jobs have ended. What they have posted runs in the next Run().
    void WaitForBackground();

private:
    TimeSource& time;
    std::thread::id thread = std::this_thread::get_id();

    CallQueue posted;
    DueQueue<CallQueue::Call, Ticks> timed;

    std::mutex mutex;  ///< protects `jobs`
    std::condition_variable jobEnded;
    int jobs = 0;
};

}  // namespace platform
