#include "platform/core/MainThread.h"

#include <algorithm>

#include "platform/core/EngineLog.h"

namespace platform {
namespace {

constexpr float Never = 3e9f;  // seconds: a hundred years
constexpr int MostFarewells = 100;

void LeaveAsleep(std::function<void()> call) {
    static auto& sleepers = *new std::vector<std::function<void()>>();
    sleepers.push_back(std::move(call));
}

}  // namespace

MainThread::~MainThread() {
    WaitForBackground();
    // What waits here may hold the last references to tasks: these are cancelled when it goes, and may post
    // again while they end. One that goes on and on is left asleep for ever.
    for (int round = 0; !posted.empty() || !timed.empty(); ++round) {
        auto calls = std::exchange(posted, {});
        auto later = std::exchange(timed, {});
        if (round < MostFarewells) continue;
        EngineLog::Error("A task does not end although it was cancelled.");
        for (auto& call : calls) LeaveAsleep(std::move(call));
        for (auto& timed : later) LeaveAsleep(std::move(timed.call));
    }
}

void MainThread::Post(std::function<void()> call) {
    std::lock_guard hold(mutex);
    posted.push_back(std::move(call));
}

void MainThread::PostAfter(float seconds, std::function<void()> call) {
    seconds = seconds > 0 ? std::min(seconds, Never) : 0;
    auto wait = std::chrono::duration_cast<Ticks>(std::chrono::duration<double>(seconds));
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
    std::lock_guard hold(mutex);  // the job may end before it is counted otherwise
    std::thread([this, job = std::move(job)]() mutable {
        RunLogged(job, "Error in the background: ");
        job = nullptr;
        std::lock_guard hold(mutex);
        --jobs;
        jobEnded.notify_all();
    }).detach();
    ++jobs;
}

void MainThread::WaitForBackground() {
    std::unique_lock hold(mutex);
    jobEnded.wait(hold, [this] { return jobs == 0; });
}

}  // namespace platform
