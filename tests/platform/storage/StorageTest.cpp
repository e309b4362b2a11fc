#include <cmath>
#include <csignal>
#include <cstring>
#include <fstream>
#include <gtest/gtest.h>
#include <limits>
#include <optional>
#include <sqlite3.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>
#include <zlib.h>

#include "platform/core/EngineLog.h"
#include "platform/files/Files.h"
#include "platform/storage/SqliteStorage.h"
#include "platform/storage/Storage.h"
#include "platform/storage/StorageBatch.h"
#include "platform/storage/StorageFile.h"
#include "tests/support/TestFolder.h"

namespace platform {
namespace {

class StorageTest : public testing::Test {
protected:
    StorageTest() {
        Files::MakeFolder(path.parent_path());
        Restart();
    }
    void Restart() {
        storage.reset();
        storage.emplace(path);
    }
    void Overwrite(const std::filesystem::path& file, std::string_view content) {
        storage.reset();
        std::ofstream(file, std::ios::binary | std::ios::trunc) << content;
    }
    /// Leaves an SQLite file as a killed program does: the last changes are only in the log beside the file.
    void StoreAsSqlite(std::string_view sql) {
        storage.reset();
        auto child = fork();
        if (child == 0) {
            sqlite3* database = nullptr;
            sqlite3_open(path.c_str(), &database);
            _exit(sqlite3_exec(database, sql.data(), {}, {}, {}));
        }
        int status = 0;
        waitpid(child, &status, 0);
        ASSERT_EQ(status, 0);
    }

