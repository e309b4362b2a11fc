#include <gmock/gmock.h>

#include "platform/core/EngineLog.h"
#include "sdk/tester/ElementFactory.h"
#include "sdk/tester/LogFoldout.h"
#include "sdk/tester/PrefsParamPrefs.h"
#include "sdk/tester/PrefsToggle.h"
#include "tests/support/FilledSection.h"
#include "tests/support/TestApp.h"

using namespace Veltrane::TesterGUI;
using platform::Storage;
using testing::ElementsAre;
using Rows = ElementFactoryExtensions;

namespace {

class ElementFactoryTest : public testing::Test {
protected:
    TestApp app;
    platform::LogCapture log;
    std::shared_ptr<ElementFactory> factory = ElementFactory::ForSection("Sounds");
};

TEST_F(ElementFactoryTest, BranchesAreExpandedOnlyWhileAllAboveAreOpen) {
    auto sub = Rows::AddSubFactory(*factory, "More");
    auto row = Rows::AddRow(*sub, "Name");
    sub->SetExpanded(true);
    row->SetExpanded(true);
    EXPECT_FALSE(sub->IsBranchExpanded());
    factory->SetExpanded(true);
    EXPECT_TRUE(sub->IsBranchExpanded());
    EXPECT_FALSE(row->IsExpanded()) << "a row is no foldout";
    EXPECT_FALSE(row->IsBranchExpanded());
    EXPECT_EQ(row->Text(), "Name");
}

TEST_F(ElementFactoryTest, StoresWhatTestersSet) {
    std::vector<float> heard;
    auto slider = factory->GetSlider("Size", "size", 0.25f, [&](float value) { heard.push_back(value); });
    EXPECT_EQ(slider->Value(), 0.25f);
    slider->SetValue(0.5f);
    slider->SetValue(0.5f);
    EXPECT_THAT(heard, ElementsAre(0.5f));
    EXPECT_EQ(Storage::Current().GetString("TesterGuiPrefs_size"), "0.5");
    EXPECT_EQ(factory->GetSlider("Size", "size", 0.25f, nullptr)->Value(), 0.5f);

    factory->GetToggle("Loud", "loud", nullptr, false)->SetValue(true);
    EXPECT_EQ(Storage::Current().GetString("TesterGuiPrefs_loud"), "True");
    EXPECT_TRUE(factory->GetToggle("Loud", "loud", nullptr, false)->Value());

    Storage::Current().SetString("TesterGuiPrefs_size", "large");
    EXPECT_EQ(factory->GetSlider("Size", "size", 0.25f, nullptr)->Value(), 0.25f);
    EXPECT_EQ(log.Count(platform::LogLevel::Error), 1u);
}

TEST_F(ElementFactoryTest, SwitchesRememberThemselves) {
    std::make_shared<PrefsToggle>("Rain", true)->SetValue(false);
    PrefsToggle again("Rain", true);
    EXPECT_FALSE(again.Value());
    EXPECT_EQ(again.Text(), "Rain");
    EXPECT_EQ(Storage::Current().GetString("TesterGuiPrefs_Rain"), "False");
}

TEST_F(ElementFactoryTest, SharedSettingsAreReadAnewEachTime) {
    PrefsParamPrefs<float> mine("speed", 1), yours("speed", 2);
    EXPECT_EQ(yours.Value(), 2);
    EXPECT_FALSE(yours.HasValue());
    mine.SetValue(0.5f);
    EXPECT_EQ(yours.Value(), 0.5f);
    EXPECT_TRUE(log.Has(platform::LogLevel::Info, "Writing PrefsParam_speed = 0.5"));
    EXPECT_TRUE(log.Has(platform::LogLevel::Info, "returning Value 0.5"));
}

TEST_F(ElementFactoryTest, LogsKeepTheLastLines) {
    auto messages = std::static_pointer_cast<LogFoldout>(Rows::AddLogFoldout(*factory, "Events"));
    for (int i = 1; i <= 25; ++i) messages->LogSent(std::to_string(i));
    EXPECT_EQ(messages->Text(), "Events (25)");
    ASSERT_EQ(messages->Children().size(), 11u);
    auto textOf = [&](size_t line) { return static_cast<Label&>(*messages->Children()[line]).Text(); };
    EXPECT_EQ(textOf(0), "15 lines removed");
    EXPECT_EQ(textOf(1), "→ 16");
    EXPECT_EQ(textOf(10), "→ 25");
    static_cast<Button&>(*messages->Header()).Click();
    EXPECT_EQ(messages->Text(), "Events (0)");
    EXPECT_TRUE(messages->Children().empty());
}

TEST_F(ElementFactoryTest, BarsStayWithinTheirEnds) {
    auto bar = factory->GetProgressBar("Loading");
    bar->SetNormalizedValue(1.5f);
    EXPECT_EQ(bar->Percent(), 100);
    bar->SetNormalizedValue(0.125f);
    EXPECT_EQ(bar->Percent(), 12) << "halves go to the even number";
}

TEST_F(ElementFactoryTest, ConfirmationsCloseWhenCancelled) {
    auto quits = 0;
    auto quit = Rows::AddConfirmation(*factory, "Quit", [&] { ++quits; });
    quit->SetOpen(true);
    static_cast<Button&>(*quit->Children()[1]).Click();
    EXPECT_EQ(quits, 1);
    EXPECT_TRUE(quit->IsOpen());
    static_cast<Button&>(*quit->Children()[0]).Click();
    EXPECT_FALSE(quit->IsOpen());
}

TEST_F(ElementFactoryTest, OnAndOffTellWhichWasPressedLast) {
    std::string done;
    auto row = factory->AddOnOffToggle("Rain", true, [&] { done += "on "; }, [&] { done += "off "; });
    auto name = [&] { return static_cast<Label&>(*row->Children()[0]).Text(); };
    EXPECT_EQ(name(), "Rain : True");
    EXPECT_EQ(done, "");
    static_cast<Button&>(*row->Children()[2]).Click();
    EXPECT_EQ(name(), "Rain : False");
    EXPECT_EQ(done, "off ");
    EXPECT_LT(row->Children()[1]->Opacity(), 1);
}

TEST_F(ElementFactoryTest, ResultsLieInTheSectionAndInTheLog) {
    factory->LogResult("Played");
    EXPECT_EQ(factory->Content()->Children().size(), 1u);
    EXPECT_TRUE(log.Has(platform::LogLevel::Info, "[Sounds] Played"));
}

/// A handler that holds its own factory would keep both for ever.
TEST_F(ElementFactoryTest, EndsWithAllThatItMade) {
    auto told = 0;
    std::weak_ptr<IElementFactory> ended;
    {
        auto sub = Rows::AddSubFactory(*factory, "More");
        Rows::AddButton(*sub, "Press", [sub] { sub->Clear(); });
        sub->Destroyed.Add([&] { ++told; });
        ended = sub;
    }
    factory->Destroy();
    EXPECT_EQ(told, 1);
    factory = nullptr;
    EXPECT_TRUE(ended.expired());
}

}  // namespace
