#include <cmath>
#include <csignal>
#include <fstream>
#include <gtest/gtest.h>
#include <limits>
#include <optional>
#include <sqlite3.h>
#include <sys/wait.h>
#include <unistd.h>

#include "platform/core/EngineLog.h"
#include "platform/storage/Storage.h"
#include "tests/support/TestFolder.h"

namespace platform {
namespace {

class StorageTest : public testing::Test {
protected:
    StorageTest() { Restart(); }
    void Restart() {
        storage.reset();
        storage.emplace(path);
    }
    void Overwrite(std::string_view content) {
        storage.reset();
        std::ofstream(path, std::ios::binary | std::ios::trunc) << content;
    }

    TestFolder folder;
    std::filesystem::path path = folder / "saves/store.db";
    LogCapture log;
    std::optional<Storage> storage;
};

TEST_F(StorageTest, KeepsEveryValueExactlyThroughARestart) {
    const std::string allBytes("a\0b\xC3\xBC\xF0\x9F\x9A\x97\xFF", 10);
    const float floats[] = {0.1f, -0.0f, 1e-45f, std::numeric_limits<float>::infinity(), 16777217.0f};
    storage->SetInt("lowest", std::numeric_limits<int32_t>::min());
    storage->SetString(allBytes, allBytes);
    storage->SetString("empty", "");
    storage->SetFloat("nan", std::nanf(""));
    for (int i = 0; i < 5; ++i) storage->SetFloat("float" + std::to_string(i), floats[i]);
    Restart();
    EXPECT_EQ(storage->GetInt("lowest"), std::numeric_limits<int32_t>::min());
    EXPECT_EQ(storage->GetString(allBytes), allBytes);
    EXPECT_EQ(storage->GetString("empty", "x"), "");
    EXPECT_TRUE(std::isnan(storage->GetFloat("nan")));
    for (int i = 0; i < 5; ++i) {
        auto value = storage->GetFloat("float" + std::to_string(i), 99);
        EXPECT_EQ(value, floats[i]);
        EXPECT_EQ(std::signbit(value), std::signbit(floats[i]));
    }
    EXPECT_TRUE(log.Entries().empty());
}

TEST_F(StorageTest, ReadAsAnotherTypeGivesTheDefault) {
    storage->SetInt("money", 5);
    EXPECT_EQ(storage->GetFloat("money", 1.5f), 1.5f);
    EXPECT_EQ(storage->GetString("money", "none"), "none");
    storage->SetString("money", "7");
    EXPECT_EQ(storage->GetInt("money", 3), 3);
    EXPECT_TRUE(storage->Has("money"));
}

TEST_F(StorageTest, DeletesForGood) {
    for (auto key : {"a", "b", "c"}) storage->SetInt(key, 1);
    Restart();
    storage->Delete("a");
    EXPECT_FALSE(storage->Has("a"));
    Restart();
    EXPECT_FALSE(storage->Has("a"));
    EXPECT_TRUE(storage->Has("b"));

    storage->DeleteAll();
    storage->SetInt("c", 2);
    EXPECT_FALSE(storage->Has("b"));
    Restart();
    EXPECT_FALSE(storage->Has("b"));
    EXPECT_EQ(storage->GetInt("c"), 2);
}

/// What a killed process had saved is there, whole: it writes the same number under two keys and tells it
/// once Save() has returned.
TEST_F(StorageTest, LosesNothingThatWasSavedWhenKilled) {
    storage.reset();
    int lastSaved = 0;
    for (int round = 0; round < 25; ++round) {
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        auto child = fork();
        if (child == 0) {
            Storage own(path);
            for (int i = lastSaved + 1;; ++i) {
                own.SetInt("first", i);
                own.SetString("text" + std::to_string(i % 50),
                              std::string(static_cast<size_t>(i % 5000), 'x'));
                own.SetInt("second", i);
                if (!own.Save() || write(ends[1], &i, sizeof i) != sizeof i) _exit(1);
            }
        }
        close(ends[1]);
        for (int saves = 0; saves < round * 7; ++saves)
            ASSERT_EQ(read(ends[0], &lastSaved, sizeof lastSaved), 4);
        kill(child, SIGKILL);
        int status = 0;
        waitpid(child, &status, 0);
        ASSERT_TRUE(WIFSIGNALED(status));
        while (read(ends[0], &lastSaved, sizeof lastSaved) == sizeof lastSaved) {
        }
        close(ends[0]);

        Storage reopened(path);
        EXPECT_GE(reopened.GetInt("first"), lastSaved);
        EXPECT_EQ(reopened.GetInt("first"), reopened.GetInt("second"));
        lastSaved = reopened.GetInt("first");
    }
    EXPECT_GT(lastSaved, 1000);
    EXPECT_TRUE(log.Entries().empty());
}

TEST_F(StorageTest, SetsAnUnusableFileAside) {
    for (int i = 0; i < 500; ++i) storage->SetString("key" + std::to_string(i), std::string(100, 'x'));
    storage.reset();
    std::ifstream file(path, std::ios::binary);
    std::string sound(std::istreambuf_iterator<char>(file), {});
    auto scrambled = sound;
    std::fill(scrambled.begin() + 4096, scrambled.end(), '\xAA');

    std::vector<std::string> unusable = {"no database at all, but long enough to look at",
                                         sound.substr(0, sound.size() / 2), scrambled};
    for (auto& content : unusable) {
        Overwrite(content);
        log.Clear();
        storage.emplace(path);
        EXPECT_FALSE(storage->Has("key1"));
        EXPECT_EQ(log.Count(LogLevel::Error), 1u);
        storage->SetInt("new", 1);
        Restart();
        EXPECT_EQ(storage->GetInt("new"), 1);
    }
    EXPECT_TRUE(std::filesystem::exists(path.string() + ".damaged"));
    EXPECT_TRUE(std::filesystem::exists(path.string() + ".damaged-3"));
}

TEST_F(StorageTest, LeavesAnotherProgramsDatabaseAlone) {
    Overwrite("");
    sqlite3* foreign = nullptr;
    ASSERT_EQ(sqlite3_open(path.c_str(), &foreign), SQLITE_OK);
    sqlite3_exec(foreign, "CREATE TABLE entries (name TEXT); INSERT INTO entries VALUES ('precious')", {}, {},
                 {});
    sqlite3_close(foreign);
    storage.emplace(path);
    storage->SetInt("a", 1);
    EXPECT_TRUE(storage->Save());
    EXPECT_EQ(log.Count(LogLevel::Error), 1u);

    ASSERT_EQ(sqlite3_open((path.string() + ".damaged").c_str(), &foreign), SQLITE_OK);
    EXPECT_EQ(sqlite3_exec(foreign, "SELECT name FROM entries", {}, {}, {}), SQLITE_OK);
    sqlite3_close(foreign);
}

/// Damage that shows only when the file grows: everything is still in memory and goes to a new file.
TEST_F(StorageTest, RescuesItselfFromDamageFoundWhileSaving) {
    storage->SetString("kept", "value");
    storage->SetString("large", std::string(100'000, 'x'));
    Restart();
    storage->Delete("large");
    storage.reset();
    {
        constexpr int FirstFreePage = 32;  // its place in the file's header
        std::fstream file(path, std::ios::binary | std::ios::in | std::ios::out);
        file.seekp(FirstFreePage) << "\x7F\x7F\x7F\x7F";
    }
    storage.emplace(path);
    EXPECT_EQ(storage->GetString("kept"), "value");
    storage->SetString("large", std::string(100'000, 'y'));
    EXPECT_TRUE(log.Entries().empty());
    EXPECT_TRUE(storage->Save());
    EXPECT_EQ(log.Count(LogLevel::Error), 1u);
    Restart();
    EXPECT_EQ(storage->GetString("kept"), "value");
    EXPECT_EQ(storage->GetString("large").size(), 100'000u);
}

TEST_F(StorageTest, KeepsChangesWhileTheDiskRefuses) {
    storage.reset();
    std::filesystem::remove_all(path.parent_path());
    std::filesystem::create_directories(path);  // a folder has its name
    storage.emplace(path);
    storage->SetInt("a", 1);
    EXPECT_FALSE(storage->Save());
    EXPECT_EQ(storage->GetInt("a"), 1);
    EXPECT_EQ(log.Count(LogLevel::Error), 2u);
    std::filesystem::remove(path);
    EXPECT_TRUE(storage->Save());
    Restart();
    EXPECT_EQ(storage->GetInt("a"), 1);
}

}  // namespace
}  // namespace platform
