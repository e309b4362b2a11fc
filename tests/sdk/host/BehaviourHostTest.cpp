#include <gtest/gtest.h>
#include <thread>

#include "platform/core/EngineLog.h"
#include "platform/resources/Resources.h"
#include "platform/scene/World.h"
#include "sdk/host/BehaviourHostService.h"
#include "sdk/util/ThreadUtility.h"
#include "tests/support/TestApp.h"

using namespace Veltrane;
using namespace std::chrono_literals;
using Host::BehaviourHostService;
using Utility::ThreadUtility;

namespace {

class BehaviourHostTest : public testing::Test {
protected:
    BehaviourHostTest() {
        host.InitializeService();
        app.Advance(20ms);
        log.Clear();
    }
    void Note(std::string text) { order += text + ' '; }

    /// Ends in its third frame.
    static Routine TakeTwoFrames(std::string& order) {
        order += "begin ";
        co_yield NextFrame();
        co_yield NextFrame();
        order += "end ";
    }

    TestApp app;
    LogCapture log;
    BehaviourHostService host;
    std::string order;
};

constexpr const char* NothingToCancel = "Could not find delegate. Impossible to cancel invokation.";

TEST_F(BehaviourHostTest, RelaysWhatItsObjectIsTold) {
    host.FrameUpdate().Add([this] { Note("frame"); });
    host.LateFrameUpdate().Add([this] { Note("late"); });
    host.ApplicationPause().Add([this](bool paused) { Note(paused ? "pause" : "resume"); });
    host.ApplicationFocus().Add([this](bool focused) { Note(focused ? "focus" : "blur"); });
    host.ApplicationQuit().Add([this] { Note("quit"); });
    host.Disable().Add([this] { Note("disable"); });
    std::thread([this] { ThreadUtility::ExecuteOnMainThread([this] { Note("queued"); }); }).join();
    app.Advance(20ms);
    EXPECT_EQ(order, "frame queued late ");
    order.clear();
    app.NotifyPause(true);
    app.NotifyPause(false);
    app.NotifyFocus(false);
    World::Current().NotifyQuit();
    host.DeinitializeService();
    app.Advance(20ms);
    EXPECT_EQ(order, "pause resume blur quit frame late disable ");
}

TEST_F(BehaviourHostTest, AFailingHandlerHoldsUpNobody) {
    host.FrameUpdate().Add([] { throw ArgumentError("broken"); });
    host.FrameUpdate().Add([this] { Note("frame"); });
    host.ApplicationPause().Add([](bool) { throw ArgumentError("broken"); });
    host.ApplicationPause().Add([this](bool) { Note("pause"); });
    std::thread([this] { ThreadUtility::ExecuteOnMainThread([this] { Note("queued"); }); }).join();
    app.Advance(20ms);
    app.NotifyPause(true);
    EXPECT_EQ(order, "frame queued pause ");
    EXPECT_EQ(log.Count(LogLevel::Error), 2u);
}

TEST_F(BehaviourHostTest, SurvivesSceneLoads) {
    Resources::Current().Provide("scenes/Next", R"({"objects": []})");
    host.FrameUpdate().Add([this] { Note("frame"); });
    ASSERT_TRUE(World::Current().LoadNow("Next"));
    app.Advance(20ms);
    EXPECT_EQ(order, "frame ");
}

TEST_F(BehaviourHostTest, CallsAfterTheTimeHasPassed) {
    struct Case {
        float time;
        int frames;  ///< number of frames of 20 ms until the call
    };
    for (auto [time, frames] : {Case{0, 1}, Case{-1, 1}, Case{0.01f, 1}, Case{0.03f, 2}, Case{0.5f, 25}}) {
        int called = 0;
        host.InvokeAfter([&] { ++called; }, time);
        EXPECT_EQ(called, 0);
        for (int frame = 1; frame <= frames + 2; ++frame) {
            app.Advance(20ms);
            EXPECT_EQ(called, frame >= frames ? 1 : 0) << time << " s, frame " << frame;
        }
    }
}

TEST_F(BehaviourHostTest, GameTimeCanStandStill) {
    Clock::Current().SetScale(0);
    app.Advance(20ms);
    host.InvokeAfter([this] { Note("game"); }, 1);
    host.InvokeAfterRealtime([this] { Note("real"); }, 1);
    host.InvokeAfter([this] { Note("zero"); }, 0);
    app.Advance(2s);
    EXPECT_EQ(order, "zero real ");
    Clock::Current().SetScale(1);
    app.Advance(2s);
    EXPECT_EQ(order, "zero real game ");
}

TEST_F(BehaviourHostTest, CancelsTheLatestOfEqualCalls) {
    struct Target {
        void Call() { ++calls; }
        int calls = 0;
    } target;
    Action<> call(&target, &Target::Call);
    host.InvokeAfter(call, 0.2f);
    host.InvokeAfter(call, 0.4f);
    host.CancelInvokeAfter(Action<>(&target, &Target::Call));
    app.Advance(1s);
    EXPECT_EQ(target.calls, 1);

    host.InvokeAfter(call, 0.2f);
    host.InvokeAfter(call, 0.4f);
    app.Advance(300ms);
    EXPECT_EQ(log.Count(LogLevel::Warning), 0u);
    host.CancelInvokeAfter(call);
    EXPECT_TRUE(log.Has(LogLevel::Warning, NothingToCancel));
    app.Advance(1s);
    EXPECT_EQ(target.calls, 3);
}

TEST_F(BehaviourHostTest, CallsBackWithTheRoutineThatEnded) {
    auto routine = TakeTwoFrames(order);
    host.StartRoutine(routine, [&](const Routine& ended) {
        EXPECT_EQ(ended, routine);
        Note("callback");
    });
    EXPECT_EQ(order, "begin ");
    app.Advance(60ms);
    EXPECT_EQ(order, "begin end callback ");
}

TEST_F(BehaviourHostTest, AStoppedRoutineDoesNotCallBack) {
    auto routine = TakeTwoFrames(order);
    host.StartRoutine(routine, [this](const Routine&) { Note("callback"); });
    host.StopRoutine(routine);
    app.Advance(100ms);
    EXPECT_EQ(order, "begin ");
}

TEST_F(BehaviourHostTest, DoesNothingWithoutItsObject) {
    BehaviourHostService other;
    EXPECT_THROW(other.FrameUpdate(), NotSupportedError);
    EXPECT_FALSE(other.StartRoutine(TakeTwoFrames(order)));
    EXPECT_FALSE(other.StartRoutine(TakeTwoFrames(order), nullptr));
    Action<> call([this] { Note("never"); });
    other.InvokeAfter(call, 0);
    app.Advance(100ms);
    EXPECT_EQ(order, "");
    other.CancelInvokeAfter(call);
    EXPECT_EQ(log.Count(LogLevel::Warning), 0u);

    host.DeinitializeService();
    app.Advance(20ms);
    EXPECT_FALSE(host.StartRoutine(TakeTwoFrames(order)));
    host.InitializeService();
    EXPECT_TRUE(host.StartRoutine(TakeTwoFrames(order)));
}

}  // namespace
