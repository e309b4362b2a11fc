#include "game/base/LocalizeKeys.h"
#include "game/base/LocalizeString.h"
#include "game/base/SetTextParameter.h"
#include "game/shell/spare/IgnoreLabelParameters.h"
#include "tests/game/GameTest.h"

namespace Game {
namespace {

using Veltrane::UI::Label;

using LocalizeStringTest = GameTest;

TEST_F(LocalizeStringTest, FallsBackForWhatNobodyTranslated) {
    EXPECT_EQ(LocalizeString::GetLocalize("no_video", LocalizeKeys::NoVideo_Default),
              "No video at the moment. Please try again.");
    EXPECT_EQ(LocalizeString::GetLocalizeOrReplaceKey("free_coins"), "free coins");
    std::vector<std::string> values{"3"};
    EXPECT_EQ(LocalizeString::GetStringFormat("level", "Level {0}", values), "Level 3");
    Random::Current().Script({0.99});
    EXPECT_EQ(LocalizeString::GetRandomShareText(), "Break the wall with the car");
    Core::Reset();
    EXPECT_EQ(LocalizeString::GetStringFormat("level", "Level {0}", values), "Level 3");
}

TEST_F(LocalizeStringTest, AValueIsAParameterOfALabelAndPartOfAPlainText) {
    auto& text = *World::Current().Create("Text")->Add<TextBox>();
    auto& label = *World::Current().Create("Label")->Add<Label>();
    SetTextParameter::SetValueTxt(&text, 1234567, "+", " m");
    EXPECT_EQ(text.Text(), "+1234567 m");
    SetTextParameter::SetValueTxt(&label, 1234567, "+", " m");
    EXPECT_EQ(label.Parameters(), std::vector<std::string>{"1,234,567"});
    EXPECT_FALSE(label.UseNonLocalizedTextInput());
    SetTextParameter::ClearValueTxt(&label);
    EXPECT_TRUE(label.UseNonLocalizedTextInput());
    SetTextParameter::ClearValueTxt(nullptr);
    for (auto [number, written] : {std::pair{0, "0"}, {999, "999"}, {-1000, "-1,000"}, {-100, "-100"}})
        EXPECT_EQ(WithThousands(number), written);
}

TEST_F(LocalizeStringTest, SomeLanguagesDoWithoutTheParameters) {
    Core::Reset();
    Resources::Current().Provide("Core/config", R"({ "localization": {
        "defaultLanguage": "English", "languages": [{ "name": "English" }, { "name": "German" }] } })");
    auto object = World::Current().CreateInactive("Label");
    auto label = object->Add<Label>();
    label->SetParameter(0, "7");
    object->Add<IgnoreLabelParameters>()->ignoreLanguages = {"German"};
    object->SetActive(true);
    Core::Initialize();
    for (auto [language, count] : {std::pair{"English", 1u}, {"German", 0u}, {"English", 1u}}) {
        Core::Localization->SetActiveLanguage(language);
        EXPECT_EQ(label->Parameters().size(), count) << language;
    }
}

}  // namespace
}  // namespace Game
