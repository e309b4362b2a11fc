#include <gtest/gtest.h>

#include "platform/animation/Animator.h"
#include "platform/core/EngineLog.h"
#include "platform/files/Files.h"
#include "platform/models/ModelView.h"
#include "platform/render/Camera.h"
#include "tests/support/TestApp.h"

using namespace platform;
using namespace std::chrono_literals;

namespace {

/// Records the calls that clips make.
class Ear : public Component {
public:
    static void Describe(TypeBuilder<Ear>& type) {
        type.Method("OnStep", &Ear::OnStep).Method("AnimEvent", &Ear::AnimEvent).Method("Break", &Ear::Break);
    }
    void OnStep(AnimationEvent event) { steps.push_back(event.weight); }
    void AnimEvent(std::string text) { texts.push_back(text); }
    void Break() { Owner().DestroyNow(); }

    std::vector<float> steps;
    std::vector<std::string> texts;
};

/// A second long: the hand turns from one angle about y to another, the body rises from 0 to `height`.
MotionClip Clip(std::string name, float from, float to, float height = 0, float length = 1) {
    MotionClip clip;
    clip.name = std::move(name);
    clip.length = length;
    for (auto angle : {from, to}) {
        clip.turns.push_back({});
        clip.turns.push_back(Quaternion::AngleAxis(angle, {0, 1, 0}));
    }
    clip.places = {{}, {0, height, 0}};
    return clip;
}

constexpr std::string_view Plan = R"({ "motions": "Motions",
    "parameters": { "Speed": 0, "Punch": -1 },
    "clips": {
        "stand": { "isLoop": true },
        "walk": { "isLoop": true, "events": [{ "at": 0, "call": "OnStep" }, { "at": 0.5, "call": "OnStep" }] },
        "punch": { "events": [{ "at": 0.3, "call": "AnimEvent", "text": "Hit" },
                              { "at": 1, "call": "AnimEvent", "text": "End" }] },
        "wave": { "events": [{ "at": 0.1, "call": "Break" }, { "at": 0.2, "call": "AnimEvent" }] } },
    "layers": [
        { "states": [
            { "name": "Move", "blendBy": "Speed", "clips": [{ "name": "stand" }, { "name": "walk", "at": 2 }] },
            { "name": "Punch", "clips": [{ "name": "punch" }], "next": [{ "to": "Move", "fade": 0 }] },
            { "name": "Wave", "clips": [{ "name": "wave" }] }],
          "fromAny": [{ "to": "Punch", "when": [{ "parameter": "Punch", "above": -1 }], "fade": 0 },
                      { "to": "Wave", "trigger": "Wave", "fade": 0.5 }] },
        { "parts": ["hand"], "weight": 0, "states": [
            { "name": "Free" }, { "name": "Aim", "clips": [{ "name": "high" }] }] }] })";

class AnimatorTest : public testing::Test {
protected:
    AnimatorTest() {
        auto motions = std::make_shared<MotionSet>();
        motions->parts = {"body", "hand"};
        motions->above = {0, 0};
        motions->moving = {0};
        motions->rest = {{{}, {}}, {{}}};
        motions->clips = {Clip("stand", 0, 0), Clip("walk", 40, 40), Clip("punch", 0, 90),
                          Clip("wave", 20, 20), Clip("high", 80, 80, 5)};
        // Tests can provide only texts as resources, so the plan's motions are set here.
        auto text = std::string(Plan);
        text.erase(text.find(R"("motions": "Motions",)"), 21);
        Resources::Current().Provide("plan", text);
        auto plan = Resources::Current().LoadPlan("plan");
        plan->motions = motions;

        figure = World::Current().CreateInactive("Figure");
        hand = World::Current().Create("hand", World::Current().Create("body", figure));
        animator = figure->Add<Animator>();
        animator->plan = plan;
        ear = figure->Add<Ear>();
        figure->SetActive(true);
    }
    float HandAngle() const {
        auto angle = hand->LocalEuler().y;
        return angle > 180 ? angle - 360 : angle;
    }

    TestApp app;
    Ref<SceneObject> figure, hand;
    Ref<Animator> animator;
    Ref<Ear> ear;
};

}  // namespace

