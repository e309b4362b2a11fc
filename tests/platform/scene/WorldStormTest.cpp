#include <random>

#include "tests/platform/scene/SceneTest.h"

// Callbacks change the scene at random: their own object and others, at every stage of the objects' lives.

namespace platform {
namespace {

class Storm;

/// Checks that its callbacks come in the right order, and makes a random change in each of them.
class Actor : public Component {
public:
    static void Describe(TypeBuilder<Actor>& type) {
        type.Field("friend", &Actor::companion).Method("Call", &Actor::Call);
    }
    ~Actor() override { EXPECT_FALSE(isEnabled); }

    void OnCreate() override { Enter(!std::exchange(isCreated, true)); }
    void OnEnable() override { Enter(isCreated && !std::exchange(isEnabled, true)); }
    void OnStart() override { Enter(isEnabled && !std::exchange(isStarted, true)); }
    void OnStep() override { Enter(isEnabled && isStarted && IsActive()); }
    void OnFrame() override { Enter(isEnabled && isStarted && IsActive()); }
    void OnLateFrame() override { Enter(isEnabled && isStarted && IsActive()); }
    void OnDisable() override { Enter(std::exchange(isEnabled, false)); }
    void OnDestroy() override { Enter(isCreated && !isEnabled && !std::exchange(isGone, true)); }
    void OnMoved(SceneObject&, Movement) override { Enter(true); }
    void Call() { Enter(!isGone); }

    static Routine Wander(Actor& actor) {
        while (true) {
            co_yield NextFrame();
            EXPECT_TRUE(actor.Owner().IsActive());
            actor.Enter(true);
            co_yield Seconds(0.03f);
        }
    }

    Ref<Actor> companion;
    static inline Storm* storm = nullptr;

private:
    void Enter(bool isInOrder);
    bool isCreated = false, isEnabled = false, isStarted = false, isGone = false;
};

class Storm {
public:
    Storm(World& world, unsigned seed) : world(world), chance(seed) { Actor::storm = this; }
    ~Storm() { Actor::storm = nullptr; }

    void Act() {
        if (depth >= 3 || Below(3) != 0) return;
        ++depth;
        try {
            DoDeed();
        } catch (const ArgumentError&) {  // an object can't become a child of its own descendant
        }
        --depth;
    }

    void DoDeed() {
        auto all = world.FindAll<Actor>(true);
        if (all.size() < 30) {
            world.Create("New", all.empty() || Below(2) ? nullptr : &Any(all).Owner())->Add<Actor>();
            return;
        }
        auto& one = Any(all);
        auto& other = Any(all);
        auto& object = one.Owner();
        switch (Below(18)) {
            case 0:
                return object.Destroy();
            case 1:
                return object.DestroyNow();
            case 2:
                return one.Destroy();
            case 3:
                return one.DestroyNow();
            case 4:
            case 5:
                return object.SetActive(!object.IsActiveSelf());
            case 6:
                return one.SetEnabled(!one.IsEnabled());
            case 7:
                return object.SetParent(Below(3) ? &other.Owner() : nullptr, Below(2));
            case 8:
                return object.SetPlaceAmongSiblings(int(Below(5)));
            case 9:
                if (all.size() < 100) world.Copy(object, Below(2) ? &other.Owner() : nullptr);
                return;
            case 10:
                one.StartRoutine(Actor::Wander(one));
                return;
            case 11:
                return one.StopAllRoutines();
            case 12:
                return one.CallLater("Call", 0.05f, Below(2) ? 0.01f : 0);
            case 13:
                one.companion = &other;
                return;
            case 14:
                if (all.size() < 100) object.Add<Actor>();
                return;
            case 15:
                if (Below(10) == 0) world.LoadNow("Few", Below(2) ? LoadMode::Single : LoadMode::Additive);
                return;
            case 16:
                if (Below(10) == 0) world.Unload(world.Scenes().back());
                return;
            default:
                if (Below(10) == 0) object.KeepThroughLoads();
        }
    }

    void Check() {
        for (auto& scene : world.Scenes()) {
            EXPECT_TRUE(scene->IsValid() && scene->IsLoaded());
            for (auto root : scene->Roots()) Check(*root, nullptr, *scene);
        }
    }

private:
    size_t Below(size_t end) { return chance() % end; }
    Actor& Any(const std::vector<Actor*>& all) { return *all[Below(all.size())]; }

    void Check(SceneObject& object, SceneObject* parent, Scene& scene) {
        EXPECT_FALSE(object.IsDestroyed());
        EXPECT_EQ(object.Parent(), parent);
        EXPECT_EQ(object.InScene(), &scene);
        EXPECT_EQ(object.IsActive(), object.IsActiveSelf() && (!parent || parent->IsActive()));
        for (auto& component : object.Components()) EXPECT_TRUE(component);
        for (auto child : object.Children()) Check(*child, &object, scene);
    }

    World& world;
    std::mt19937 chance;
    int depth = 0;
};

void Actor::Enter(bool isInOrder) {
    EXPECT_TRUE(isInOrder);
    if (storm) storm->Act();
}

using WorldStormTest = SceneTest;

TEST_F(WorldStormTest, WhateverCallbacksDoTheSceneStaysInOrder) {
    LogCapture log;  // catches the warnings about refused calls, for example routines on inactive objects
    AddComponent<Actor>(TypeRegistry::Instance(), "Test.Actor");
    scenes["Few"] = R"({ "objects": [
        { "name": "A", "components": [{ "Test.Actor": { "friend": "/B" } }], "children": [
            { "name": "C", "active": false, "components": [{ "Test.Actor": {} }] }] },
        { "name": "B", "components": [{ "Test.Actor": { "friend": "/A/C" } }] } ] })";
    for (unsigned seed = 0; seed < 12 && !HasFailure(); ++seed) {
        SCOPED_TRACE(seed);
        Storm storm(world, seed);
        world.LoadNow("Few");
        for (int frame = 0; frame < 100 && !HasFailure(); ++frame) {
            for (int i = 0; i < 3; ++i) storm.Act();
            AdvanceFrames(1);
            storm.Check();
        }
    }
}

}  // namespace
}  // namespace platform
