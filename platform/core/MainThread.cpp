#include "platform/core/MainThread.h"

#include <algorithm>

#include "platform/core/EngineLog.h"

namespace platform {
namespace {

constexpr float Never = 3e9f;        // seconds, about a hundred years; longer delays could overflow Ticks
constexpr int MostDropRounds = 100;  // how often ~MainThread() destroys calls that were posted meanwhile

/// Keeps the call in memory for ever without running it, because its destructor might post new calls.
void LeaveAsleep(std::function<void()> call) {
    static auto& sleepers = *new std::vector<std::function<void()>>();
    sleepers.push_back(std::move(call));
}

}  // namespace

MainThread::~MainThread() {
    WaitForBackground();
    // Destroy the waiting calls without running them. This may cancel tasks, which may post new calls while
    // they end. If there are still new calls after MostDropRounds rounds, keep them in memory for ever:
    // destroying them could go on endlessly.
    for (int round = 0;; ++round) {
        auto calls = posted.TakeAll();
        while (auto call = timed.TakeDue(Ticks::max())) calls.push_back(std::move(*call));
        if (calls.empty()) return;
        if (round < MostDropRounds) continue;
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

    // Collect the calls before running any: delayed calls that they add must wait for the next Run().
    std::vector<CallQueue::Call> due;
    auto now = time.SinceStart();
    while (auto call = timed.TakeDue(now)) due.push_back(std::move(*call));
    for (auto& call : due) RunLogged(call, "Error in a delayed call: ");
}

void MainThread::RunInBackground(std::function<void()> job) {
    // Locked until `jobs` is increased below. Otherwise a short job could end and decrease it before that.
    std::lock_guard hold(mutex);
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