TEST_F(AnimatorTest, BlendsByAParameter) {
    std::pair<float, float> cases[] = {{0, 0}, {1, 20}, {2, 40}, {9, 40}, {-3, 0}};
    for (auto [speed, angle] : cases) {
        animator->Set("Speed", speed);
        app.Advance(20ms);
        EXPECT_NEAR(HandAngle(), angle, 0.5f) << speed;
    }
}

TEST_F(AnimatorTest, WithoutAParameterToBlendByTheFirstClipIsSeenAlone) {
    Resources::Current().Provide("unclear", R"({ "layers": [{ "states": [
        { "name": "Move", "clips": [{ "name": "wave" }, { "name": "high", "at": 1 }] }] }] })");
    auto plan = Resources::Current().LoadPlan("unclear");
    plan->motions = animator->plan->motions;
    LogCapture log;
    animator->plan = plan;
    app.Advance(20ms);
    EXPECT_NEAR(HandAngle(), 20, 0.1f);
    EXPECT_TRUE(log.Has(LogLevel::Error, "State 'Move' mixes clips, but names no parameter to blend by."));
}

TEST_F(AnimatorTest, FollowsConditionsAndReturnsAtTheEnd) {
    animator->Set("Punch", 2);
    app.Advance(500ms);
    EXPECT_EQ(animator->State(), "Punch");
    EXPECT_NEAR(HandAngle(), 45, 0.5f);
    animator->Set("Punch", -1);
    app.Advance(480ms);
    EXPECT_EQ(animator->State(), "Punch");
    app.Advance(60ms);
    EXPECT_EQ(animator->State(), "Move");
    EXPECT_EQ(ear->texts, (std::vector<std::string>{"Hit", "End"}));
}

TEST_F(AnimatorTest, OnlyWhatGoesRoundGoesBackwards) {
    animator->speed = -1;
    animator->Set("Speed", 2);
    animator->plan->motions->clips[1].turns[1] = {};  // from 0 to 40 degrees
    for (auto angle : {30, 20, 10, 0, 30}) {
        app.Advance(angle > 0 ? 250ms : 240ms);
        EXPECT_NEAR(HandAngle(), angle, 0.5f);
    }
    EXPECT_TRUE(ear->steps.empty());
    animator->Set("Punch", 2);
    app.Advance(500ms);
    EXPECT_NEAR(HandAngle(), 0, 0.5f);
}

TEST_F(AnimatorTest, ATriggerCountsOnceAndAClipMayEndItsOwnFigure) {
    animator->Trigger("Wave");
    app.Advance(240ms);
    EXPECT_EQ(animator->State(), "Wave");
    EXPECT_EQ(animator->Get("Wave"), 0);
    EXPECT_FALSE(figure) << "destroyed by what its clip calls";

    LogCapture log;
    app.Advance(1s);
    EXPECT_EQ(log.Count(LogLevel::Error), 0u);
}

TEST_F(AnimatorTest, FadesFromWhereAnInterruptedFadeStood) {
    animator->Set("Speed", 2);
    app.Advance(20ms);
    animator->Play("Punch", 0.4f);
    app.Advance(200ms);
    EXPECT_NEAR(HandAngle(), 40 * 0.5f + 18 * 0.5f, 1);
    auto before = HandAngle();
    animator->Play("Move", 0.4f);
    app.Advance(20ms);
    EXPECT_NEAR(HandAngle(), before, 2) << "no leap";
    app.Advance(1s);
    EXPECT_NEAR(HandAngle(), 40, 0.5f);
}

TEST_F(AnimatorTest, AnUpperLayerMovesOnlyItsPartsByItsWeight) {
    animator->Play("Aim");
    EXPECT_EQ(animator->State(1), "Aim");
    std::pair<float, float> cases[] = {{0, 0}, {0.5f, 40}, {1, 80}};
    for (auto [weight, angle] : cases) {
        animator->SetLayerWeight(1, weight);
        app.Advance(20ms);
        EXPECT_NEAR(HandAngle(), angle, 1) << weight;
    }
    EXPECT_EQ(hand->Parent()->LocalPosition(), Vector3()) << "the clip lifts a part that is not the layer's";
    animator->Play("Free", 0.2f);
    app.Advance(100ms);
    EXPECT_NEAR(HandAngle(), 40, 1) << "gives way to the layer below";
    app.Advance(1s);
    EXPECT_NEAR(HandAngle(), 0, 0.5f);
}

