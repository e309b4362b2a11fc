#include "sdk/ui/EffectGroup.h"
#include "tests/sdk/ui/UITest.h"

namespace Veltrane::Effects {
using namespace std::chrono_literals;
namespace {

/// An effect that shows on its own object how far it is.
struct Fade {
    Fade(SceneObject& under, ControlMode mode) : object(*World::Current().Create("Fade", &under)) {
        object.Add<ElementGroup>();
        auto effect = object.Add<Effect>();
        effect->controlMode = mode;
        effect->data.mainEffectCurve = {{{0, 0, 1, 1}, {1, 1, 1, 1}}};
        auto& alpha = effect->data.effectorData.emplace_back();
        alpha.instanceTypeClass = "Veltrane.Effects.Internal.AlphaEffectorData";
        alpha.floatValues = {0, 1};
        object.Find<ElementGroup>()->SetAlpha(Untouched);
    }
    float Progress() const { return object.Find<ElementGroup>()->Alpha(); }

    static constexpr float Untouched = 0.9f;
    SceneObject& object;
};

class EffectGroupTest : public UI::UITest {
protected:
    SceneObject& object = *World::Current().Create("Element");
    Fade fade{object, ControlMode::Transition};
    EffectGroup group{*object.Add<UI::Window>()};
    std::vector<std::string> events;
    std::function<void()> Note(const char* what) {
        return [this, what] { events.push_back(what); };
    }
};

TEST_F(EffectGroupTest, EffectorsWithoutTheirValuesKeepNoWindowHidden) {
    std::vector<Fade> broken;
    for (std::string kind : {"Alpha", "PlayParticle", "PlaySound", "Rotate", "Scale", "Shake", "Slide"}) {
        auto effect = broken.emplace_back(object, ControlMode::Transition).object.Find<Effect>();
        auto& second = effect->data.effectorData.emplace_back();
        second.instanceTypeClass = "Veltrane.Effects.Internal." + kind + "EffectorData";
    }
    group.PlayShowTransition(Note("shown"), nullptr);
    app.Advance(100ms);
    EXPECT_EQ(events, std::vector<std::string>{"shown"});
    for (auto& each : broken) EXPECT_EQ(each.Progress(), 1);
    EXPECT_EQ(fade.Progress(), 1);
}

TEST_F(EffectGroupTest, AHideGoesOnFromWhereItCutTheShow) {
    group.ShowTransitionTime = group.HideTransitionTime = 0.4f;
    group.PlayShowTransition(Note("shown"), Note("show cut"));
    app.Advance(200ms);
    EXPECT_NEAR(fade.Progress(), 0.5f, 0.03f);
    group.PlayHideTransition(Note("hidden"), Note("hide cut"));
    EXPECT_EQ(events, std::vector<std::string>{"show cut"});
    app.Advance(160ms);
    EXPECT_EQ(events.size(), 1u);
    app.Advance(80ms);
    EXPECT_EQ(events, (std::vector<std::string>{"show cut", "hidden"}));
    EXPECT_EQ(fade.Progress(), 0);
}

TEST_F(EffectGroupTest, ASlowFrameSkipsNoTransition) {
    group.ShowTransitionTime = 0.4f;
    group.PlayShowTransition(nullptr, nullptr);
    app.Time().Advance(2s);
    app.Advance(20ms);
    EXPECT_FLOAT_EQ(fade.Progress(), 0.25f);
}

TEST_F(EffectGroupTest, EffectsOfTheOtherDirectionStandStill) {
    Fade hideOnly{object, ControlMode::TransitionHide};
    auto& nested = *World::Current().Create("Nested", &object);
    nested.Add<UI::Window>();
    Fade foreign{nested, ControlMode::Transition};
    group.PlayImmediateShowTransition();
    EXPECT_EQ(fade.Progress(), 1);
    EXPECT_EQ(foreign.Progress(), Fade::Untouched);
    group.ShowTransitionTime = 1;
    group.PlayShowTransition(nullptr, nullptr);
    EXPECT_EQ(hideOnly.Progress(), 1);
    EXPECT_LT(fade.Progress(), 1);
}

TEST_F(EffectGroupTest, NoHideLeavesTheNextShowInvisible) {
    Fade hideOnly{object, ControlMode::TransitionHide};
    group.PlayImmediateShowTransition();
    group.PlayImmediateHideTransition();
    EXPECT_EQ(hideOnly.Progress(), 0);
    group.PlayImmediateShowTransition();
    EXPECT_EQ(hideOnly.Progress(), 1);

    group.HideTransitionTime = group.ShowTransitionTime = 1;
    group.PlayHideTransition(nullptr, nullptr);
    app.Advance(500ms);
    EXPECT_LT(hideOnly.Progress(), 0.6f);
    group.PlayShowTransition(nullptr, nullptr);  // interrupts the hide
    EXPECT_EQ(hideOnly.Progress(), 1);
}

TEST_F(EffectGroupTest, AnImmediateShowDuringAHideEndsTheHide) {
    group.HideTransitionTime = 1;
    group.PlayHideTransition(Note("hidden"), Note("hide cut"));
    app.Advance(200ms);
    group.PlayImmediateShowTransition();
    app.Advance(2s);
    EXPECT_EQ(events, std::vector<std::string>{"hide cut"});
    EXPECT_EQ(fade.Progress(), 1);
}

TEST_F(EffectGroupTest, StoppingReportsSuccessWhereItStands) {
    group.ShowTransitionTime = 1;
    group.PlayShowTransition(Note("shown"), Note("show cut"));
    app.Advance(500ms);
    auto reached = fade.Progress();
    group.StopTransition();
    EXPECT_EQ(events, std::vector<std::string>{"shown"});
    EXPECT_EQ(fade.Progress(), reached);
}

}  // namespace
}  // namespace Veltrane::Effects
