#pragma once

#include <algorithm>
#include <cstdint>
#include <deque>
#include <memory>
#include <utility>
#include <vector>

#include "platform/core/Routine.h"
#include "sdk/log/Namespaces.h"
#include "sdk/util/Semaphore.h"

namespace Veltrane::Work {

enum class State : int32_t { Idle = 0, Running = 1, Succeded = 2, Failed = 3, Aborted = 4 };

/// Work that may take many frames. It calls Success() or Fail() when it has ended: its worker waits for that.
class Task : public std::enable_shared_from_this<Task> {
public:
    virtual ~Task() = default;

    State CurrentState() const { return state; }
    bool IsFinished() const { return state > State::Running; }

    virtual void Execute() { state = State::Running; }  ///< overridden: calls this one, then begins its work
    virtual void Abort() { state = State::Aborted; }
    virtual bool IsValidTask() const { return true; }         ///< asked when its turn comes
    virtual bool WouldCancel(const Task& earlier) const = 0;  ///< undoes one that waits right before it
    virtual bool IsTheSameAs(const Task& other) const = 0;    ///< both ask for the same thing
    virtual bool LeadsSomewhere() const { return true; }      ///< as shows do: hides are never a detour
    virtual bool MustRun() const { return false; }            ///< never left out as needless

    void Success() { state = State::Succeded; }
    void Fail() { state = State::Failed; }

private:
    State state = State::Idle;
};

/// What all workers share, whatever their tasks.
class WorkerBase {
protected:
    WorkerBase() = default;
    WorkerBase(const WorkerBase&) = delete;
    WorkerBase& operator=(const WorkerBase&) = delete;
    ~WorkerBase() { RoutineRunner::Stop(processing); }

    /// Unless it is at work already. Its first step runs within the call.
    void StartProcessing(Routine (*process)(WorkerBase&));
    bool IsAtWork() const { return processing.IsRunning(); }  ///< a stop of the SDK interrupts it
    static void ExecuteLogged(Task& task);                    ///< one that throws has failed
    static void LogRegisteredTwice();

    Semaphore semaphore;

private:
    Routine processing;
};

/// Runs tasks one after the other, on the main thread, over as many frames as each needs. Before each it
/// leaves out what waits in vain:
///
///     show A, hide A          →  nothing   the later one undoes the earlier
///     show A, show B, show A  →  show A    a detour that ends where it began
///     hide A, show B, hide A  →  as it is  B is wanted
///
/// An idle worker begins a task within RegisterTask(); a busy one comes to it in a later frame.
template <class T = Task>
class Worker : private WorkerBase {
public:
    /// False for a task that waits already, and for one that only repeats what is running now.
    bool RegisterTask(std::shared_ptr<T> newTask);
    /// Takes out the waiting tasks for which the predicate is true.
    template <class Predicate>
    void RemoveTask(Predicate matches);
    void ClearTasks() {
        RemoveTask([](const T&) { return true; });
    }

    /// Holds back the next task, not the running one, until everybody who locked has unlocked.
    void Lock() { semaphore.Raise(); }
    void Unlock();
    int32_t LockDepth() const { return semaphore.Value(); }
    bool IsLocked() const { return semaphore.IsLocked(); }

    const std::deque<std::shared_ptr<T>>& Tasks() const { return tasks; }  ///< waiting, the next one first
    const std::shared_ptr<T>& CurrentTask() const { return currentTask; }  ///< may be none

private:
    void TryToRun();
    Routine Process();
    void ChooseTask();
    void DropCancelled();
    void DropDetours();

    std::deque<std::shared_ptr<T>> tasks;
    bool isSimplified = true;
    std::shared_ptr<T> currentTask;
};

template <class T>
bool Worker<T>::RegisterTask(std::shared_ptr<T> newTask) {
    bool isRepeated = IsAtWork() && currentTask && !currentTask->IsFinished() && tasks.empty() &&
                      currentTask->IsTheSameAs(*newTask);
    if (isRepeated) return false;
    if (std::ranges::find(tasks, newTask) != tasks.end()) {
        LogRegisteredTwice();
        return false;
    }
    tasks.push_back(std::move(newTask));
    isSimplified = false;
    TryToRun();
    return true;
}

template <class T>
template <class Predicate>
void Worker<T>::RemoveTask(Predicate matches) {
    auto removed = std::erase_if(tasks, [&](auto& task) { return matches(std::as_const(*task)); });
    if (removed > 0) isSimplified = false;  // what is left may fit together in a new way
}

template <class T>
void Worker<T>::Unlock() {
    bool wasLocked = IsLocked();
    semaphore.Release();
    if (wasLocked) TryToRun();
}

template <class T>
void Worker<T>::TryToRun() {
    if (IsLocked()) return;
    StartProcessing([](WorkerBase& worker) { return static_cast<Worker&>(worker).Process(); });
}

template <class T>
Routine Worker<T>::Process() {
    while (!tasks.empty()) {
        while (IsLocked()) co_yield NextFrame();
        ChooseTask();
        if (!currentTask) break;
        auto task = currentTask;
        if (task->IsValidTask()) {
            ExecuteLogged(*task);
            while (!task->IsFinished()) co_yield NextFrame();
        } else {
            task->Abort();
        }
        currentTask.reset();
    }
}

template <class T>
void Worker<T>::ChooseTask() {
    currentTask.reset();
    if (!std::exchange(isSimplified, true)) {
        DropCancelled();
        DropDetours();
    }
    if (tasks.empty()) return;
    currentTask = std::move(tasks.front());
    tasks.pop_front();
}

/// Each task meets the one that is left before it, so whatever a removal brings together is looked at too.
template <class T>
void Worker<T>::DropCancelled() {
    std::deque<std::shared_ptr<T>> left;
    for (auto& task : tasks) {
        auto isUndone =
            !left.empty() && !left.back()->MustRun() && !task->MustRun() && task->WouldCancel(*left.back());
        if (isUndone) {
            left.pop_back();
        } else {
            left.push_back(std::move(task));
        }
    }
    tasks = std::move(left);
}

template <class T>
void Worker<T>::DropDetours() {
    std::deque<std::shared_ptr<T>> left;
    auto isBackAgain = [&](const T& task) {
        if (left.size() < 2 || left.back()->MustRun()) return false;
        if (!task.LeadsSomewhere() || !left.back()->LeadsSomewhere()) return false;
        auto& start = *left[left.size() - 2];
        return !start.MustRun() && task.IsTheSameAs(start);
    };
    for (auto& task : tasks) {
        while (isBackAgain(*task)) left.resize(left.size() - 2);
        left.push_back(std::move(task));
    }
    tasks = std::move(left);
}

}  // namespace Veltrane::Work