    TestFolder folder;
    std::filesystem::path path = folder / "saves/store";
    std::filesystem::path copy = folder / "saves/store.copy";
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

TEST_F(StorageTest, ABatchReachesTheDiskAsOneWhoeverSavesMeanwhile) {
    storage->SetInt("unclaimed", 50);
    storage->Save();
    auto stored = [&] {
        Storage onDisk(path);
        return std::pair(onDisk.GetInt("unclaimed"), onDisk.GetInt("money"));
    };
    {
        Storage::Batch payment(*storage);
        storage->SetInt("unclaimed", 0);
        storage->Save();
        {
            Storage::Batch within(*storage);
            storage->SetInt("money", 50);
        }
        EXPECT_EQ(stored(), std::pair(50, 0));
    }
    EXPECT_EQ(stored(), std::pair(0, 50));
    storage->SetInt("money", 60);
    storage->Save();
    EXPECT_EQ(stored(), std::pair(0, 60));
}

/// A killed process loses nothing that it had saved. It writes the same number under two keys, and reports
/// the number once Save() has returned.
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

TEST_F(StorageTest, MendsEveryDamagedByte) {
    for (int i = 0; i < 4; ++i) {
        storage->SetInt("number" + std::to_string(i), i);
        storage->SetString("text", "text" + std::to_string(i));
        storage->Save();
    }
    storage.reset();
    auto sound = Files::ReadText(path);
    ASSERT_EQ(Files::ReadText(copy), sound);
    for (auto& damaged : {path, copy}) {
        for (size_t at = 0; at < sound.size(); at += 5) {
            auto content = sound;
            content[at] ^= 0x10;
            Overwrite(damaged, content);
            StorageFile file(path);
            auto read = file.Read();
            EXPECT_TRUE(read.isWhole) << at;
            EXPECT_EQ(read.entries.size(), 5u) << at;
            EXPECT_EQ(std::get<std::string>(read.entries["text"]), "text3") << at;
        }
        Overwrite(damaged, sound.substr(0, sound.size() / 2));
        Restart();
        EXPECT_EQ(storage->GetInt("number3"), 3);
        storage.reset();
        EXPECT_EQ(Files::ReadText(path), Files::ReadText(copy));
        sound = Files::ReadText(path);
    }
    EXPECT_TRUE(log.Entries().empty());
}

TEST_F(StorageTest, LosesOnlyWhatIsDamagedInBothFiles) {
    constexpr int Count = 1000;
    for (int i = 0; i < Count; ++i) storage->SetString("key" + std::to_string(i), std::string(100, 'x'));
    storage.reset();
    auto content = Files::ReadText(path);
    content[content.size() / 2] ^= 1;
    Overwrite(path, content);
    Overwrite(copy, content);
    Restart();
    int left = 0;
    for (int i = 0; i < Count; ++i) left += storage->Has("key" + std::to_string(i));
    EXPECT_GT(left, Count / 2);
    EXPECT_LT(left, Count);
    EXPECT_EQ(log.Count(LogLevel::Error), 1u);
    EXPECT_EQ(Files::ReadText(path.string() + ".damaged"), content);
    Restart();
    EXPECT_EQ(log.Count(LogLevel::Error), 1u);
}

TEST_F(StorageTest, GoesOnWhenOneFileIsMissingAndTheOtherDamaged) {
    for (auto& missing : {path, copy}) {
        auto& damaged = missing == path ? copy : path;
        storage->SetInt("lost", 1);
        storage.reset();
        std::filesystem::remove(missing);
        Overwrite(damaged, "not a letter of it is left");
        Restart();
        storage->SetInt("coins", 3);
        EXPECT_TRUE(storage->Save());
        Restart();
        EXPECT_EQ(storage->GetInt("coins"), 3);
        EXPECT_EQ(Files::ReadText(damaged.string() + ".damaged"), "not a letter of it is left");
    }
}

/// A file that was restored from a backup or from another device is used alone.
TEST_F(StorageTest, ARestoredFileIsNotMixedWithTheCopy) {
    storage->SetInt("day", 1);
    storage->SetInt("coins", 10);
    storage.reset();
    auto yesterday = Files::ReadText(path);
    Restart();
    storage->SetInt("day", 2);
    storage->SetInt("car", 1);
    for (int i = 0; i < 5; ++i) {
        storage->SetInt("coins", i);
        storage->Save();
    }
    Overwrite(path, yesterday);
    for (int round = 0; round < 2; ++round) {
        Restart();
        EXPECT_EQ(storage->GetInt("day"), 1);
        EXPECT_EQ(storage->GetInt("coins"), 10);
        EXPECT_FALSE(storage->Has("car"));
    }
    EXPECT_TRUE(log.Entries().empty());
}

/// Gives the content valid checksums, whatever its records contain.
std::string Sealed(std::string content) {
    constexpr size_t RecordsSum = 16, HeaderSum = 20, Records = 24;
    auto seal = [&](size_t at, std::string_view bytes) {
        auto sum = static_cast<uint32_t>(crc32_z(0, (const Bytef*)bytes.data(), bytes.size()));
        std::memcpy(&content[at], &sum, sizeof sum);
    };
    seal(RecordsSum, std::string_view(content).substr(Records));
    seal(HeaderSum, std::string_view(content).substr(0, HeaderSum));
    return content;
}

TEST_F(StorageTest, LeavesWhatANewerProgramWroteAsItIs) {
    storage.reset();
    StorageBatch batch;
    batch.Clear();
    batch.Put("coins", 10);
    auto content = batch.Finish(1);
    auto& version = content[24 + 5];  // the version follows the header, the kind and the text's length
    ASSERT_EQ(version++, 1);
    content = Sealed(content);
    Overwrite(path, content);
    Overwrite(copy, content);
    Restart();
    EXPECT_FALSE(storage->CouldBeRead());
    storage->SetInt("coins", 0);
    EXPECT_FALSE(storage->Save());
    EXPECT_EQ(Files::ReadText(path), content);
    EXPECT_EQ(Files::ReadText(copy), content);
}

/// Older programs stored files without a version.
TEST_F(StorageTest, ReadsFilesThatTellNoVersion) {
    storage.reset();
    constexpr std::string_view Old(
        "VKVB\x13\0\0\0\1\0\0\0\0\0\0\0"
        "@@@@####"
        "C\0\0\0\0I\5\0\0\0coins\7\0\0\0",
        43);
    auto content = Sealed(std::string(Old));
    Overwrite(path, content);
    Overwrite(copy, content);
    Restart();
    EXPECT_EQ(storage->GetInt("coins"), 7);
    EXPECT_TRUE(log.Entries().empty());
}

TEST_F(StorageTest, KeepsForeignFilesAside) {
    int count = 0;
    for (std::string content : {"no storage at all", "SQLite format 3 it is not"}) {
        Overwrite(path, content);
        std::filesystem::remove(copy);
        Restart();
        EXPECT_EQ(log.Count(LogLevel::Error), size_t(++count));
        storage->SetInt("new", count);
        Restart();
        EXPECT_EQ(storage->GetInt("new"), count);
        EXPECT_EQ(Files::ReadText(path.string() + (count == 1 ? ".damaged" : ".damaged-2")), content);
    }
    storage.reset();
    std::filesystem::remove(path);
    std::filesystem::remove(copy);
    StoreAsSqlite("CREATE TABLE entries (key, value); INSERT INTO entries VALUES ('precious', 1)");
    Restart();
    EXPECT_FALSE(storage->Has("precious"));
    sqlite3* foreign = nullptr;
    ASSERT_EQ(sqlite3_open((path.string() + ".damaged-3").c_str(), &foreign), SQLITE_OK);
    EXPECT_EQ(sqlite3_exec(foreign, "SELECT key FROM entries", {}, {}, {}), SQLITE_OK);
    sqlite3_close(foreign);
}

/// Keeps all files of this process from growing, as a full disk does.
class FullDisk {
public:
    FullDisk() {
        getrlimit(RLIMIT_FSIZE, &before);
        rlimit none{0, before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &none);
    }
    ~FullDisk() { setrlimit(RLIMIT_FSIZE, &before); }

private:
    rlimit before;
};

TEST_F(StorageTest, ReadsOnAFullDiskAndKeepsChangesUntilThereIsRoom) {
    storage->SetInt("progress", 7);
    {
        storage->Save();
        FullDisk full;
        Restart();
        EXPECT_EQ(storage->GetInt("progress"), 7);
        storage->SetInt("more", 1);
        EXPECT_FALSE(storage->Save());
        EXPECT_EQ(log.Count(LogLevel::Error), 1u);
    }
    EXPECT_EQ(StorageFile(path).Read().entries.size(), 1u);
    EXPECT_TRUE(storage->Save());
    Restart();
    EXPECT_EQ(storage->GetInt("progress"), 7);
    EXPECT_EQ(storage->GetInt("more"), 1);
}

constexpr auto OldStore =
    "PRAGMA journal_mode = WAL; PRAGMA application_id = 0x5653544F;"
    "CREATE TABLE entries (key BLOB PRIMARY KEY, value) WITHOUT ROWID;"
    "INSERT INTO entries VALUES (x'61', 5), (x'62', 0.5), (x'63', x'780079'), (x'64', NULL);";

TEST_F(StorageTest, ReadsFilesOfTheOldForm) {
    StoreAsSqlite(OldStore);
    {
        FullDisk full;
        Restart();
        EXPECT_EQ(storage->GetInt("a"), 5);
    }
    for (int round = 0; round < 2; ++round) {
        Restart();
        EXPECT_EQ(storage->GetInt("a"), 5);
        EXPECT_EQ(storage->GetFloat("b"), 0.5f);
        EXPECT_EQ(storage->GetString("c"), std::string("x\0y", 3));
        EXPECT_TRUE(std::isnan(storage->GetFloat("d")));
        storage->SetInt("new", 1);
    }
    storage.reset();
    EXPECT_FALSE(IsSqlite(Files::ReadBytes(path)));
    EXPECT_FALSE(std::filesystem::exists(path.string() + "-wal"));
}

TEST_F(StorageTest, WritesNothingOverWhatItCouldNotRead) {
    StoreAsSqlite(OldStore);
    sqlite3* other = nullptr;
    ASSERT_EQ(sqlite3_open(path.c_str(), &other), SQLITE_OK);
    sqlite3_exec(other, "PRAGMA locking_mode = EXCLUSIVE; BEGIN EXCLUSIVE", {}, {}, {});
    Restart();
    EXPECT_FALSE(storage->CouldBeRead());
    EXPECT_EQ(log.Count(LogLevel::Error), 1u);
    storage->SetInt("a", 0);
    EXPECT_FALSE(storage->Save());
    sqlite3_close(other);
    EXPECT_FALSE(storage->Save());
    Restart();
    EXPECT_TRUE(storage->CouldBeRead());
    EXPECT_EQ(storage->GetInt("a"), 5);
}

TEST_F(StorageTest, WritesOnceNothingIsInTheWay) {
    storage.reset();
    std::filesystem::create_directories(path);  // a folder with the file's name is in the way
    Restart();
    storage->SetInt("a", 1);
    EXPECT_FALSE(storage->CouldBeRead());
    EXPECT_FALSE(storage->Save());
    EXPECT_EQ(storage->GetInt("a"), 1);
    std::filesystem::remove(path);
    EXPECT_TRUE(storage->Save());
    std::filesystem::remove_all(path.parent_path());  // the folder is deleted while the program runs
    storage->SetInt("b", 2);
    EXPECT_TRUE(storage->Save());
    Restart();
    EXPECT_EQ(storage->GetInt("a"), 1);
    EXPECT_EQ(storage->GetInt("b"), 2);
}

TEST_F(StorageTest, SharesAFileWithAnotherProcess) {
    storage->SetInt("first", 1);
    storage->SetInt("both", 1);
    storage->Save();
    Storage other(path);
    for (int i = 2; i < 5; ++i) {
        storage->SetInt("first", i);
        other.SetInt("second", i);
        storage->SetInt("both", i);
        other.SetInt("both", -i);
        EXPECT_TRUE(storage->Save());
        EXPECT_TRUE(other.Save());
        EXPECT_EQ(other.GetInt("first"), i);
    }
    Restart();
    EXPECT_EQ(storage->GetInt("first"), 4);
    EXPECT_EQ(storage->GetInt("second"), 4);
    EXPECT_EQ(storage->GetInt("both"), -4);
}

TEST_F(StorageTest, FilesDoNotGrowForever) {
    for (int i = 0; i < 40; ++i) {
        storage->SetString("large", std::string(1'000'000, static_cast<char>('a' + i)));
        ASSERT_TRUE(storage->Save());
        EXPECT_LT(std::filesystem::file_size(path), 9'000'000u);
    }
    Restart();
    EXPECT_EQ(storage->GetString("large"), std::string(1'000'000, 'a' + 39));
}

}  // namespace
}  // namespace platform
