#include <gtest/gtest.h>

#include "platform/core/EngineLog.h"
#include "sdk/util/FileUtility.h"
#include "tests/support/TestApp.h"

using namespace Veltrane;
using Utility::FileUtility;
using Utility::TargetDirectory;

namespace {

constexpr auto Persistent = TargetDirectory::PersistentDataPath;
constexpr auto Shipped = TargetDirectory::StreamingAssets;

class FileUtilityTest : public testing::Test {
protected:
    std::filesystem::path PathTo(const char* name) { return Files::Current().Roots().persistent / name; }

    TestApp app;
    LogCapture log;
};

TEST_F(FileUtilityTest, ReachesEachFolder) {
    auto& roots = Files::Current().Roots();
    struct Case {
        TargetDirectory directory;
        std::string path;
    };
    for (auto& [directory, path] :
         {Case{TargetDirectory::Global, "a/b"}, Case{TargetDirectory::DataPath, roots.data / "a/b"},
          Case{Persistent, roots.persistent / "a/b"}, Case{TargetDirectory::Cache, roots.cache / "a/b"},
          Case{Shipped, roots.streamingAssets / "a/b"}}) {
        EXPECT_EQ(FileUtility::GetGlobalPathToFile("a/b", directory), path);
    }
    EXPECT_THROW(FileUtility::GetGlobalPathToFile("a", TargetDirectory(9)), ArgumentOutOfRangeError);
}

TEST_F(FileUtilityTest, WritesAndReads) {
    EXPECT_EQ(FileUtility::ReadTextFile("new/file", Persistent), std::nullopt);
    EXPECT_TRUE(FileUtility::WriteTextFile("new/file", "text", Persistent));
    EXPECT_EQ(FileUtility::ReadTextFile("new/file", Persistent), "text");
    EXPECT_EQ(FileUtility::ReadBinaryFile("new/file", Persistent)->size(), 4u);

    FileUtility::MoveFile("new/file", "other/file", Persistent);
    EXPECT_FALSE(FileUtility::FileExists("new/file", Persistent));
    EXPECT_TRUE(FileUtility::DirectoryExists("other", Persistent));
    FileUtility::WriteTextFile("new/file", "second", Persistent);
    FileUtility::MoveFile("new/file", "other/file", Persistent);
    EXPECT_TRUE(log.Has(LogLevel::Error, "Cannot move file to the occupied path."));
    EXPECT_EQ(FileUtility::ReadTextFile("other/file", Persistent), "text");

    FileUtility::DeleteFile("other/file", Persistent);
    FileUtility::DeleteDirectory("new", Persistent);
    FileUtility::DeleteDirectory("new", Persistent);
    EXPECT_FALSE(FileUtility::FileExists("other/file", Persistent));
    EXPECT_FALSE(FileUtility::DirectoryExists("new", Persistent));
}

TEST_F(FileUtilityTest, CallsBackOnceItIsWritten) {
    std::optional<std::string> seen;
    FileUtility::WriteTextFileAsync("file", "text", Persistent,
                                    [&] { seen = FileUtility::ReadTextFile("file", Persistent); });
    MainThread::Current().WaitForBackground();
    EXPECT_EQ(seen, "text");
}

TEST_F(FileUtilityTest, TheLastWriteOfSeveralStays) {
    for (int i = 0; i <= 50; ++i) FileUtility::WriteTextFileAsync("file", std::to_string(i), Persistent);
    MainThread::Current().WaitForBackground();
    EXPECT_EQ(FileUtility::ReadTextFile("file", Persistent), "50");
}

TEST_F(FileUtilityTest, ShippedFilesAreOnlyToBeRead) {
    Files::Write(Files::Current().Roots().streamingAssets / "a.txt", "line\nend");
    EXPECT_EQ(FileUtility::ReadTextFile("a.txt", Shipped), "line\nend");
    EXPECT_FALSE(FileUtility::WriteTextFile("a.txt", "other", Shipped));
    FileUtility::WriteBinaryFileAsync("a.txt", {}, Shipped);
    EXPECT_EQ(log.Texts(LogLevel::Error),
              std::vector<std::string>(2, "You can't write to Streaming assets in runtime!"));
    log.Clear();
    FileUtility::DeleteFile("a.txt", Shipped);
    FileUtility::MoveFile("a.txt", "b.txt", Shipped);
    FileUtility::CreateDirectory("folder", Shipped);
    FileUtility::DeleteDirectory("", Shipped);
    EXPECT_EQ(log.Texts(LogLevel::Error),
              std::vector<std::string>(4, "You can't modify Streaming Assets in runtime!"));
    EXPECT_EQ(FileUtility::ReadTextFile("a.txt", Shipped), "line\nend");
}

TEST_F(FileUtilityTest, EverydayProblemsAreQuietAndOthersAreNot) {
    FileUtility::WriteTextFile("file", "text", Persistent);
    EXPECT_FALSE(FileUtility::ReadTextFile("file/below", Persistent));
    EXPECT_FALSE(FileUtility::WriteTextFile("file/below", "x", Persistent));
    FileUtility::CreateDirectory("folder", Persistent);
    EXPECT_FALSE(FileUtility::ReadTextFile("folder", Persistent));
    EXPECT_FALSE(FileUtility::WriteTextFile("folder", "x", Persistent));
    FileUtility::DeleteFile("folder", Persistent);
    EXPECT_TRUE(FileUtility::DirectoryExists("folder", Persistent));
    EXPECT_THROW(FileUtility::WriteTextFile(std::string(300, 'x'), "x", Persistent), FileError);
    EXPECT_FALSE(FileUtility::WriteTextFile("", "x", TargetDirectory::Global));
    EXPECT_TRUE(log.Has(LogLevel::Error, "Can't get parent directory of target path "));
}

TEST(FileUtilityPathTest, JoinsPaths) {
    EXPECT_EQ(FileUtility::CombinePath({"a/", "b", "", "c"}), "a/b/c");
    EXPECT_EQ(FileUtility::FixPathFileProtocol("/data/x"), "file:///data/x");
    EXPECT_EQ(FileUtility::FixPathFileProtocol("https://x"), "https://x");
    EXPECT_EQ(FileUtility::GetErrorCodeFromHresult(FileUtility::GetHResultFromErrorCode(112)), 112);
}

}  // namespace
