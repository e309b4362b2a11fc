#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <thread>

#include "platform/core/EngineLog.h"
#include "sdk/util/ThreadUtility.h"
#include "tests/support/TestApp.h"

using namespace Veltrane;
using namespace std::chrono_literals;
using Utility::ThreadUtility;

namespace {

class ThreadUtilityTest : public testing::Test {
protected:
    ThreadUtilityTest() { ThreadUtility::Reset(); }
    ~ThreadUtilityTest() override { ThreadUtility::Reset(); }

    TestApp app;
    LogCapture log;
    std::string order;
};

constexpr const char* DispatcherWarning =
    "The main thread dispatcher method was never called. Make sure that the method "
    "ThreadUtility.InvokeAwaitingCallbacks is invoked, or that BehaviourHost service is installed for "
    "Torvid.";

TEST_F(ThreadUtilityTest, RunsAtOnceOnTheMainThreadOnceThatIsKnown) {
    ThreadUtility::ExecuteOnMainThread([this] { order += "early "; });
    EXPECT_EQ(order, "");
    ThreadUtility::SetMainThreadId();
    ThreadUtility::ExecuteOnMainThread([this] { order += "now "; });
    ThreadUtility::ExecuteOnMainThread(nullptr);
    EXPECT_EQ(order, "now ");
    EXPECT_TRUE(log.Has(LogLevel::Warning, DispatcherWarning));
    ThreadUtility::InvokeAwaitingCallbacks();
    EXPECT_EQ(order, "now early ");
    log.Clear();
    ThreadUtility::ExecuteOnMainThread([this] { order += "later"; });
    EXPECT_EQ(log.Count(LogLevel::Warning), 0u);
}

TEST_F(ThreadUtilityTest, RunsWhatEveryThreadQueuedOnceAndInItsOrder) {
    ThreadUtility::SetMainThreadId();
    constexpr int Calls = 2000;
    std::vector<int> seen[3];
    std::vector<std::thread> threads;
    for (auto& own : seen) {
        threads.emplace_back([&own] {
            for (int i = 0; i < Calls; ++i)
                ThreadUtility::ExecuteOnMainThread([&own, i] { own.push_back(i); });
        });
    }
    while (std::min({seen[0].size(), seen[1].size(), seen[2].size()}) < Calls) {
        ThreadUtility::InvokeAwaitingCallbacks();
    }
    for (auto& thread : threads) thread.join();
    for (auto& own : seen) {
        EXPECT_EQ(own.size(), Calls);
        EXPECT_TRUE(std::is_sorted(own.begin(), own.end()));
    }
}

TEST_F(ThreadUtilityTest, WhatACallbackQueuesWaitsForTheNextDrain) {
    auto queue = [&](auto call) { std::thread([call] { ThreadUtility::ExecuteOnMainThread(call); }).join(); };
    queue([&, queue] {
        order += "first ";
        queue([&] { order += "second"; });
    });
    ThreadUtility::InvokeAwaitingCallbacks();
    EXPECT_EQ(order, "first ");
    ThreadUtility::InvokeAwaitingCallbacks();
    EXPECT_EQ(order, "first second");
}

TEST_F(ThreadUtilityTest, AFailingCallbackTakesNoOtherWithIt) {
    ThreadUtility::ExecuteOnMainThread([] { throw ArgumentError("first"); });
    ThreadUtility::ExecuteOnMainThread([this] { order += "ran"; });
    ThreadUtility::ExecuteOnMainThread([] { throw ArgumentError("second"); });
    EXPECT_THROW(ThreadUtility::InvokeAwaitingCallbacks(), ArgumentError);
    EXPECT_EQ(order, "ran");
    EXPECT_TRUE(log.Has(LogLevel::Error, "Another awaiting callback has failed: second"));
}

TEST_F(ThreadUtilityTest, TellsHowAMethodEndedInItsThread) {
    auto caller = std::this_thread::get_id();
    ThreadUtility::RunMethodInThread(
        "Pack", [&] { EXPECT_NE(std::this_thread::get_id(), caller); }, [this] { order += "packed"; })
        .wait();
    EXPECT_EQ(order, "packed");
    ThreadUtility::RunMethodInThread("Fail", [] { throw ArgumentError("no"); }).wait();
    ThreadUtility::RunMethodInThread("None", nullptr, [this] { order += "never"; }).wait();

    EXPECT_THAT(log.Texts(LogLevel::Info),
                testing::ElementsAre("[Thread / Pack] Started", "[Thread / Pack] Result: Success",
                                     "[Thread / Fail] Started", "[Thread / Fail] Result: Unexpected error"));
    EXPECT_THAT(log.Texts(LogLevel::Error),
                testing::ElementsAre("Exception while executing thread:\nno",
                                     "Target method passed to the thread is null"));
    EXPECT_EQ(order, "packed");
}

TEST_F(ThreadUtilityTest, AwaitsAnOperationBegunInAThread) {
    TaskSource<> source;
    auto ended = ThreadUtility::RunMethodInThreadAsync("Ask", [task = source.Task()] { return task; });
    MainThread::Current().WaitForBackground();
    app.Advance(20ms);
    EXPECT_FALSE(log.Has(LogLevel::Info, "[Thread / Ask] Result: Async task cancelled."));
    source.Cancel();
    ended.wait();
    EXPECT_TRUE(log.Has(LogLevel::Info, "[Thread / Ask] Result: Async task cancelled."));
}

}  // namespace
