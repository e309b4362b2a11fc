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
    for (int round = 0;; ++round) {
        auto calls = posted.TakeAll();
        while (auto call = timed.TakeDue(Ticks::max())) calls.push_back(std::move(*call));
        if (calls.empty()) return;
        if (round < MostFarewells) continue;
        EngineLog::Error("A task does not end although it was cancelled.");
        for (auto& call : calls) LeaveAsleep(std::move(call));
    }
}

void MainThread::Post(std::function<void()> call) { posted.Add(std::move(call)); }

void MainThread::PostAfter(float seconds, std::function<void()> call) {
    seconds = seconds > 0 ? std::min(seconds, Never) : 0;
    auto wait = std::chrono::duration_cast<Ticks>(std::chrono::duration<double>(seconds));
    timed.Add(time.SinceStart() + wait, std::move(call));
}

void MainThread::Run() {
    for (auto& call : posted.TakeAll()) RunLogged(call, "Error in a call to the main thread: ");

    std::vector<CallQueue::Call> due;  // what these schedule in turn waits for the next time
    auto now = time.SinceStart();
    while (auto call = timed.TakeDue(now)) due.push_back(std::move(*call));
    for (auto& call : due) RunLogged(call, "Error in a delayed call: ");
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
