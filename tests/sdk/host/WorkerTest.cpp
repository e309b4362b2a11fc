#include <gmock/gmock.h>

#include "platform/core/EngineLog.h"
#include "sdk/core/Core.h"
#include "sdk/host/BehaviourHostService.h"
#include "sdk/host/Worker.h"
#include "tests/support/TestApp.h"

using namespace Veltrane;
using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

/// Shows or hides something; ends when the test says so.
class Request : public Work::Task {
public:
    Request(std::vector<std::string>& told, std::string name, bool shows = true)
        : name(std::move(name)), shows(shows), told(told) {}

    bool IsValidTask() const override { return isValid; }
    void Execute() override {
        Task::Execute();
        told.push_back(name);
        if (throws) throw std::runtime_error("It broke.");
        if (endsAtOnce) Success();
    }
    bool WouldCancel(const Task& earlier) const override {
        auto& other = static_cast<const Request&>(earlier);
        return other.name == name && other.shows && !shows;
    }
    bool IsTheSameAs(const Task& other) const override {
        auto& request = static_cast<const Request&>(other);
        return request.name == name && request.shows == shows;
    }
    bool MustRun() const override { return mustRun; }

    std::string name;
    bool shows;
    bool isValid = true, mustRun = false, throws = false, endsAtOnce = false;

private:
    std::vector<std::string>& told;
};

class WorkerTest : public testing::Test {
protected:
    WorkerTest() {
        Resources::Current().Provide("Core/config",
                                     R"({"servicesFacade":{"initializeCoreAutomatically":false}})");
        Core::Reset();
        host->InitializeService();
        Core::BehaviourHost.Set(std::shared_ptr<Host::IBehaviourHostService>(host));
    }
    ~WorkerTest() override {
        Core::BehaviourHost.Set(nullptr);
        Core::Reset();
    }

    std::shared_ptr<Request> Register(std::string name, bool shows = true) {
        auto request = std::make_shared<Request>(told, std::move(name), shows);
        worker.RegisterTask(request);
        return request;
    }
    void Frame() { app.Advance(20ms); }

    TestApp app;
    LogCapture log;
    std::shared_ptr<Host::BehaviourHostService> host = std::make_shared<Host::BehaviourHostService>();
    std::vector<std::string> told;
    Work::Worker<Request> worker;
};

TEST_F(WorkerTest, RunsOneAfterTheOther) {
    auto first = Register("A");
    auto second = Register("B");
    EXPECT_THAT(told, ElementsAre("A"));
    EXPECT_EQ(worker.CurrentTask(), first);
    Frame();
    EXPECT_EQ(second->CurrentState(), Work::State::Idle);
    first->Success();
    Frame();
    EXPECT_THAT(told, ElementsAre("A", "B"));
    second->Fail();
    Frame();
    EXPECT_EQ(worker.CurrentTask(), nullptr);
    Register("C");
    EXPECT_THAT(told, ElementsAre("A", "B", "C"));
}

TEST_F(WorkerTest, LeavesOutWhatALaterTaskUndoes) {
    worker.Lock();
    Register("A");
    Register("B");
    Register("B", false);
    Register("A", false);
    worker.Unlock();
    EXPECT_THAT(told, IsEmpty());
    EXPECT_THAT(worker.Tasks(), IsEmpty());
    Register("C");  // the worker still accepts tasks
    EXPECT_EQ(told.back(), "C");
}

TEST_F(WorkerTest, LeavesOutDetours) {
    worker.Lock();
    Register("A");
    Register("B");
    auto last = Register("A");
    worker.Unlock();
    EXPECT_THAT(told, ElementsAre("A"));
    EXPECT_EQ(worker.CurrentTask(), last);
}

TEST_F(WorkerTest, NeverLeavesOutWhatMustRun) {
    worker.Lock();
    Register("A");
    Register("B")->mustRun = true;
    Register("A");
    worker.Unlock();
    EXPECT_EQ(worker.Tasks().size(), 2u);
    worker.ClearTasks();
    Register("B")->mustRun = true;
    Register("B", false);
    worker.CurrentTask()->Success();
    Frame();
    EXPECT_THAT(told, ElementsAre("A", "B"));
}

TEST_F(WorkerTest, RefusesWhatIsRunningOrWaitingAlready) {
    auto running = Register("A");
    EXPECT_FALSE(worker.RegisterTask(std::make_shared<Request>(told, "A")));
    auto waiting = Register("B");
    EXPECT_FALSE(worker.RegisterTask(waiting));
    EXPECT_TRUE(log.Has(LogLevel::Error, "Task already registered!"));
    EXPECT_TRUE(worker.RegisterTask(std::make_shared<Request>(told, "A")));
    worker.ClearTasks();
    running->Success();
    EXPECT_TRUE(worker.RegisterTask(std::make_shared<Request>(told, "A")))
        << "what has ended is not repeated";
}

TEST_F(WorkerTest, TakesWhatARestartHasInterruptedAgain) {
    Register("A");
    host->DeinitializeService();
    host->InitializeService();
    EXPECT_TRUE(worker.RegisterTask(std::make_shared<Request>(told, "A")));
    EXPECT_THAT(told, ElementsAre("A", "A"));
}

TEST_F(WorkerTest, WaitsUntilEveryLockIsGone) {
    worker.Lock();
    worker.Lock();
    Register("A");
    worker.Unlock();
    Frame();
    EXPECT_THAT(told, IsEmpty());
    worker.Unlock();
    EXPECT_THAT(told, ElementsAre("A"));
}

TEST_F(WorkerTest, ALockDuringATaskHoldsTheNextOne) {
    auto first = Register("A");
    Register("B");
    worker.Lock();
    first->Success();
    Frame();
    Frame();
    EXPECT_THAT(told, ElementsAre("A"));
    worker.Unlock();
    Frame();
    EXPECT_THAT(told, ElementsAre("A", "B"));
}

TEST_F(WorkerTest, WhatIsNoLongerValidIsAborted) {
    worker.Lock();
    auto stale = Register("A");
    stale->isValid = false;
    Register("B");
    worker.Unlock();
    EXPECT_EQ(stale->CurrentState(), Work::State::Aborted);
    EXPECT_THAT(told, ElementsAre("B"));
}

TEST_F(WorkerTest, ATaskThatThrowsHasFailed) {
    worker.Lock();
    auto broken = Register("A");
    broken->throws = true;
    Register("B");
    worker.Unlock();
    EXPECT_EQ(broken->CurrentState(), Work::State::Failed);
    EXPECT_THAT(told, ElementsAre("A", "B"));
    EXPECT_EQ(log.Count(LogLevel::Error), 1u);
}

}  // namespace
