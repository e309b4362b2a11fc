#include "platform/core/MainThread.h"

#include <algorithm>

#include "platform/core/EngineLog.h"

namespace platform {
namespace {

void RunLogged(const std::function<void()>& call, std::string_view what) {
    try {
        call();
    } catch (const std::exception& error) {
        EngineLog::Error(std::string(what) + error.what());
    } catch (...) {
        EngineLog::Error(std::string(what) + "unknown error");
    }
}

}  // namespace

MainThread::~MainThread() {
    WaitForBackground();
    // What was posted may hold the last references to tasks, which end when it goes.
    decltype(posted) calls;
    calls.swap(posted);
    calls.clear();
    decltype(timed) later;
    later.swap(timed);
    later.clear();
}

void MainThread::Post(std::function<void()> call) {
    std::lock_guard hold(mutex);
    posted.push_back(std::move(call));
}

void MainThread::PostAfter(float seconds, std::function<void()> call) {
    auto wait = std::chrono::duration_cast<Ticks>(std::chrono::duration<double>(std::max(seconds, 0.0f)));
    timed.push_back({time.SinceStart() + wait, timedSoFar++, std::move(call)});
    std::push_heap(timed.begin(), timed.end());
}

void MainThread::Run() {
    std::vector<std::function<void()>> calls;
    {
        std::lock_guard hold(mutex);
        calls.swap(posted);
    }
    for (auto& call : calls) RunLogged(call, "Error in a call to the main thread: ");

    auto last = timedSoFar;  // what these calls schedule waits for the next time
    auto now = time.SinceStart();
    while (!timed.empty() && timed.front().due <= now && timed.front().order < last) {
        std::pop_heap(timed.begin(), timed.end());
        auto call = std::move(timed.back().call);
        timed.pop_back();
        RunLogged(call, "Error in a delayed call: ");
    }
}

void MainThread::RunInBackground(std::function<void()> job) {
    {
        std::lock_guard hold(mutex);
        ++jobs;
    }
    std::thread([this, job = std::move(job)]() mutable {
        RunLogged(job, "Error in the background: ");
        job = nullptr;
        std::lock_guard hold(mutex);
        --jobs;
        jobEnded.notify_all();
    }).detach();
}

void MainThread::WaitForBackground() {
    std::unique_lock hold(mutex);
    jobEnded.wait(hold, [this] { return jobs == 0; });
}

}  // namespace platform
