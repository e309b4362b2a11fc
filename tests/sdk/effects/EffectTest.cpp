#include "tests/sdk/effects/EffectTest.h"

#include "platform/canvas/ElementGroup.h"
#include "platform/scene/AuthoredCalls.h"
#include "sdk/effects/AlphaEffector.h"
#include "sdk/json/Json.h"

namespace Veltrane::Effects {
namespace {

class PlayTest : public EffectTest {
protected:
    PlayTest() {
        AddEffector("Alpha").floatValues = {0, 1};
        AddBehaviour(BehaviourType::Play);
        effect.PlayFinished.Add([this] { ++finished; });
        effect.PlayReverseFinished.Add([this] { ++reversed; });
    }
    float Alpha() const { return group.Alpha(); }

    ElementGroup& group = *object.Add<ElementGroup>();
    int finished = 0, reversed = 0;
};

TEST_F(PlayTest, AReversalGoesOnFromTheSamePoint) {
    effect.SetDurationTime(2);
    effect.Play();
    app.Advance(980ms);
    EXPECT_NEAR(Alpha(), 0.5f, 0.02f);
    effect.PlayReverse();
    EXPECT_NEAR(Alpha(), 0.5f, 0.02f);
    app.Advance(900ms);
    EXPECT_EQ(reversed, 0);
    app.Advance(140ms);
    EXPECT_EQ(reversed, 1);
    EXPECT_EQ(finished, 0);
    EXPECT_EQ(Alpha(), 0);
    EXPECT_EQ(effect.State(), EffectState::Idle);
}

TEST_F(PlayTest, APauseKeepsThePlaceAndAStopTheLook) {
    effect.Play();
    app.Advance(500ms);
    auto reached = effect.Progress();
    effect.Pause();
    app.Advance(5s);
    EXPECT_FALSE(effect.IsPlaying());
    EXPECT_EQ(effect.Progress(), reached);
    effect.Play();
    app.Advance(200ms);
    EXPECT_NEAR(effect.Progress(), reached + 0.2f, 0.03f);
    auto look = Alpha();
    effect.Stop();
    app.Advance(2s);
    EXPECT_EQ(Alpha(), look);
    EXPECT_EQ(effect.Progress(), 0);
    EXPECT_EQ(finished, 0);
}

TEST_F(PlayTest, TakesItsOwnTimeBackwardAlsoInAPausedGame) {
    Clock::Current().SetScale(0);
    effect.reverseDurationTimeEqual = effect.data.reverseDurationTimeEqual = false;
    effect.reverseDurationTime = 2;
    effect.data.reverseDurationTime = 3;
    for (auto isOverridden : {true, false}) {
        reversed = 0;
        effect.overrideDataTime = isOverridden;
        effect.PlayReverse();
        app.Advance(isOverridden ? 1900ms : 2900ms);
        EXPECT_EQ(reversed, 0);
        app.Advance(200ms);
        EXPECT_EQ(reversed, 1);
    }
    effect.data.ignoreTimeScale = false;
    effect.Play();
    app.Advance(5s);
    EXPECT_EQ(finished, 0);
}

TEST_F(PlayTest, SleepsWithItsObjectAndEndsWithIt) {
    effect.Play();
    app.Advance(200ms);
    object.SetActive(false);
    app.Advance(5s);
    EXPECT_FALSE(effect.IsPlaying());
    object.SetActive(true);
    EXPECT_TRUE(effect.IsPlaying());
    app.Advance(900ms);
    EXPECT_EQ(finished, 1);

    effect.Play();
    object.DestroyNow();
    app.Advance(2s);
    EXPECT_EQ(finished, 1);
}

TEST_F(PlayTest, EveryPlayMakesItsPasses) {
    effect.data.behaviour.clear();
    AddBehaviour(BehaviourType::Play);
    AddBehaviour(BehaviourType::Loop, 0, 1, 3);
    for (int play = 1; play <= 2; ++play) {
        effect.Play();
        app.Advance(2700ms);
        EXPECT_EQ(finished, play - 1);
        app.Advance(600ms);
        EXPECT_EQ(finished, play);
    }
    effect.Play();
    app.Advance(1500ms);
    effect.Stop();  // during the second repetition
    effect.Play();
    app.Advance(2700ms);
    EXPECT_EQ(finished, 2);
    effect.CancelLoop();
    app.Advance(600ms);
    EXPECT_EQ(finished, 3);
}

TEST_F(PlayTest, ScenesEndALoopByEitherName) {
    AddBehaviour(BehaviourType::Loop);
    for (auto name : {"CancelLoop", "StopLoop"}) {
        effect.Play();
        app.Advance(1500ms);
        AuthoredCalls calls;
        calls.calls = {{&object, &effect, name, {}}};
        calls.Run();
        app.Advance(1s);
        EXPECT_FALSE(effect.IsPlaying()) << name;
    }
}

TEST_F(PlayTest, WithoutATimeItEndsAtOnce) {
    AddBehaviour(BehaviourType::Loop);
    effect.SetDurationTime(0);
    effect.Play();
    EXPECT_EQ(finished, 1);
    EXPECT_EQ(Alpha(), 1);
    EXPECT_FALSE(effect.IsPlaying());
}

TEST_F(PlayTest, OnlyTheFirstBehaviourThatMovedOnDrivesTheEffectors) {
    effect.data.behaviour.clear();
    AddBehaviour(BehaviourType::Play, 0, 0.5f);
    AddBehaviour(BehaviourType::PlayReverse, 0.5f, 1);
    effect.SetProgress(0.25f);
    EXPECT_FLOAT_EQ(Alpha(), 0.5f);
    effect.SetProgress(0.75f);  // ends the first behaviour
    EXPECT_FLOAT_EQ(Alpha(), 1);
    effect.SetProgress(0.875f);
    EXPECT_FLOAT_EQ(Alpha(), 0.25f);
}

TEST_F(PlayTest, ATransitionRefusesCommands) {
    effect.controlMode = ControlMode::Transition;
    group.SetAlpha(0.3f);
    effect.Play();
    effect.Skip();
    app.Advance(1s);
    EXPECT_FLOAT_EQ(Alpha(), 0.3f);
    EXPECT_EQ(log.Texts(LogLevel::Warning).size(), 2u);
}

TEST_F(PlayTest, JumpsToItsEnds) {
    effect.Skip();
    EXPECT_EQ(Alpha(), 1);
    effect.ResetEffect();
    EXPECT_EQ(Alpha(), 0);
    EXPECT_EQ(effect.GetEffector<Effector>(), nullptr);
    effect.effectTag = "fade";
    EXPECT_EQ(Effect::GetEffectWithTag(object, "fade"), &effect);
    EXPECT_EQ(Effect::GetEffectWithTag(object, "other"), nullptr);
}

TEST_F(PlayTest, UnknownEffectorsAreMissingAndTheOthersWork) {
    effect.data.effectorData.insert(effect.data.effectorData.begin(), Internal::EffectorData());
    effect.data.effectorData.front().instanceTypeClass = "Veltrane.Effects.Effect";  // no data at all
    effect.Skip();
    EXPECT_EQ(Alpha(), 1);
    EXPECT_EQ(log.Texts(LogLevel::Warning).size(), 1u);
}

TEST_F(PlayTest, WithoutATimeItMayPlayAgainAtEachEnd) {
    effect.SetDurationTime(0);
    effect.PlayFinished.Add([this] { effect.PlayReverse(); });
    effect.PlayReverseFinished.Add([this] { effect.Play(); });
    effect.Play();
    EXPECT_EQ(finished, 1);
    app.Advance(1s);
    EXPECT_GT(finished, 10);
    effect.Stop();
    EXPECT_FALSE(effect.IsPlaying());
}

TEST_F(PlayTest, PlaysAgainAfterAnEffectorFailed) {
    auto& alpha = *effect.GetEffector<AlphaEffector>();
    effect.Play();
    auto values = std::exchange(alpha.Data().floatValues, {});
    app.Advance(100ms);
    EXPECT_FALSE(effect.IsPlaying());
    EXPECT_FALSE(log.Texts(LogLevel::Error).empty());
    alpha.Data().floatValues = values;
    effect.Play();
    EXPECT_TRUE(effect.IsPlaying());
    app.Advance(2s);
    EXPECT_EQ(finished, 1);
}

TEST_F(PlayTest, PausedWhileItsObjectSleepsItStaysPaused) {
    effect.Play();
    object.SetActive(false);
    effect.Pause();
    object.SetActive(true);
    EXPECT_FALSE(effect.IsPlaying());
}

TEST_F(EffectTest, SharedDataComesFromAFile) {
    ServeEffectData(Resources::Current(), World::Current());
    Resources::Current().Provide("effects/fade", R"({ "data": { "durationTime": 3 } })");
    Resources::Current().Provide("Fader", R"({ "name": "Fader", "components": [
        { "Veltrane.Effects.Effect": { "container": "effects/fade", "overrideDataTime": false } }] })");
    auto fader = Resources::Current().LoadTemplate("Fader");
    ASSERT_TRUE(fader) << ::testing::PrintToString(log.Texts(LogLevel::Error));
    EXPECT_EQ(fader->Find<Effect>()->DurationTime(), 3);
}

TEST_F(EffectTest, WhatAnAuthorMadeCanBeStored) {
    using Serialization::Json;
    AddEffector("Alpha").animationCurve = {{{0, 1, 2, 3}}, CurveEnds::Loop, CurveEnds::BackAndForth};
    auto read = Json::DeserializeFromString<EffectData>(Json::SerializeToString(effect.data));
    EXPECT_EQ(read.mainEffectCurve, Even);
    EXPECT_EQ(read.effectorData.at(0).animationCurve, effect.data.effectorData[0].animationCurve);
}

}  // namespace
}  // namespace Veltrane::Effects
