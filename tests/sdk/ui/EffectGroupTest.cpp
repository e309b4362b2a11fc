#include "sdk/ui/EffectGroup.h"
#include "tests/sdk/ui/UITest.h"

namespace Veltrane::Effects {
using namespace std::chrono_literals;
namespace {

class Fade : public Effect {
public:
    ControlMode Mode() const override { return mode; }
    void Initialize() override {}
    void SetProgress(float value) override { progress = value; }

    ControlMode mode = ControlMode::Transition;
    float progress = -1;
};

class EffectGroupTest : public UI::UITest {
protected:
    Fade& AddFade(SceneObject& to, ControlMode mode) {
        auto fade = to.Add<Fade>();
        fade->mode = mode;
        return *fade;
    }
    SceneObject& object = *World::Current().Create("Element");
    Fade& fade = AddFade(object, ControlMode::Transition);
    EffectGroup group{fade};
    std::vector<std::string> events;
    std::function<void()> Note(const char* what) {
        return [this, what] { events.push_back(what); };
    }
};

TEST_F(EffectGroupTest, AHideGoesOnFromWhereItCutTheShow) {
    group.ShowTransitionTime = group.HideTransitionTime = 0.4f;
    group.PlayShowTransition(Note("shown"), Note("show cut"));
    app.Advance(200ms);
    EXPECT_NEAR(fade.progress, 0.5f, 0.03f);
    group.PlayHideTransition(Note("hidden"), Note("hide cut"));
    EXPECT_EQ(events, std::vector<std::string>{"show cut"});
    app.Advance(160ms);
    EXPECT_EQ(events.size(), 1u);
    app.Advance(80ms);
    EXPECT_EQ(events, (std::vector<std::string>{"show cut", "hidden"}));
    EXPECT_EQ(fade.progress, 0);
}

TEST_F(EffectGroupTest, EffectsOfTheOtherDirectionStandStill) {
    auto& hideOnly = AddFade(object, ControlMode::TransitionHide);
    auto& nested = *World::Current().Create("Nested", &object);
    nested.Add<UI::Window>();
    auto& foreign = AddFade(nested, ControlMode::Transition);
    group.PlayImmediateShowTransition();
    EXPECT_EQ(fade.progress, 1);
    EXPECT_EQ(foreign.progress, -1);
    group.ShowTransitionTime = 1;
    group.PlayShowTransition(nullptr, nullptr);
    EXPECT_EQ(hideOnly.progress, 1);
    EXPECT_LT(fade.progress, 1);
}

TEST_F(EffectGroupTest, AnImmediateShowDuringAHideEndsTheHide) {
    group.HideTransitionTime = 1;
    group.PlayHideTransition(Note("hidden"), Note("hide cut"));
    app.Advance(200ms);
    group.PlayImmediateShowTransition();
    app.Advance(2s);
    EXPECT_EQ(events, std::vector<std::string>{"hide cut"});
    EXPECT_EQ(fade.progress, 1);
}

TEST_F(EffectGroupTest, StoppingReportsSuccessWhereItStands) {
    group.ShowTransitionTime = 1;
    group.PlayShowTransition(Note("shown"), Note("show cut"));
    app.Advance(500ms);
    auto reached = fade.progress;
    group.StopTransition();
    EXPECT_EQ(events, std::vector<std::string>{"shown"});
    EXPECT_EQ(fade.progress, reached);
}

}  // namespace
}  // namespace Veltrane::Effects
