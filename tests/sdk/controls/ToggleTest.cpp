#include "sdk/controls/ToggleGroup.h"
#include "tests/sdk/controls/ControlsTest.h"

namespace Veltrane::UI {
namespace {

class ToggleTest : public ControlsTest {
protected:
    Toggle& Add(const char* name, float x) {
        auto& object = Place(name, {x, 0}, {80, 80});
        auto toggle = object.Add<Toggle>();
        toggle->SetGroup(&group);
        toggle->ValueChanged().Add(
            [this, name](bool isOn) { told.push_back(name + std::string(isOn ? "+" : "-")); });
        return *toggle;
    }
    using Told = std::vector<std::string>;

    Told told;
    ToggleGroup& group = *World::Current().Create("Group")->Add<ToggleGroup>();
    Toggle &a = Add("a", -200), &b = Add("b", 200);
};

TEST_F(ToggleTest, OneOfAGroupIsOn) {
    Tap(a.Owner());
    Tap(b.Owner());
    EXPECT_EQ(told, (Told{"a+", "a-", "b+"}));
    told.clear();
    b.Select();
    Strike(Key::Enter);  // ignored: no toggle of the group would be on
    EXPECT_TRUE(b.IsOn());
    EXPECT_EQ(told, Told{"b+"});
    b.SetIsOn(true);
    EXPECT_EQ(told.size(), 1u);

    group.SetAllTogglesOff();
    EXPECT_FALSE(group.AnyTogglesOn());
    EXPECT_FALSE(group.AllowSwitchOff());
    EXPECT_EQ(told, (Told{"b+", "b-"}));
}

TEST_F(ToggleTest, OnlyActiveOnesBelongToTheGroup) {
    a.SetIsOn(true);
    b.SetEnabled(false);
    b.SetIsOn(true);
    EXPECT_TRUE(a.IsOn());
    EXPECT_EQ(std::ranges::distance(group.ActiveToggles()), 1);
    EXPECT_THROW(group.NotifyToggleOn(&b), ArgumentError);
    EXPECT_THROW(group.NotifyToggleOn(nullptr), ArgumentError);
    b.SetEnabled(true);
    EXPECT_TRUE(a.IsOn() && b.IsOn());

    auto& other = *World::Current().Create("Other")->Add<ToggleGroup>();
    a.SetGroup(&other);
    b.SetGroup(&other);
    EXPECT_FALSE(a.IsOn());
    EXPECT_FALSE(group.AnyTogglesOn());
}

TEST_F(ToggleTest, AllGoOffWhateverListenersDo) {
    group.SetAllowSwitchOff(false);
    b.SetEnabled(false);
    b.SetIsOn(true);
    a.SetIsOn(true);
    b.SetEnabled(true);  // both are on
    auto hiding = a.ValueChanged().Add([this](bool) { a.Owner().SetActive(false); });
    group.SetAllTogglesOff();
    EXPECT_FALSE(a.IsOn() || b.IsOn());

    hiding.Disconnect();
    b.SetIsOn(true);
    b.ValueChanged().Add([](bool) { throw std::runtime_error("listener"); });
    auto& c = Add("c", 0);
    c.SetIsOn(true);
    EXPECT_EQ(told.back(), "c+");
    EXPECT_FALSE(b.IsOn());
    group.SetAllTogglesOff();
    EXPECT_FALSE(group.AnyTogglesOn());
    EXPECT_FALSE(group.AllowSwitchOff());
}

TEST_F(ToggleTest, ItsGraphicFades) {
    auto mark = Place("Mark", {0, 200}, {40, 40}).Find<Image>();
    a.graphic = mark;
    a.SetGroup(nullptr);
    EXPECT_EQ(mark->Tint().alpha, 0);
    a.SetIsOn(true);
    Frame();
    EXPECT_GT(mark->Tint().alpha, 0);
    EXPECT_LT(mark->Tint().alpha, 1);
    app.Advance(100ms);
    EXPECT_EQ(mark->Tint().alpha, 1);
    a.toggleTransition = Toggle::ToggleTransition::None;
    a.SetIsOn(false);
    EXPECT_EQ(mark->Tint().alpha, 0);

    told.clear();
    mark->SetTint({1, 1, 1, 0.5f});
    a.OnAnimationApplied();
    EXPECT_EQ(told, Told{"a-"});
}

}  // namespace
}  // namespace Veltrane::UI