TEST_F(AnimatorTest, PlayingTheSameStateGoesOn) {
    animator->Play("Punch");
    app.Advance(400ms);
    animator->Play("Punch");
    app.Advance(20ms);
    EXPECT_GT(HandAngle(), 36);

    LogCapture log;
    for (int i = 0; i < 3; ++i) animator->Play("Fly");
    EXPECT_EQ(log.Count(LogLevel::Error), 1u);
    EXPECT_EQ(animator->State(), "Punch");
}

TEST_F(AnimatorTest, CallsEachEventOnceAtAnyFrameRate) {
    for (auto frame : {4ms, 7ms, 17ms, 40ms, 330ms}) {
        ear->steps.clear();
        ear->texts.clear();
        animator->Set("Speed", 1.5f);
        animator->Play("Punch");
        auto frames = 0;
        auto run = [&](std::chrono::milliseconds time) {
            for (auto passed = 0ms; passed < time; passed += frame, ++frames) {
                app.Time().Advance(frame);
                app.BeginFrame();
                app.EndFrame();
            }
        };
        run(1000ms);
        while (animator->State() == "Punch") run(frame);
        EXPECT_EQ(ear->texts, (std::vector<std::string>{"Hit", "End"})) << frame.count();
        animator->SetLayerWeight(0, 0.3f);  // has no effect: the lowest layer always has full weight
        auto before = ear->steps.size();
        run(330ms * 4);
        auto passed = (1320 + frame.count() - 1) / frame.count() * frame.count() / 500.0;
        EXPECT_NEAR(static_cast<double>(ear->steps.size() - before), passed, 1) << frame.count();
        for (auto weight : ear->steps) EXPECT_FLOAT_EQ(weight, 0.75f);
    }
}

TEST_F(AnimatorTest, AStateThatFadesOutCallsNothing) {
    animator->Play("Punch");
    app.Advance(200ms);
    animator->Play("Move", 0.4f);
    app.Advance(1s);
    EXPECT_TRUE(ear->texts.empty());
}

TEST_F(AnimatorTest, OutOfSightOnlyTimeAndEventsGoOn) {
    auto camera = World::Current().Create("Camera")->Add<Camera>();
    camera->Owner().SetPosition({0, 1, -10});
    camera->Owner().SetLocalEuler({0, 180, 0});
    animator->Play("Punch");
    app.Advance(500ms);
    EXPECT_NEAR(HandAngle(), 0, 0.1f);
    EXPECT_EQ(ear->texts.size(), 1u);
    camera->Owner().SetLocalEuler({0, 0, 0});
    app.Advance(20ms);
    EXPECT_GT(HandAngle(), 40);
}

TEST_F(AnimatorTest, MovesThePartsThatCameInPlaceOfOthers) {
    animator->Set("Speed", 2);
    app.Advance(20ms);
    hand->Parent()->DestroyNow();
    hand = World::Current().Create("hand", World::Current().Create("body", figure));
    app.Advance(40ms);
    EXPECT_NEAR(HandAngle(), 40, 0.5f);
}

/// The plans that ship fit their clips: nothing in the log, and the names that the game plays are there.
TEST(AnimatorContentTest, ShippedPlansFitTheirModels) {
    TestApp app;
    for (std::string file : {"models/clips", "models/man", "models/dog", "models/gull"})
        Resources::Current().Provide(file, Files::ReadText("assets/" + file + ".glb"));
    std::pair<std::string, std::string> figures[] = {{"person", "man"}, {"dog", "dog"}, {"gull", "gull"}};
    for (auto& [name, model] : figures) {
        Resources::Current().Provide("animation/" + name,
                                     Files::ReadText("assets/animation/" + name + ".json"));
        auto object = World::Current().CreateInactive(name);
        object->Add<ModelView>()->model = Resources::Current().LoadModel("models/" + model);
        auto animator = object->Add<Animator>();
        animator->plan = Resources::Current().LoadPlan("animation/" + name);
        LogCapture log;
        object->SetActive(true);
        ASSERT_TRUE(animator->plan);
        for (auto& layer : animator->plan->layers) {
            for (auto& state : layer.states) {
                animator->Play(state.name);
                app.Advance(100ms);
            }
        }
        EXPECT_EQ(log.Count(LogLevel::Error), 0u) << name;
    }
}
