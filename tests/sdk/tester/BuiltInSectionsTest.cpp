#include <fstream>
#include <gmock/gmock.h>

#include "platform/core/Clock.h"
#include "platform/core/EngineLog.h"
#include "platform/files/Files.h"
#include "sdk/tester/BuiltInFoldouts.h"
#include "sdk/util/Application.h"
#include "tests/support/FilledSection.h"
#include "tests/support/TestApp.h"

namespace Veltrane::TesterGUI {
namespace {

TEST(BuiltInSectionsTest, TimeRunsFasterThanTheSliderReaches) {
    TestApp app;
    TimeFoldout time;
    FilledSection section(time);
    section.Press("Time Scale=4");
    EXPECT_EQ(Clock::Current().Scale(), 4);
}

TEST(BuiltInSectionsTest, ClearingTheFilesSparesTheStoredValues) {
    TestApp app;
    LogCapture log;
    std::filesystem::path folder = Host::Application::PersistentDataPath();
    Files::MakeFolder(folder);
    for (auto name : {"storage", "storage-wal", "picture"}) std::ofstream(folder / name) << "x";
    CleanupFoldout cleanup;
    FilledSection section(cleanup);
    section.Press("Clear Persistent Data Path");
    std::vector<std::string> left;
    for (auto& entry : std::filesystem::directory_iterator(folder)) left.push_back(entry.path().filename());
    EXPECT_THAT(left, testing::UnorderedElementsAre("storage", "storage-wal"));
}

}  // namespace
}  // namespace Veltrane::TesterGUI
