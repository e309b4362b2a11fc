#include <cerrno>
#include <fstream>
#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <thread>

#include "platform/files/Files.h"
#include "platform/files/NewFile.h"
#include "tests/support/TestFolder.h"

namespace platform {
namespace {

using Names = std::set<std::string>;

FileProblem ProblemOf(const std::function<void()>& call) {
    try {
        call();
    } catch (const FileError& error) {
        return error.Problem();
    }
    ADD_FAILURE() << "Nothing failed.";
    return FileProblem::Other;
}

TEST(FilesTest, ReadsBackWhatWasWritten) {
    TestFolder folder;
    auto path = folder / "new/folders/file.txt";
    for (auto& text : {std::string("a\0b\r\nü", 7), std::string(), std::string(100'000, 'x')}) {
        Files::Write(path, text);
        EXPECT_EQ(Files::ReadText(path), text);
        EXPECT_EQ(Files::ReadBytes(path).size(), text.size());
    }
}

TEST(FilesTest, ReadsFilesThatTellNoSize) { EXPECT_FALSE(Files::ReadText("/proc/self/status").empty()); }

TEST(FilesTest, TellsErrorsApart) {
    TestFolder folder;
    Files::Write(folder / "file", "");
    EXPECT_EQ(ProblemOf([&] { Files::ReadText(folder / "none"); }), FileProblem::Missing);
    EXPECT_EQ(ProblemOf([&] { Files::ReadText(folder / "file/below"); }), FileProblem::Missing);
    EXPECT_EQ(ProblemOf([&] { Files::ReadText(folder.Path()); }), FileProblem::NoAccess);

    struct Case {
        int systemError;
        FileProblem problem;
    };
    for (auto [systemError, problem] :
         {Case{EACCES, FileProblem::NoAccess}, Case{EROFS, FileProblem::NoAccess},
          Case{ENOSPC, FileProblem::DiskFull}, Case{EDQUOT, FileProblem::DiskFull},
          Case{EBUSY, FileProblem::Busy}, Case{EIO, FileProblem::Other}}) {
        EXPECT_EQ(FileError("x", systemError).Problem(), problem) << systemError;
    }
}

TEST(FilesTest, ReplacesWhereALinkLeads) {
    TestFolder folder;
    Files::Write(folder / "elsewhere/target", "old");
    std::filesystem::create_symlink("elsewhere/target", folder / "link");
    std::filesystem::create_symlink("link", folder / "link to link");
    std::filesystem::create_symlink(folder / "new/target", folder / "dangling");
    Files::Write(folder / "link to link", "new");
    Files::Write(folder / "dangling", "new");
    EXPECT_TRUE(std::filesystem::is_symlink(folder / "link"));
    EXPECT_EQ(Files::ReadText(folder / "elsewhere/target"), "new");
    EXPECT_EQ(Files::ReadText(folder / "new/target"), "new");
}

TEST(FilesTest, WritesIntoWhatIsNoPlainFile) {
    TestFolder folder;
    auto pipe = folder / "pipe";
    ASSERT_EQ(mkfifo(pipe.c_str(), 0600), 0);
    std::string arrived;
    std::thread reader([&] { arrived = Files::ReadText(pipe); });
    Files::Write(pipe, "content");
    reader.join();
    EXPECT_EQ(arrived, "content");
    EXPECT_TRUE(std::filesystem::is_fifo(pipe));
    Files::Write("/dev/null", "nothing");
    EXPECT_TRUE(std::filesystem::is_character_file("/dev/null"));
}

TEST(FilesTest, FailedWriteLeavesTheOldContentAndNothingElse) {
    TestFolder folder;
    Files::Write(folder / "taken/content", "old");
    EXPECT_THROW(Files::Write(folder / "taken", "new"), FileError);
    EXPECT_EQ(Files::ReadText(folder / "taken/content"), "old");
    EXPECT_EQ(folder.Names(), Names{"taken"});

    Files::Write(folder / "file", "old");
    {
        NewFile(folder / "file").Append(std::as_bytes(std::span("given up")));
    }
    EXPECT_EQ(Files::ReadText(folder / "file"), "old");
    EXPECT_EQ(folder.Names(), (Names{"file", "taken"}));
}

TEST(FilesTest, UsesUpWhatAKilledWriterLeft) {
    TestFolder folder;
    Files::Write(folder / ".new-0", "half of something long");
    Files::Write(folder / "file", "whole");
    EXPECT_EQ(Files::ReadText(folder / "file"), "whole");
    EXPECT_EQ(folder.Names(), Names{"file"});
}

TEST(FilesTest, DeletesOnlyWhatNobodyWritesAnyMore) {
    TestFolder folder;
    NewFile running(folder / "file");
    Files::Write(folder / "kept", "");
    std::ofstream(folder / ".new-7") << "left by a killed one";
    NewFile::DeleteLeftovers(folder.Path());
    running.Complete();
    EXPECT_EQ(folder.Names(), (std::set<std::string>{"file", "kept"}));
    NewFile::DeleteLeftovers(folder / "missing");
}

TEST(FilesTest, WritesBesideWhatOthersLeft) {
    TestFolder folder;
    Files::MakeFolder(folder / ".new-0");  // can't be opened, like another user's file
    std::filesystem::create_symlink(folder / "elsewhere", folder / ".new-1");
    Files::Write(folder / "file", "whole");
    EXPECT_EQ(Files::ReadText(folder / "file"), "whole");
    EXPECT_EQ(folder.Names(), (Names{".new-0", ".new-1", "file"}));
}

TEST(FilesTest, FailsWhereFilesMayNotGrow) {
    TestFolder folder;
    Files::Write(folder / "file", "0123456789");
    rlimit before;
    getrlimit(RLIMIT_FSIZE, &before);
    rlimit small{15, before.rlim_max};
    setrlimit(RLIMIT_FSIZE, &small);
    auto bytes = std::as_bytes(std::span("longer than allowed"));
    auto appending = ProblemOf([&] { Files::Append(folder / "file", bytes); });
    auto writing = ProblemOf([&] { Files::Write(folder / "file", bytes); });
    setrlimit(RLIMIT_FSIZE, &before);
    EXPECT_EQ(appending, FileProblem::DiskFull);
    EXPECT_EQ(writing, FileProblem::DiskFull);
    EXPECT_EQ(Files::ReadText(folder / "file"), "0123456789");
    EXPECT_EQ(folder.Names(), Names{"file"});
}

TEST(FilesTest, ConcurrentWritersNeverMix) {
    TestFolder folder;
    auto path = folder / "file";
    Files::Write(path, std::string(20'000, 'a'));
    std::vector<std::thread> writers;
    for (char letter : {'a', 'b', 'c', 'd'}) {
        writers.emplace_back([&, letter] {
            for (int i = 0; i < 50; ++i) {
                Files::Write(path, std::string(20'000, letter));
                auto seen = Files::ReadText(path);
                EXPECT_EQ(seen, std::string(20'000, seen.at(0)));
            }
        });
    }
    for (auto& writer : writers) writer.join();
    EXPECT_EQ(folder.Names(), Names{"file"});
}

TEST(FilesTest, MovesAndDeletes) {
    TestFolder folder;
    Files::Write(folder / "a/file", "content");
    Files::Move(folder / "a/file", folder / "b/c/file");
    EXPECT_EQ(Files::ReadText(folder / "b/c/file"), "content");
    EXPECT_TRUE(Files::FolderExists(folder / "a"));
    EXPECT_FALSE(Files::Exists(folder / "a"));

    EXPECT_TRUE(Files::Delete(folder / "b/c/file"));
    EXPECT_FALSE(Files::Delete(folder / "b/c/file"));
    EXPECT_TRUE(Files::DeleteFolder(folder / "b"));
    EXPECT_FALSE(Files::DeleteFolder(folder / "b"));
    EXPECT_EQ(ProblemOf([&] { Files::Move(folder / "none", folder / "x"); }), FileProblem::Missing);
}

}  // namespace
}  // namespace platform
