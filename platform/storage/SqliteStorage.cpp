#include "platform/storage/SqliteStorage.h"

#include <cmath>
#include <limits>
#include <memory>
#include <sqlite3.h>
#include <stdexcept>
#include <unistd.h>

// The SQLite type of a value is the type of the entry: INTEGER, REAL, or BLOB for a text, because texts may
// contain NULs. SQLite has no NaN, so NULL stands for it.

namespace platform {
namespace {

constexpr int ApplicationId = 0x56'53'54'4F;  // marks SQLite files of this program
constexpr int LongestWait = 250;              // ms to wait for another process that is writing

struct Closer {
    void operator()(sqlite3* database) const { sqlite3_close(database); }
    void operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }
};
using Database = std::unique_ptr<sqlite3, Closer>;
using Statement = std::unique_ptr<sqlite3_stmt, Closer>;

/// Goes to the next row. Returns false after the last one. If the file is damaged, returns false and sets
/// `isWhole` to false; other errors throw.
bool Step(sqlite3* database, sqlite3_stmt* statement, bool& isWhole) {
    auto result = statement ? sqlite3_step(statement) : sqlite3_errcode(database);
    if (result == SQLITE_ROW) return true;
    if (result == SQLITE_DONE) return false;
    auto isDamaged = result == SQLITE_CORRUPT || result == SQLITE_NOTADB || result == SQLITE_ERROR;
    if (!isDamaged) throw std::runtime_error(sqlite3_errmsg(database));
    return isWhole = false;
}

Statement Prepare(sqlite3* database, const char* sql) {
    sqlite3_stmt* statement = nullptr;
    sqlite3_prepare_v2(database, sql, -1, &statement, nullptr);
    return Statement(statement);
}

std::string Text(sqlite3_stmt* row, int column) {
    auto bytes = static_cast<const char*>(sqlite3_column_blob(row, column));
    return std::string(bytes, bytes + sqlite3_column_bytes(row, column));
}

StorageValue ValueOf(sqlite3_stmt* row, int column) {
    switch (sqlite3_column_type(row, column)) {
        case SQLITE_INTEGER:
            return sqlite3_column_int(row, column);
        case SQLITE_FLOAT:
            return static_cast<float>(sqlite3_column_double(row, column));
        case SQLITE_NULL:
            return std::numeric_limits<float>::quiet_NaN();
        default:
            return Text(row, column);
    }
}

StorageContent ReadAll(const std::string& address) {
    sqlite3* opened = nullptr;
    sqlite3_open_v2(address.c_str(), &opened, SQLITE_OPEN_READWRITE | SQLITE_OPEN_URI, nullptr);
    Database database(opened);
    sqlite3_busy_timeout(opened, LongestWait);
    // With exclusive access, SQLite doesn't create its shared index file, for which the disk may have no
    // room.
    sqlite3_exec(opened, "PRAGMA locking_mode = EXCLUSIVE", nullptr, nullptr, nullptr);

    StorageContent content;
    auto id = Prepare(opened, "PRAGMA application_id");
    if (!Step(opened, id.get(), content.isWhole) || sqlite3_column_int(id.get(), 0) != ApplicationId) {
        content.isWhole = false;  // the file belongs to another program
        return content;
    }
    auto rows = Prepare(opened, "SELECT key, value FROM entries");
    while (Step(opened, rows.get(), content.isWhole)) {
        content.entries.emplace(Text(rows.get(), 0), ValueOf(rows.get(), 1));
    }
    return content;
}

std::string AddressOf(const std::filesystem::path& path) {
    std::string address = "file:";
    for (unsigned char letter : std::filesystem::absolute(path).string()) {
        constexpr char Digits[] = "0123456789ABCDEF";
        auto isPlain =
            std::isalnum(letter) || letter == '/' || letter == '.' || letter == '-' || letter == '_';
        if (isPlain) {
            address += static_cast<char>(letter);
        } else {
            address += {'%', Digits[letter >> 4], Digits[letter & 15]};
        }
    }
    return address;
}

/// True if SQLite's log has changes that aren't in the file itself yet.
bool HasLog(const std::filesystem::path& path) {
    std::error_code none;
    return std::filesystem::file_size(path.string() + "-wal", none) > 0 && !none;
}

}  // namespace

bool IsSqlite(std::span<const std::byte> file) {
    return std::string_view(reinterpret_cast<const char*>(file.data()), file.size())
        .starts_with("SQLite format 3");
}

StorageContent ReadSqliteStorage(const std::filesystem::path& path) {
    // Without write access, SQLite can only read a file that is opened as "immutable". But it then ignores
    // the log, and would miss the latest changes. So open the file in this way only if it has no log.
    auto isReadOnly = access(path.c_str(), W_OK) != 0 || access(path.parent_path().c_str(), W_OK) != 0;
    return ReadAll(AddressOf(path) + (isReadOnly && !HasLog(path) ? "?immutable=1" : ""));
}

void RemoveSqliteLog(const std::filesystem::path& path) {
    std::error_code ignored;
    std::filesystem::remove(path.string() + "-wal", ignored);
    std::filesystem::remove(path.string() + "-shm", ignored);
}

}  // namespace platform
