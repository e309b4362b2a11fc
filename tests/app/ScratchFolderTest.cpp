#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include "app/ScratchFolder.h"
#include "platform/files/Files.h"
#include "tests/support/TestFolder.h"

using platform::Files;

TEST(ScratchFolderTest, GivesUpWhereNoneCanBeOpened) {
    TestFolder folder;
    rlimit before;
    getrlimit(RLIMIT_NOFILE, &before);
    rlimit none{0, before.rlim_max};
    setrlimit(RLIMIT_NOFILE, &none);
    EXPECT_THROW(ScratchFolder(folder.Path()), platform::FileError);
    setrlimit(RLIMIT_NOFILE, &before);
}

TEST(ScratchFolderTest, UsesUpWhatAKilledRunLeft) {
    TestFolder folder;
    std::filesystem::path first, second;
    {
        ScratchFolder used(folder.Path());
        ScratchFolder beside(folder.Path());
        first = used.Path();
        second = beside.Path();
        EXPECT_NE(first, second);
    }
    EXPECT_FALSE(Files::FolderExists(first));

    auto child = fork();
    if (child == 0) {
        ScratchFolder killed(folder.Path());
        Files::Write(killed.Path() / "deep/file", "left");
        _exit(0);  // ends like a killed program: no destructor runs
    }
    waitpid(child, nullptr, 0);
    ASSERT_TRUE(Files::Exists(first / "deep/file"));
    ScratchFolder next(folder.Path());
    EXPECT_EQ(next.Path(), first);
    EXPECT_TRUE(std::filesystem::is_empty(first));
}

TEST(ScratchFolderTest, TellsWhichSettingNamesNoFolder) {
    auto before = std::getenv("TMPDIR");
    std::string kept = before ? before : "";
    setenv("TMPDIR", "/nowhere", 1);
    std::string message;
    try {
        ScratchFolder folder;
    } catch (const std::exception& error) {
        message = error.what();
    }
    before ? setenv("TMPDIR", kept.c_str(), 1) : unsetenv("TMPDIR");
    EXPECT_EQ(message, "Temporary files can't be written: TMPDIR is \"/nowhere\", which is no folder.");
}
