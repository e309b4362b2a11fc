#include <gmock/gmock.h>

#include "platform/core/Task.h"

namespace platform {
namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;

class TaskTest : public testing::Test {
protected:
    void Advance(Ticks by) {
        time.Advance(by);
        thread.Run();
    }
    /// Lets background jobs end and their results arrive.
    void Finish() {
        thread.WaitForBackground();
        thread.Run();
    }

    LogCapture log;
    ManualTime time;
    MainThread thread{time};
    std::vector<std::string> steps;
};

template <class T>
std::string OutcomeOf(const Task<T>& task) {
    if (!task.IsDone()) return "waiting";
    try {
        task.Result();
        return "done";
    } catch (const std::exception& error) {
        return error.what();
    }
}

// MainThread

TEST_F(TaskTest, PostedCallsRunInOrderAndAnErrorStopsNone) {
    thread.Post([&] {
        steps.push_back("first");
        thread.Post([&] { steps.push_back("posted inside"); });
        throw std::runtime_error("broken");
    });
    thread.Post([&] { steps.push_back("second"); });
    thread.Run();
    EXPECT_THAT(steps, ElementsAre("first", "second"));
    EXPECT_TRUE(log.Has(LogLevel::Error, "Error in a call to the main thread: broken"));
    thread.Run();
    EXPECT_EQ(steps.back(), "posted inside");
}

TEST_F(TaskTest, DelayedCallsRunWhenDueEqualOnesInOrder) {
    thread.PostAfter(2, [&] { steps.push_back("late"); });
    thread.PostAfter(1, [&] {
        steps.push_back("a");
        thread.PostAfter(0, [&] { steps.push_back("next time"); });
    });
    thread.PostAfter(1, [&] { steps.push_back("b"); });
    thread.PostAfter(INFINITY, [&] { steps.push_back("never"); });
    Advance(900ms);
    EXPECT_THAT(steps, ElementsAre());
    Advance(100ms);
    EXPECT_THAT(steps, ElementsAre("a", "b"));
    Advance(1h);
    EXPECT_THAT(steps, ElementsAre("a", "b", "next time", "late"));
}

TEST_F(TaskTest, ManyThreadsPost) {
    std::atomic<int> calls{0};
    for (int i = 0; i < 8; ++i) {
        thread.RunInBackground([&] {
            EXPECT_FALSE(thread.IsHere());
            for (int j = 0; j < 100; ++j) thread.Post([&] { ++calls; });
        });
    }
    Finish();
    EXPECT_EQ(calls, 800);
}

TEST_F(TaskTest, AnErrorInTheBackgroundIsLogged) {
    thread.RunInBackground([] { throw std::runtime_error("lost"); });
    thread.RunInBackground([] { throw 5; });
    Finish();
    EXPECT_TRUE(log.Has(LogLevel::Error, "Error in the background: lost"));
    EXPECT_TRUE(log.Has(LogLevel::Error, "Error in the background: unknown error"));
}

// Task

Task<int> Add(Task<int> a, int b) { co_return co_await a + b; }

TEST_F(TaskTest, RunsInlineWhileNothingHasToBeAwaited) {
    TaskSource<int> source;
    source.Succeed(1);
    auto sum = Add(Add(source.Task(), 2), 3);
    EXPECT_TRUE(sum.IsDone());
    EXPECT_EQ(sum.Result(), 6);
}

TEST_F(TaskTest, GoesOnTheMomentTheResultIsThere) {
    TaskSource<int> source;
    auto sum = Add(source.Task(), 2);
    EXPECT_FALSE(sum.IsDone());
    source.Succeed(5);
    EXPECT_EQ(sum.Result(), 7);
    source.Succeed(100);  // too late to change anything
    EXPECT_EQ(source.Task().Result(), 5);
}

struct Guard {
    explicit Guard(std::vector<std::string>& steps) : steps(steps) {}
    ~Guard() { steps.push_back("guard ends"); }
    std::vector<std::string>& steps;
};

Task<> HoldGuard(std::vector<std::string>& steps, Task<int> wait) {
    Guard guard(steps);
    co_await wait;
}

TEST_F(TaskTest, EndsAfterWhatItHeld) {
    TaskSource<int> source;
    auto task = HoldGuard(steps, source.Task());
    task.WhenDone([&] { steps.push_back("goes on"); });
    source.Succeed();
    EXPECT_THAT(steps, ElementsAre("guard ends", "goes on"));
}

TEST_F(TaskTest, ErrorsReachTheAwaiterThroughEveryTask) {
    TaskSource<int> source;
    auto sum = Add(Add(source.Task(), 2), 3);
    source.Fail(std::make_exception_ptr(std::runtime_error("no number")));
    EXPECT_EQ(OutcomeOf(sum), "no number");
    EXPECT_TRUE(sum.HasFailed());
}

TEST_F(TaskTest, ADetachedTaskLogsItsErrorUnlessItWasCancelled) {
    TaskSource<int> broken, cancelled;
    Add(broken.Task(), 1).Detach();
    Add(cancelled.Task(), 1).Detach();
    cancelled.Cancel();
    EXPECT_EQ(log.Count(LogLevel::Error), 0u);
    broken.Fail(std::make_exception_ptr(std::runtime_error("broken")));
    EXPECT_TRUE(log.Has(LogLevel::Error, "Error in a detached task: broken"));
}

TEST_F(TaskTest, IsCancelledWhenNobodyOwesTheResultAnyMore) {
    auto source = std::make_unique<TaskSource<int>>();
    auto sum = Add(source->Task(), 2);
    source.reset();
    EXPECT_EQ(OutcomeOf(sum), "The operation was cancelled.");
}

TEST_F(TaskTest, AResultOnItsWayIsNotOvertakenByTheEndOfItsSource) {
    auto source = std::make_unique<TaskSource<int>>();
    auto task = source->Task();
    thread.RunInBackground([&source] { source->Succeed(4); });
    thread.WaitForBackground();
    source.reset();
    EXPECT_EQ(OutcomeOf(task), "waiting");
    thread.Run();
    EXPECT_EQ(task.Result(), 4);
}

TEST_F(TaskTest, BackgroundWorkAndItsErrorsComeBack) {
    auto sum = Add(InBackground([] { return 20; }), 1);
    auto broken = InBackground([] { throw std::runtime_error("disk full"); });
    thread.WaitForBackground();
    EXPECT_EQ(OutcomeOf(sum), "waiting");
    thread.Run();
    EXPECT_EQ(sum.Result(), 21);
    EXPECT_EQ(OutcomeOf(broken), "disk full");
    EXPECT_EQ(log.Count(LogLevel::Error), 0u);
}

TEST_F(TaskTest, DelaysEndInTimeOrWhenCancelled) {
    CancellationSource cancel;
    auto short_ = Delay(1, cancel.Token());
    auto long_ = Delay(3, cancel.Token());
    Advance(1s);
    EXPECT_EQ(OutcomeOf(short_), "done");
    EXPECT_EQ(OutcomeOf(long_), "waiting");
    cancel.Cancel();
    EXPECT_EQ(OutcomeOf(long_), "The operation was cancelled.");
    EXPECT_EQ(OutcomeOf(Delay(1, cancel.Token())), "The operation was cancelled.");
    EXPECT_EQ(OutcomeOf(short_), "done");
}

TEST_F(TaskTest, ATimeoutLeavesTheOperationAlone) {
    TaskSource<int> slow, fast;
    auto limitedSlow = WithTimeout(slow.Task(), 2);
    auto limitedFast = WithTimeout(fast.Task(), 2);
    fast.Succeed(1);
    Advance(2s);
    EXPECT_EQ(limitedFast.Result(), 1);
    EXPECT_EQ(OutcomeOf(limitedSlow), "The operation has timed out.");
    EXPECT_EQ(OutcomeOf(slow.Task()), "waiting");
    slow.Succeed(2);
    EXPECT_EQ(OutcomeOf(limitedSlow), "The operation has timed out.");
}

TEST_F(TaskTest, TheFirstOfManyWinsWhateverItsOutcome) {
    std::vector<TaskSource<int>> sources(3);
    std::vector<Task<int>> tasks;
    for (auto& source : sources) tasks.push_back(source.Task());
    auto first = WhenAny(tasks);
    sources[1].Fail(std::make_exception_ptr(std::runtime_error("broken")));
    sources[0].Succeed(1);
    EXPECT_EQ(first.Result(), 1u);
}

TEST_F(TaskTest, CancellingFromAnotherThreadReachesEveryListenerOnce) {
    CancellationSource cancel;
    std::atomic<int> calls{0};
    thread.RunInBackground([&] { cancel.Cancel(); });
    for (int i = 0; i < 1000; ++i) cancel.Token().WhenCancelled([&] { ++calls; });
    thread.WaitForBackground();
    EXPECT_EQ(calls, 1000);
    EXPECT_THROW(cancel.Token().ThrowIfCancelled(), TaskCancelled);
}

TEST_F(TaskTest, CancellingReachesThoseBehindOneWhoThrows) {
    LogCapture log;
    CancellationSource cancel;
    auto isTold = false;
    cancel.Token().WhenCancelled([] { throw std::runtime_error("broken"); });
    cancel.Token().WhenCancelled([&] { isTold = true; });
    cancel.Cancel();
    EXPECT_TRUE(isTold);
    EXPECT_EQ(log.Count(LogLevel::Error), 1u);
}

Task<> PollForEver(int& polls) {
    while (true) {
        try {
            co_await Delay(1);
        } catch (const TaskCancelled&) {
        }
        ++polls;
    }
}

TEST(MainThreadTest, EndsThoughATaskIgnoresThatItWasCancelled) {
    LogCapture log;
    ManualTime time;
    static int polls = 0;
    {
        MainThread thread(time);
        PollForEver(polls).Detach();
    }
    EXPECT_GT(polls, 0);
    EXPECT_EQ(log.Count(LogLevel::Error), 1u);
}

}  // namespace
}  // namespace platform
