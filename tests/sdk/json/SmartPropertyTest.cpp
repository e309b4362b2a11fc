#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <limits>

#include "sdk/json/SmartProperty.h"

using namespace Veltrane;
using testing::ElementsAre;

namespace {

struct Noisy : SmartProperty<std::string> {
    using SmartProperty::SmartProperty;
    void ValueChange() override { told.push_back("hook"); }
    std::vector<std::string> told;
};

TEST(SmartPropertyTest, TellsARealChangeToEveryKindOfListenerInOrder) {
    Noisy property("a");
    property.UntypedValueChanged().Add([&](ISmartProperty& changed) {
        property.told.push_back("untyped " + changed.UntypedValue().As<std::string>());
    });
    property.ValueChangedFrom().Add(
        [&](auto& value, auto& previous) { property.told.push_back(value + " from " + previous); });
    property.ValueChanged().Add([&](auto& value) { property.told.push_back(value); });
    property.SetValue("b");
    property.SetValue("b");
    EXPECT_THAT(property.told, ElementsAre("hook", "b", "b from a", "untyped b"));
}

TEST(SmartPropertyTest, TheLaterEventsOfAChangeTellTheCorrectedValue) {
    SmartProperty<int> property(1);
    std::vector<std::pair<int, int>> told;
    std::vector<std::string> untyped;
    property.ValueChanged().Add([&](int value) {
        if (value == 2) property.SetValue(3);
    });
    property.ValueChangedFrom().Add([&](int value, int previous) { told.emplace_back(value, previous); });
    property.UntypedValueChanged().Add([&](auto& changed) { untyped.push_back(changed.ToString()); });
    property.SetValue(2);
    EXPECT_THAT(told, ElementsAre(std::pair(3, 2), std::pair(3, 1)));
    EXPECT_THAT(untyped, ElementsAre("3", "3"));
}

TEST(SmartPropertyTest, AHandlerMayDestroyTheProperty) {
    auto property = std::make_unique<SmartProperty<std::string>>("a");
    std::vector<std::string> told;
    property->ValueChanged().Add([&](auto&) { property = nullptr; });
    property->ValueChanged().Add([&](auto& value) { told.push_back(value); });
    property->ValueChangedFrom().Add([&](auto& value, auto& previous) { told.push_back(previous + value); });
    property->UntypedValueChanged().Add([&](ISmartProperty&) { told.push_back("a property that is gone"); });
    property->SetValue("b");
    EXPECT_THAT(told, ElementsAre("b", "ab"));
}

TEST(SmartPropertyTest, NotANumberEqualsItself) {
    SmartProperty<float> property(std::numeric_limits<float>::quiet_NaN());
    int told = 0;
    property.ValueChanged().Add([&](float) { ++told; });
    property.SetValue(std::numeric_limits<float>::quiet_NaN());
    EXPECT_EQ(told, 0);
}

TEST(SmartPropertyTest, TheUntypedViewRefusesOtherTypes) {
    SmartProperty<int> property(1);
    ISmartProperty& untyped = property;
    EXPECT_THROW(untyped.SetUntypedValue(std::string("2")), InvalidCast);
    EXPECT_THROW(untyped.SetUntypedValue(nullptr), InvalidCast);
    EXPECT_EQ(property.Value(), 1);
    untyped.SetUntypedValue(2);
    EXPECT_EQ(property.Value(), 2);
}

enum class Season { Spring, Autumn };
void DescribeType(TypeBuilder<Season>& type) {
    type.Row("Spring", Season::Spring).Row("Autumn", Season::Autumn);
}

TEST(SmartPropertyTest, HasAText) {
    EXPECT_EQ(TextProperty().ToString(), "null");
    EXPECT_EQ(TextProperty("x").ToString(), "x");
    EXPECT_EQ(SmartProperty<bool>(true).ToString(), "True");
    EXPECT_EQ(SmartProperty<float>(0.5f).ToString(), "0.5");
    EXPECT_EQ(SmartProperty<Season>(Season::Autumn).ToString(), "Autumn");
    EXPECT_EQ(SmartProperty<Season>(Season(9)).ToString(), "9");
    EXPECT_EQ(SmartProperty<platform::Value>(Season::Autumn).ToString(), "Autumn");
    EXPECT_EQ(SmartProperty<platform::Value>().ToString(), "null");
}

}  // namespace
