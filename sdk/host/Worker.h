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

/// Work that may take many frames. A subclass starts it in Execute(), and calls Success() or Fail() when it
/// has ended. The Worker waits for that before it starts the next task.
class Task : public std::enable_shared_from_this<Task> {
public:
    virtual ~Task() = default;

    State CurrentState() const { return state; }
    bool IsFinished() const { return state > State::Running; }

    virtual void Execute() { state = State::Running; }  ///< an override must call this first
    virtual void Abort() { state = State::Aborted; }
    /// Checked before the task starts; if false, the task is aborted.
    virtual bool IsValidTask() const { return true; }
    /// Whether this task undoes the earlier one. The Worker drops two such tasks if they wait directly one
    /// after the other.
    virtual bool WouldCancel(const Task& earlier) const = 0;
    virtual bool IsTheSameAs(const Task& other) const = 0;  ///< true if both tasks do the same
    /// The Worker shortens detours, for example "show A, show B, show A" to "show A". It does so only if this
    /// is true for the second and the third task.
    virtual bool CanBeDetour() const { return true; }
    virtual bool MustRun() const { return false; }  ///< if true, the Worker never drops the task as needless

    void Success() { state = State::Succeded; }
    void Fail() { state = State::Failed; }

private:
    State state = State::Idle;
};

/// The part of Worker that doesn't depend on the type of its tasks.
class WorkerBase {
protected:
    WorkerBase() = default;
    WorkerBase(const WorkerBase&) = delete;
    WorkerBase& operator=(const WorkerBase&) = delete;
    ~WorkerBase() { RoutineRunner::Stop(processing); }

    /// Starts the routine `process`, unless it is already running. Its first step runs within this call.
    void StartProcessing(Routine (*process)(WorkerBase&));
    /// Whether the routine is running. When the SDK stops, the routine ends even if tasks are still waiting.
    bool IsAtWork() const { return processing.IsRunning(); }
    /// Calls task.Execute(). If it throws, logs the error and marks the task as failed.
    static void ExecuteLogged(Task& task);
    static void LogRegisteredTwice();

    Semaphore semaphore;

private:
    Routine processing;
};

/// Runs tasks one after the other on the main thread. Before it starts a task, it drops the waiting tasks
/// that are needless:
///
///     show A, hide A          →  nothing    the second task undoes the first
///     show A, show B, show A  →  show A     a detour: it ends where it began
///     hide A, show B, hide A  →  unchanged  CanBeDetour() is false for tasks that hide
///
/// An idle worker starts a new task within RegisterTask(), a busy one in a later frame.
template <class T = Task>
class Worker : private WorkerBase {
public:
    /// Adds a task to the queue. Returns false and ignores the task if it is already in the queue, or if the
    /// queue is empty and the running task does the same.
    bool RegisterTask(std::shared_ptr<T> newTask);
    /// Removes the waiting tasks for which the predicate is true.
    template <class Predicate>
    void RemoveTask(Predicate matches);
    void ClearTasks() {
        RemoveTask([](const T&) { return true; });
    }

    /// No further task starts until Unlock() was called as often as Lock(). The running task goes on.
    void Lock() { semaphore.Raise(); }
    void Unlock();
    int32_t LockDepth() const { return semaphore.Value(); }
    bool IsLocked() const { return semaphore.IsLocked(); }

    const std::deque<std::shared_ptr<T>>& Tasks() const { return tasks; }  ///< the waiting tasks, in order
    const std::shared_ptr<T>& CurrentTask() const { return currentTask; }  ///< null if no task is running

private:
    void TryToRun();
    Routine Process();
    void ChooseTask();
    void DropCancelled();
    void DropDetours();

    std::deque<std::shared_ptr<T>> tasks;
    bool isSimplified = true;  ///< true when the needless tasks have been dropped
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
    if (removed > 0) isSimplified = false;  // the remaining tasks may undo each other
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

/// Drops neighbouring tasks of which the second undoes the first. The tasks before and after them are then
/// neighbours and are compared, too.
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
        if (!task.CanBeDetour() || !left.back()->CanBeDetour()) return false;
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
