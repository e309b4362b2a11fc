#include "platform/files/Files.h"
#include "sdk/tester/Buffer.h"
#include "sdk/tester/ConsoleFilters.h"
#include "sdk/tester/ConsoleFoldout.h"
#include "sdk/tester/ElementFactory.h"
#include "sdk/util/Application.h"
#include "tests/sdk/tester/OverlayFixture.h"

using namespace Veltrane;
using namespace Veltrane::TesterGUI;
using testing::ElementsAre;

namespace {

class ConsoleTest : public OverlayFixture {
protected:
    std::vector<std::string> Shown() const {
        std::vector<std::string> texts;
        for (auto& message : *console.GetList()) texts.push_back(message.message);
        return texts;
    }
    void Log(std::initializer_list<const char*> texts) {
        for (auto text : texts) console.HandleLog(text, "", LogType::Log);
    }
    std::string RowOf(const std::string& text) {
        ConsoleLineHandler handler(console.lineConfig);
        auto list = std::make_shared<MessageList>();
        list->Add({text, LogType::Log, 7});
        handler.buffer = list;
        Label row;
        handler.BindItem(row, 0);
        return row.Text();
    }

    std::string status;
    OutputPanel console{[this](const std::string& text) { status = text; }};
};

TEST_F(ConsoleTest, KeepsTheLastMessages) {
    for (int i = 1; i <= 3101; ++i) console.HandleLog("x", "", LogType::Log);
    ASSERT_EQ(console.GetList()->Count(), 3001u);
    EXPECT_EQ((*console.GetList())[0].sequenceNumber, 101);
    console.Clear();
    Log({"next"});
    EXPECT_EQ((*console.GetList())[0].sequenceNumber, 3102);
    EXPECT_FALSE(console.ClearHalf());
}

TEST(LimitedListTest, StaysShortWhateverItsChunks) {
    for (auto chunk : {-5, 0, 1}) {
        LimitedList<int> list(10, chunk);
        for (int i = 0; i < 100; ++i) list.Add(i);
        EXPECT_LE(list.Count(), 11u);
        EXPECT_EQ(list[list.Count() - 1], 99);
    }
}

TEST_F(ConsoleTest, ExceptionsBringTheirTrace) {
    console.HandleLog("It broke", "here\nand there", LogType::Exception);
    console.HandleLog("It broke", "", LogType::Exception);
    EXPECT_THAT(Shown(), ElementsAre("It broke\nhere\nand there", "It broke"));
}

TEST_F(ConsoleTest, FiltersWhatIsThereAndWhatComes) {
    Log({"ADS loaded", "Error: x", "warning"});
    console.lineConfig->caseInsensitive = true;
    console.SetFilters({"error", "Ads"}, false);
    EXPECT_THAT(Shown(), ElementsAre("ADS loaded", "Error: x"));
    EXPECT_EQ(status, "Filtered 2 vs 3 (error, ads)");
    Log({"more ads", "rain"});
    EXPECT_THAT(Shown(), ElementsAre("ADS loaded", "Error: x", "more ads"));
    console.SetFilters({"error", "Ads"}, true);
    EXPECT_THAT(Shown(), ElementsAre("warning", "rain"));
    console.SetFilters({""}, false);
    EXPECT_EQ(status, "Filters disabled. ");
    EXPECT_EQ(Shown().size(), 5u);
}

TEST_F(ConsoleTest, CutsLongRows) {
    auto& config = *console.lineConfig;
    EXPECT_EQ(RowOf(std::string(300, 'a')), std::string(300, 'a'));
    EXPECT_EQ(RowOf(std::string(301, 'a')), std::string(300, 'a') + " (log trimmed)");
    config.lineNumbers = true;
    EXPECT_EQ(RowOf("rain"), "7 rain");
    config.lineNumbers = false;
    config.useMessageZoom = true;
    EXPECT_EQ(RowOf("rain"), "〖   〗") << "it begins behind the text's end";
    config.zoomStart = 1, config.zoomLength = 2;
    EXPECT_EQ(RowOf("rain"), "〖  ai 〗");
}

TEST_F(ConsoleTest, RecordsToAFileAndShowsItAgain) {
    Log({"before"});
    console.StartRecordingLog(true);
    EXPECT_EQ(status, "Wrote 1 messages to Log 24-01-01 00-00-00.log, will carry on writing");
    Log({"during"});
    console.StartRecordingLog(true);
    EXPECT_EQ(status, "Already in record");
    console.Finish();
    Log({"after"});
    console.OpenFile(Host::Application::PersistentDataPath() + "/Log 24-01-01 00-00-00.log");
    EXPECT_THAT(Shown(), ElementsAre("before", "during", "Log closed normally"));
    Log({"unseen"});
    EXPECT_EQ(Shown().size(), 3u);
    console.StartLiveFeed();
    EXPECT_EQ(Shown().back(), "unseen");
}

TEST_F(ConsoleTest, AReopenedSectionShowsWhetherItRecordsAndWhetherAFileIsShown) {
    auto usable = [] {
        auto factory = ElementFactory::ForSection("Console Log Files");
        ConsoleLogReplayFoldout().FillContent(*factory);
        std::vector<std::string> texts;
        for (auto& element : factory->Content()->Children()) {
            auto button = dynamic_cast<Button*>(element.get());
            if (button && button->IsEnabled()) texts.push_back(button->Text());
        }
        return texts;
    };
    EXPECT_THAT(usable(), ElementsAre("Save current and record", "Record from now on"));
    Overlay().Console().StartRecordingLog(false);
    EXPECT_THAT(usable(), ElementsAre("Stop and back to live", "Log a marker"));
    Overlay().Console().OpenFile("README.md");
    EXPECT_THAT(usable(), ElementsAre("Stop and back to live", "Log a marker", "Switch to live console"));
}

TEST_F(ConsoleTest, AFilterThatChangesOverAFileHoldsInTheLiveViewToo) {
    Log({"rain", "sun"});
    auto file = Host::Application::PersistentDataPath() + "/Yesterday.log";
    Files::Write(file, "sun at noon\nsnow at night\n");
    console.SetFilters({"sun"}, false);
    console.OpenFile(file);
    EXPECT_THAT(Shown(), ElementsAre("sun at noon"));
    console.SetFilters({"rain"}, false);
    console.StartLiveFeed();
    EXPECT_THAT(Shown(), ElementsAre("rain"));
}

TEST_F(ConsoleTest, SaysWhenTheDiskRefusesARecording) {
    auto folder = Host::Application::PersistentDataPath();
    Files::MakeFolder(folder);
    std::filesystem::create_symlink("/dev/full", folder + "/Log 24-01-01 00-00-00.log");
    Log({"before"});
    console.StartRecordingLog(true);
    EXPECT_EQ(status, "Could not write Log 24-01-01 00-00-00.log");
    EXPECT_FALSE(console.IsRecording());

    std::filesystem::create_symlink("/dev/full", folder + "/Partial 24-01-01 00-00-00.log");
    console.StartRecordingLog(false);
    Log({"during"});
    console.StopRecordingLog();
    EXPECT_TRUE(log.Has(LogLevel::Error, "The recording lacks its end: the disk has refused it."));
}

TEST_F(ConsoleTest, AGroupOfOwnFiltersIsEmptyAtFirst) {
    auto factory = ElementFactory::ForSection("Console");
    auto custom = std::make_shared<CustomStringSubFilter>(*factory, console.lineConfig);
    auto group = std::dynamic_pointer_cast<Foldout>(custom->GetVisualElement());
    ASSERT_TRUE(group);
    EXPECT_EQ(group->Text(), "Custom");
    EXPECT_TRUE(group->Children().empty());
    EXPECT_TRUE(custom->CurrentFilter().empty());
}

TEST_F(ConsoleTest, OnlyTheWholeWordThatWasTypedIsAFilter) {
    auto factory = ElementFactory::ForSection("Console");
    console.lineConfig->settings.predefinedFilters = {};
    auto filter = std::make_shared<StringFilter>(*factory, console.lineConfig, "Texts");
    auto group = filter->GetVisualElement();
    factory->Add(group);
    dynamic_cast<Toggle&>(*group->Children().front()).SetValue(true);
    for (auto text : {"r", "ra"}) dynamic_cast<TextField&>(*group->Children().back()).SetText(text);
    EXPECT_THAT(filter->CurrentFilter(), ElementsAre("ra"));
}

TEST(BufferTest, KeepsTheLastValuesInOrder) {
    Buffer<int> buffer(3);
    buffer.Add(1);
    EXPECT_EQ(buffer[0], 1);
    EXPECT_EQ(buffer[1], 0) << "never written";
    for (int value : {2, 3, 4}) buffer.Add(value);
    EXPECT_EQ(buffer.Count(), 3);
    EXPECT_EQ(buffer[0], 2);
    EXPECT_EQ(buffer[-1], 4);
    EXPECT_TRUE(std::ranges::equal(buffer.Items(), std::vector{2, 3, 4}));
}

class FpsGraphTest : public testing::Test {
protected:
    /// How many rows a column of the graph is high.
    int HeightOf(float time) {
        FrameTimeBuffer samples(240);
        samples.Add(time);
        FPSCounterSettings settings;
        settings.opacity = 1;
        FpsGraphDisplayer graph(settings, samples);
        graph.RedrawTexture();
        stats = graph.Stats();
        auto& picture = *graph.Texture();
        auto color = time < 0 ? settings.markerColor : settings.plotColor;
        int rows = 0;
        for (int y = 0; y < picture.Height(); ++y) {
            auto pixel = picture.Pixels().subspan(static_cast<size_t>(y * picture.Width()) * 4, 4);
            rows += pixel[0] == color.r && pixel[1] == color.g && pixel[2] == color.b;
        }
        return rows;
    }
    TestApp app;
    std::array<std::string, 2> stats;
};

TEST_F(FpsGraphTest, DrawsEachFrameByItsLength) {
    EXPECT_EQ(HeightOf(1 / 60.0f), 6);
    EXPECT_EQ(stats[0], "Low: 17ms/60 FPS High: 17ms/60 FPS");
    EXPECT_EQ(HeightOf(1 / 90.0f), 3);
    EXPECT_EQ(HeightOf(0.1f), 39);
    EXPECT_EQ(HeightOf(0.2f), 40);
    EXPECT_EQ(HeightOf(0), 0);
    EXPECT_EQ(HeightOf(FrameTimeBuffer::Marker), 39);
}

}  // namespace
