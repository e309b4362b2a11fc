/*
 * Checks coroutines that run in steps, each sleeping at a co_yield until its wait is over. A
 * routine does nothing until the runner starts it for an owner; it then runs to its first wait,
 * and the runner resumes it in later frames. The routines write into the shared steps, and Frame()
 * empties these, plays one frame and returns what was written. Many tests compare that list as a
 * whole, so they check the order too.
 */
#include <gmock/gmock.h>

#include "platform/core/Routine.h"

namespace platform {
namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;

class RoutineTest : public testing::Test {
protected:
    using Steps = std::vector<std::string>;

    void Start(const Routine& routine) { EXPECT_TRUE(runner.Start(owner, routine)); }
    /// What happened in one frame of the given length.
    Steps Frame(Ticks length = 100ms) {
        steps.clear();
        time.Advance(length);
        // The clock has to begin its frame before the runner looks for waits that are over, and
        // the end of the frame comes last.
        clock.BeginFrame();
        thread.Run();
        runner.ResumeFrame();
        runner.ResumeEndOfFrame();
        return steps;
    }

    LogCapture log;
    ManualTime time;
    MainThread thread{time};
    Clock clock{time};
    RoutineRunner runner{clock};
    Steps steps;
    // Declared after the steps and thus destroyed before them: its end cleans up routines that
    // still wait, and they write into the steps.
    RoutineOwner owner;
};

// A local of a coroutine, so it tells when the coroutine's frame is destroyed, whether it ran to
// its end or was dropped halfway.
struct Farewell {
    std::vector<std::string>& steps;
    ~Farewell() { steps.push_back("cleaned up"); }
};

// Writes its name, then the name and a count after each wait: "r", "r1", "r2". The name is taken
// by value because the coroutine outlives the call that made it; the steps have to outlive the
// coroutine.
template <class... Waits>
Routine Say(std::vector<std::string>& steps, std::string name, Waits... waits) {
    Farewell farewell{steps};
    steps.push_back(name);
    int count = 0;
    ((co_yield waits, steps.push_back(name + std::to_string(++count))), ...);
}

Routine SayOnce(std::vector<std::string>& steps, std::string name, float seconds) {
    co_yield Seconds(seconds);
    steps.push_back(name);
}

TEST_F(RoutineTest, RunsToItsFirstWaitAndSleepsThroughTheFrame) {
    auto routine = Say(steps, "r", NextFrame(), EndOfFrame(), NextFrame());
    EXPECT_THAT(steps, ElementsAre());
    Start(routine);
    EXPECT_THAT(steps, ElementsAre("r"));
    // Starting fails while it runs and, as below, once it is finished.
    EXPECT_FALSE(runner.Start(owner, routine));
    // One frame ends both waits: the first when the frame is resumed, the second at the end of the
    // same frame.
    EXPECT_THAT(Frame(), ElementsAre("r1", "r2"));
    EXPECT_TRUE(routine.IsRunning());
    EXPECT_THAT(Frame(), ElementsAre("r3", "cleaned up"));
    EXPECT_TRUE(routine.IsFinished());
    EXPECT_FALSE(runner.Start(owner, routine));
}

TEST_F(RoutineTest, EqualWaitsEndInTheOrderInWhichTheyBegan) {
    for (auto name : {"a", "b", "c", "d", "e"}) Start(SayOnce(steps, name, 0.3f));
    Start(SayOnce(steps, "sooner", 0.25f));
    Start(SayOnce(steps, "now", 0));
    EXPECT_THAT(Frame(), ElementsAre("now"));
    Frame();
    // The clock is at 350 ms now, past both 250 and 300. The earlier end comes first, though that
    // routine was started after the five.
    EXPECT_THAT(Frame(150ms), ElementsAre("sooner", "a", "b", "c", "d", "e"));
}

TEST_F(RoutineTest, ScaledWaitsStandStillWithTheClock) {
    clock.SetScale(0);
    Start(Say(steps, "scaled", Seconds(0.2f)));
    Start(Say(steps, "real", RealSeconds(0.2f)));
    // The scale of 0 holds back the scaled wait through a whole second, while the real one ends.
    EXPECT_THAT(Frame(1s), ElementsAre("real1", "cleaned up"));
    clock.SetScale(1);
    EXPECT_THAT(Frame(200ms), ElementsAre("scaled1", "cleaned up"));
}

TEST_F(RoutineTest, AConditionIsAskedAtOnceAndThenOncePerFrame) {
    int asked = 0;
    bool isOpen = false;
    Until open([&] { return ++asked, isOpen; });
    Start(Say(steps, "a", open));
    Start(Say(steps, "b", open));
    // Each was asked once while it started. The frame below asks both again, which makes 4, and
    // the next one 6.
    EXPECT_EQ(asked, 2);
    Frame();
    EXPECT_EQ(asked, 4);
    isOpen = true;
    EXPECT_THAT(Frame(), ElementsAre("a1", "cleaned up", "b1", "cleaned up"));

    Start(Say(steps, "c", open));
    EXPECT_THAT(Frame(), ElementsAre("c1", "cleaned up"));
    EXPECT_EQ(asked, 7);  // the condition was true at once, so it isn't checked again
}

TEST_F(RoutineTest, AStoppedOneGoesOnWhereItStood) {
    auto routine = Say(steps, "r", Seconds(0.1f), NextFrame());
    Start(routine);
    RoutineRunner::Stop(routine);
    EXPECT_FALSE(routine.IsRunning());
    // The 0.1 seconds pass while it is stopped and must not wake it.
    EXPECT_THAT(Frame(), ElementsAre());
    Start(routine);
    // Starting it again skips the rest of the interrupted wait and runs on at once.
    EXPECT_THAT(steps, ElementsAre("r1"));
    EXPECT_THAT(Frame(), ElementsAre("r2", "cleaned up"));
}

// Takes itself by reference, because the routine is assigned to its variable only after this call
// has returned. That works as the body doesn't run before it is started.
Routine StopItself(std::vector<std::string>& steps, const Routine& self, bool startAgain,
                   RoutineRunner& runner, RoutineOwner& owner) {
    co_yield NextFrame();
    // Stopping doesn't cut it off here: it runs on to the next co_yield and is resumed after that
    // only if it was started again.
    RoutineRunner::Stop(self);
    if (startAgain) runner.Start(owner, self);
    steps.push_back("runs on to its next wait");
    co_yield NextFrame();
    steps.push_back("started again");
}

TEST_F(RoutineTest, StoppingFromInsideIsSafe) {
    Routine stopped, restarted;
    stopped = StopItself(steps, stopped, false, runner, owner);
    restarted = StopItself(steps, restarted, true, runner, owner);
    Start(stopped);
    EXPECT_THAT(Frame(), ElementsAre("runs on to its next wait"));
    EXPECT_THAT(Frame(), ElementsAre());
    Start(restarted);
    Frame();
    EXPECT_THAT(Frame(), ElementsAre("started again"));
}

Routine StopEverything(RoutineOwner& owner) {
    co_yield NextFrame();
    owner.StopAll();
    co_yield NextFrame();
    ADD_FAILURE() << "it was stopped";
}

TEST_F(RoutineTest, AnOwnersEndIsTheEndOfAllItsRoutines) {
    Start(Say(steps, "a", NextFrame()));
    Start(StopEverything(owner));
    Start(Say(steps, "b", NextFrame()));
    // The second clean-up is that of "b", which ends without "b1". The one that stops everything
    // stays at its second wait for good.
    EXPECT_THAT(Frame(), ElementsAre("a1", "cleaned up", "cleaned up"));
    EXPECT_THAT(Frame(), ElementsAre());
    {
        RoutineOwner shortLived;
        // Nothing else holds this routine, so the end of its owner destroys it during its wait.
        runner.Start(shortLived, Say(steps, "c", NextFrame()));
    }
    EXPECT_THAT(steps, ElementsAre("c", "cleaned up"));
    EXPECT_THAT(Frame(), ElementsAre());
}

TEST_F(RoutineTest, DroppingASuspendedOneCleansUp) {
    {
        auto routine = Say(steps, "r", NextFrame());
        Start(routine);
        // Stopping alone doesn't clean up, since the variable still holds the routine and could
        // start it again.
        RoutineRunner::Stop(routine);
        EXPECT_THAT(steps, ElementsAre("r"));
    }
    EXPECT_THAT(steps, ElementsAre("r", "cleaned up"));
    EXPECT_THAT(Frame(), ElementsAre());
}

TEST_F(RoutineTest, WaitsForAnotherRoutineAndForATask) {
    TaskSource<int> source;
    auto inner = SayOnce(steps, "inner", 0.1f);
    Start(inner);
    Start(Say(steps, "r", inner, source.Task(), inner, source.Task()));
    // The inner one ends in this frame, and the one that waits for it goes on in the same frame.
    EXPECT_THAT(Frame(), ElementsAre("inner", "r1"));
    EXPECT_THAT(Frame(), ElementsAre());
    source.Fail(std::make_exception_ptr(std::runtime_error("broken")));
    EXPECT_THAT(steps, ElementsAre("r2"));  // continues immediately, also after a failure
    // By now both the routine and the task have ended, yet waiting for either still takes one
    // frame.
    EXPECT_THAT(Frame(), ElementsAre("r3"));
    EXPECT_THAT(Frame(), ElementsAre("r4", "cleaned up"));
}

Routine Fail(std::vector<std::string>& steps) {
    Farewell farewell{steps};
    co_yield NextFrame();
    throw std::runtime_error("broken");
}

TEST_F(RoutineTest, AnErrorEndsOnlyTheOneThatThrewIt) {
    auto failing = Fail(steps);
    Start(failing);
    Start(Say(steps, "r", failing));
    Start(Say(steps, "asks", Until([]() -> bool { throw std::runtime_error("no answer"); })));
    // The failing one cleans up first, and the one that waited for it goes on as after a normal
    // end. The one whose condition throws keeps waiting.
    EXPECT_THAT(Frame(), ElementsAre("cleaned up", "r1", "cleaned up"));
    EXPECT_TRUE(failing.IsFinished());
    EXPECT_TRUE(log.Has(LogLevel::Error, "Error in a routine: broken"));
    EXPECT_TRUE(log.Has(LogLevel::Error, "Error in a routine: no answer"));
}

TEST_F(RoutineTest, AConditionThatThrowsIsLoggedOnceAndMayComeTrueLater) {
    auto frames = 0;
    // The condition is asked at the start and in each frame, so it throws three times and is true
    // at the fourth, in the third frame. The log must still hold one error.
    Start(Say(steps, "r", Until([&] { return ++frames < 4 ? throw std::runtime_error("not yet") : true; })));
    for (int i = 0; i < 2; ++i) EXPECT_THAT(Frame(), ElementsAre());
    EXPECT_THAT(Frame(), ElementsAre("r1", "cleaned up"));
    EXPECT_EQ(log.Count(LogLevel::Error), 1u);
}

Routine CallNextFrame(std::function<void()> call) {
    co_yield NextFrame();
    call();
}

TEST_F(RoutineTest, WhatBeginsToWaitInAFrameSleepsThroughIt) {
    // These four start while the runner is resuming the frame. Even waits of 0 seconds must not
    // end in it, or a routine that keeps yielding them could hold the frame forever.
    Start(CallNextFrame([this] {
        Start(Say(steps, "seconds", Seconds(0)));
        Start(Say(steps, "real", RealSeconds(0)));
        Start(Say(steps, "frame", NextFrame()));
        Start(Say(steps, "until", Until([] { return true; })));
    }));
    EXPECT_THAT(Frame(), ElementsAre("seconds", "real", "frame", "until"));
    // Each of the four writes its name with a 1 and then its clean-up.
    EXPECT_EQ(Frame().size(), 8u);
}

}  // namespace
}  // namespace platform
