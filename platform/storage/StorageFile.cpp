#include "platform/storage/StorageFile.h"

#include <cmath>
#include <limits>
#include <sqlite3.h>

// The value's own SQLite type tells the entry's: INTEGER, REAL, or BLOB for a text, which may hold NULs.
// SQLite has no NaN, so NULL stands for it.
//
// Changes go to a write-ahead log that each opening reads: a process killed while writing leaves either the
// whole transaction there or nothing that counts. The log isn't forced onto the disk with each transaction,
// which would cost a frame; after a power cut the last ones may be missing, and the file is still sound.

namespace platform {
namespace {

constexpr int ApplicationId = 0x56'53'54'4F;  // marks the file as ours
constexpr int LongestWait = 1000;             // ms, for another process that is writing

[[noreturn]] void Throw(sqlite3* database) {
    auto code = sqlite3_errcode(database) & 0xFF;
    auto isUnusable = code == SQLITE_CORRUPT || code == SQLITE_NOTADB || code == SQLITE_ERROR;
    throw StorageFileError(sqlite3_errmsg(database), isUnusable);
}

}  // namespace

class StorageFile::Statement {
public:
    Statement(sqlite3* database, const char* sql) : database(database) {
        if (sqlite3_prepare_v2(database, sql, -1, &statement, nullptr) != SQLITE_OK) Throw(database);
    }
    ~Statement() { sqlite3_finalize(statement); }
    Statement(const Statement&) = delete;
    Statement& operator=(const Statement&) = delete;

    void Bind(int place, const std::string& text) {
        sqlite3_bind_blob64(statement, place, text.data(), text.size(), SQLITE_STATIC);
    }
    void Bind(int place, int32_t value) { sqlite3_bind_int(statement, place, value); }
    void Bind(int place, float value) { sqlite3_bind_double(statement, place, value); }

    bool Step() {  ///< to the next row, if there is one
        auto result = sqlite3_step(statement);
        if (result != SQLITE_ROW && result != SQLITE_DONE) Throw(database);
        return result == SQLITE_ROW;
    }
    void Run() {
        Step();
        sqlite3_reset(statement);
    }

    int Int(int column) { return sqlite3_column_int(statement, column); }
    std::string Text(int column) {
        auto bytes = static_cast<const char*>(sqlite3_column_blob(statement, column));
        return std::string(bytes, bytes + sqlite3_column_bytes(statement, column));
    }
    StorageValue Value(int column) {
        switch (sqlite3_column_type(statement, column)) {
            case SQLITE_INTEGER:
                return Int(column);
            case SQLITE_FLOAT:
                return static_cast<float>(sqlite3_column_double(statement, column));
            case SQLITE_NULL:
                return std::numeric_limits<float>::quiet_NaN();
            default:
                return Text(column);
        }
    }

private:
    sqlite3* database;
    sqlite3_stmt* statement = nullptr;
};

StorageFile::StorageFile(const std::filesystem::path& path) {
    try {
        if (sqlite3_open(path.c_str(), &database) != SQLITE_OK) Throw(database);
        Prepare();
    } catch (...) {
        sqlite3_close(database);
        throw;
    }
}

StorageFile::~StorageFile() { sqlite3_close(database); }

void StorageFile::Prepare() {
    sqlite3_busy_timeout(database, LongestWait);
    Run("PRAGMA journal_mode = WAL");
    Run("PRAGMA synchronous = NORMAL");
    if (Statement tables(database, "SELECT 1 FROM sqlite_master"); tables.Step()) {
        Statement id(database, "PRAGMA application_id");
        if (id.Step() && id.Int(0) == ApplicationId) return;
        throw StorageFileError("it belongs to another program", true);
    }
    auto setId = "PRAGMA application_id = " + std::to_string(ApplicationId);
    Run("BEGIN IMMEDIATE");
    Run("CREATE TABLE IF NOT EXISTS entries (key BLOB PRIMARY KEY, value) WITHOUT ROWID");
    Run(setId.c_str());
    Run("COMMIT");
}

void StorageFile::Run(const char* sql) { Statement(database, sql).Run(); }

StorageEntries StorageFile::Read() {
    StorageEntries entries;
    Statement rows(database, "SELECT key, value FROM entries");
    while (rows.Step()) entries.emplace(rows.Text(0), rows.Value(1));
    return entries;
}

void StorageFile::Write(const StorageChanges& changes, const StorageEntries& entries) {
    struct Transaction {
        explicit Transaction(StorageFile& file) : file(file) { file.Run("BEGIN IMMEDIATE"); }
        ~Transaction() {
            if (!sqlite3_get_autocommit(file.database)) sqlite3_exec(file.database, "ROLLBACK", {}, {}, {});
        }
        StorageFile& file;
    } transaction(*this);

    if (changes.isCleared) Run("DELETE FROM entries");
    Statement remove(database, "DELETE FROM entries WHERE key = ?");
    Statement put(database, "INSERT OR REPLACE INTO entries VALUES (?, ?)");
    for (auto& key : changes.keys) {
        auto entry = entries.find(key);
        auto& statement = entry == entries.end() ? remove : put;
        statement.Bind(1, key);
        if (entry != entries.end()) std::visit([&](auto& value) { put.Bind(2, value); }, entry->second);
        statement.Run();
    }
    Run("COMMIT");
}

}  // namespace platform
