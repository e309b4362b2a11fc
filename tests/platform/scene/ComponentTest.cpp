#include "platform/scene/Component.h"
#include "tests/platform/scene/SceneTest.h"
#include "tests/platform/scene/Witness.h"

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace platform {
namespace {

/// A component whose callbacks run functions of the test.
class Actor : public Component {
public:
    static void Describe(TypeBuilder<Actor>& type) { type.Method("Ring", &Actor::Ring); }
    void OnCreate() override {
        if (create) create();
    }
    void OnStart() override {
        if (start) start();
    }
    void OnFrame() override {
        if (frame) frame();
    }
    void OnDisable() override {
        if (disable) disable();
    }
    void OnDestroy() override {
        if (destroy) destroy();
    }
    void Ring() { ++rings; }

    std::function<void()> create, start, frame, disable, destroy;
    int rings = 0;
};

class ComponentTest : public SceneTest {
protected:
    void SetUp() override { Witness::Taken(); }
    Actor* NewActor(std::string name = "Actor") { return world.Create(std::move(name))->Add<Actor>(); }
};

TEST_F(ComponentTest, GoesThroughItsLifeInOrder) {
    auto object = world.CreateInactive("A");
    auto witness = object->Add<Witness>();
    EXPECT_THAT(Witness::Taken(), IsEmpty());
    object->SetActive(true);
    EXPECT_THAT(Witness::Taken(), ElementsAre("A create", "A enable"));
    AdvanceFrames(1);
    EXPECT_THAT(Witness::Taken(), ElementsAre("A start", "A step", "A frame", "A late"));
    witness->SetEnabled(false);
    AdvanceFrames(1);
    world.NotifyPause(true);
    EXPECT_THAT(Witness::Taken(), ElementsAre("A disable"));
    witness->SetEnabled(true);
    AdvanceFrames(1);
    world.NotifyPause(false);
    EXPECT_THAT(Witness::Taken(), ElementsAre("A enable", "A step", "A frame", "A late", "A resume"));
    object->Destroy();
    EXPECT_TRUE(Ref(witness));
    AdvanceFrames(1);
    EXPECT_THAT(Witness::Taken(), ElementsAre("A step", "A frame", "A late", "A disable", "A destroy"));
}

TEST_F(ComponentTest, IsCreatedWithItsFirstActivityEvenWhenDisabled) {
    auto object = world.CreateInactive("A");
    object->Add<Witness>()->SetEnabled(false);
    object->SetActive(true);
    object->SetActive(false);
    object->SetActive(true);
    EXPECT_THAT(Witness::Taken(), ElementsAre("A create"));
    auto never = world.CreateInactive("B");
    never->Add<Witness>();
    never->DestroyNow();
    EXPECT_THAT(Witness::Taken(), IsEmpty());
}

TEST_F(ComponentTest, ActivityComesDownFromAbove) {
    auto above = world.Create("Above");
    above->Add<Witness>();
    auto below = world.Create("Below", above);
    below->Add<Witness>();
    Witness::Taken();
    above->SetActive(false);
    EXPECT_TRUE(below->IsActiveSelf());
    EXPECT_FALSE(below->IsActive());
    EXPECT_THAT(Witness::Taken(), ElementsAre("Above disable", "Below disable"));
    below->SetParent(nullptr);
    EXPECT_THAT(Witness::Taken(), ElementsAre("Below enable"));
}

TEST_F(ComponentTest, WhatIsSwitchedOffDuringCreationIsNotCreated) {
    auto above = world.CreateInactive("Above");
    auto actor = above->Add<Actor>();
    auto below = world.Create("Below", above);
    below->Add<Witness>();
    actor->create = [&] {
        EXPECT_TRUE(below->IsActive());
        below->SetActive(false);
        actor->SetEnabled(false);
        actor->SetEnabled(true);
    };
    above->SetActive(true);
    EXPECT_THAT(Witness::Taken(), IsEmpty());
    EXPECT_TRUE(actor->IsActive());
}

TEST_F(ComponentTest, AnExceptionStopsNobodyElse) {
    LogCapture log;
    auto actor = NewActor("Broken");
    actor->frame = [] { throw std::runtime_error("no fuel"); };
    world.Create("A")->Add<Witness>();
    Witness::Taken();
    AdvanceFrames(1);
    EXPECT_THAT(Witness::Taken(), ElementsAre("A start", "A step", "A frame", "A late"));
    ASSERT_EQ(log.Count(LogLevel::Error), 1u);
    auto entry = log.Entries()[0];
    EXPECT_EQ(entry.context.Get(), actor);
    EXPECT_THAT(entry.text, AllOf(HasSubstr("OnFrame"), HasSubstr("'Broken'"), HasSubstr("no fuel")));
}

TEST_F(ComponentTest, OneAddedWithinAFrameStartsInTheNextOne) {
    auto actor = NewActor();
    actor->frame = [&] {
        world.Create("New")->Add<Witness>();
        actor->frame = nullptr;
    };
    AdvanceFrames(1);
    EXPECT_THAT(Witness::Taken(), ElementsAre("New create", "New enable"));
    AdvanceFrames(1);
    EXPECT_THAT(Witness::Taken(), ElementsAre("New start", "New step", "New frame", "New late"));
}

TEST_F(ComponentTest, OneThatAStartSwitchesOffAndOnStartsOnce) {
    int starts = 0, frames = 0;
    auto actor = NewActor();
    actor->start = [&] {
        ++starts;
        actor->SetEnabled(false);
        actor->SetEnabled(true);
    };
    actor->frame = [&] { ++frames; };
    AdvanceFrames(2);
    EXPECT_EQ(starts, 1);
    EXPECT_EQ(frames, 2);
}

// Destruction

TEST_F(ComponentTest, CanDestroyItselfAndOthersFromItsOwnCallbacks) {
    auto actor = NewActor();
    auto& owner = actor->Owner();
    Ref<SceneObject> victim = world.Create("Victim", &owner);
    victim->Add<Witness>();
    auto next = NewActor("Next");
    bool isNextCalled = false;
    next->frame = [&] { isNextCalled = true; };
    actor->destroy = [&] { actor->Owner().DestroyNow(); };
    actor->frame = [&] {
        next->DestroyNow();
        owner.DestroyNow();
        EXPECT_TRUE(actor->IsDestroyed());
        EXPECT_FALSE(victim);
        actor->rings = 7;  // the memory is valid until the callback has ended
    };
    Ref<Actor> held = actor;
    AdvanceFrames(1);
    EXPECT_FALSE(isNextCalled);
    EXPECT_FALSE(held);
    EXPECT_EQ(held.Held()->rings, 7);
    EXPECT_EQ(held->Owner().Name(), "Actor");
}

TEST_F(ComponentTest, DestroyingWhatIsAboveFromALastCallbackIsSafe) {
    auto above = world.Create("Above");
    above->Add<Witness>();
    auto below = world.Create("Below", above);
    auto actor = below->Add<Actor>();
    actor->disable = [&] { above->DestroyNow(); };
    below->DestroyNow();
    EXPECT_TRUE(above->IsDestroyed());
    EXPECT_TRUE(below->IsDestroyed());
    EXPECT_THAT(Witness::Taken(),
                ElementsAre("Above create", "Above enable", "Above disable", "Above destroy"));
}

TEST_F(ComponentTest, IsDestroyedAfterADelayOfScaledTime) {
    Ref<Actor> actor = NewActor();
    actor->DestroyAfter(0.1f);
    clock.SetScale(0);
    AdvanceFrames(10);
    EXPECT_TRUE(actor);
    clock.SetScale(1);
    AdvanceFrames(4);
    EXPECT_TRUE(actor);
    AdvanceFrames(1);
    EXPECT_FALSE(actor);
    EXPECT_TRUE(world.FindByName("Actor"));
}

// Routines

Routine CountFrames(int& count) {
    while (true) {
        ++count;
        co_yield NextFrame();
    }
}

TEST_F(ComponentTest, RoutineEndsWithItsObjectsActivityButNotWithItsOwnEnabling) {
    int count = 0;
    auto actor = NewActor();
    auto routine = actor->StartRoutine(CountFrames(count));
    EXPECT_EQ(count, 1);
    actor->SetEnabled(false);
    AdvanceFrames(2);
    EXPECT_EQ(count, 3);
    actor->Owner().SetActive(false);
    EXPECT_FALSE(routine.IsRunning());
    actor->Owner().SetActive(true);
    AdvanceFrames(2);
    EXPECT_EQ(count, 3);
}

TEST_F(ComponentTest, RoutineIsRefusedOnAnInactiveObject) {
    LogCapture log;
    int count = 0;
    auto actor = NewActor();
    actor->Owner().SetActive(false);
    EXPECT_FALSE(actor->StartRoutine(CountFrames(count)).IsRunning());
    EXPECT_EQ(count, 0);
    EXPECT_EQ(log.Count(LogLevel::Error), 1u);
}

TEST_F(ComponentTest, RoutineStartedByAFrameCallbackSleepsThroughThatFrame) {
    int count = 0;
    auto actor = NewActor();
    actor->frame = [&] {
        actor->StartRoutine(CountFrames(count));
        actor->frame = nullptr;
    };
    AdvanceFrames(1);
    EXPECT_EQ(count, 1);
    AdvanceFrames(1);
    EXPECT_EQ(count, 2);
}

// Delayed calls

TEST_F(ComponentTest, DelayedCallSurvivesDisablingAndDeactivation) {
    auto actor = NewActor();
    actor->CallLater("Ring", 0.1f);
    actor->SetEnabled(false);
    actor->Owner().SetActive(false);
    AdvanceFrames(4);
    EXPECT_EQ(actor->rings, 0);
    EXPECT_TRUE(actor->HasPendingCall("Ring"));
    AdvanceFrames(1);
    EXPECT_EQ(actor->rings, 1);
    EXPECT_FALSE(actor->HasPendingCall("Ring"));
}

TEST_F(ComponentTest, DelayedCallRepeatsUntilItIsCancelled) {
    auto actor = NewActor();
    actor->CallLater("Ring", 0, 0.04f);
    EXPECT_EQ(actor->rings, 0);
    AdvanceFrames(1);
    EXPECT_EQ(actor->rings, 1);
    AdvanceFrames(8);
    EXPECT_EQ(actor->rings, 5);
    actor->CancelCalls("Ring");
    AdvanceFrames(10);
    EXPECT_EQ(actor->rings, 5);
}

TEST_F(ComponentTest, DelayedCallOfADestroyedComponentComesToNothing) {
    Ref<Actor> actor = NewActor();
    actor->CallLater("Ring", 0.02f);
    actor->DestroyNow();
    AdvanceFrames(3);
    EXPECT_EQ(actor.Held()->rings, 0);
}

TEST_F(ComponentTest, DelayedCallOfAnUnknownMethodIsALoggedError) {
    LogCapture log;
    NewActor()->CallLater("Sing", 1);
    EXPECT_EQ(log.Count(LogLevel::Error), 1u);
}

}  // namespace
}  // namespace platform
