#include "server/Accounts.h"

#include <algorithm>
#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <span>
#include <sqlite3.h>
#include <stdexcept>

namespace MasterServer {
namespace {

// The cost of scrypt: it works through 32 MB of memory, three times. Each account stores the
// `Kind` of its hash. To change these numbers, use another `Kind` for new accounts, and keep the old numbers
// to check the passwords of old ones.
constexpr uint64_t Blocks = 1 << 15, BlockSize = 8, Times = 3, MostMemory = 64 << 20;
constexpr int Kind = 1;

constexpr auto Tables = R"(
    PRAGMA journal_mode = WAL;
    CREATE TABLE IF NOT EXISTS accounts (
        id INTEGER PRIMARY KEY,
        username TEXT NOT NULL UNIQUE COLLATE NOCASE,
        email TEXT NOT NULL UNIQUE COLLATE NOCASE,
        kind INTEGER NOT NULL,
        salt BLOB NOT NULL,
        hash BLOB NOT NULL);)";

void Hash(const std::string& password, PasswordHash& into) {
    if (EVP_PBE_scrypt(password.data(), password.size(), into.salt.data(), into.salt.size(), Blocks,
                       BlockSize, Times, MostMemory, into.hash.data(), into.hash.size()) != 1)
        throw std::runtime_error("A password can't be hashed.");
}

/// An SQL statement. With() sets the value of its next parameter.
class Statement {
public:
    Statement(sqlite3* database, const char* sql) : database(database) {
        if (sqlite3_prepare_v2(database, sql, -1, &statement, nullptr) != SQLITE_OK) Fail();
    }
    ~Statement() { sqlite3_finalize(statement); }
    Statement(const Statement&) = delete;
    Statement& operator=(const Statement&) = delete;

    Statement& With(const std::string& text) {
        sqlite3_bind_text(statement, ++bound, text.data(), static_cast<int>(text.size()), SQLITE_TRANSIENT);
        return *this;
    }
    Statement& With(int number) {
        sqlite3_bind_int(statement, ++bound, number);
        return *this;
    }
    Statement& With(std::span<const uint8_t> bytes) {
        sqlite3_bind_blob(statement, ++bound, bytes.data(), static_cast<int>(bytes.size()), SQLITE_TRANSIENT);
        return *this;
    }
    /// Runs the statement up to its next row. Returns false if there is none, or if the statement
    /// violates a constraint of the table: then IsRefused() is true.
    bool Step() {
        auto result = sqlite3_step(statement);
        if (result != SQLITE_ROW && result != SQLITE_DONE && result != SQLITE_CONSTRAINT) Fail();
        isRefused = result == SQLITE_CONSTRAINT;
        return result == SQLITE_ROW;
    }
    bool IsRefused() const { return isRefused; }
    int64_t Number(int column) const { return sqlite3_column_int64(statement, column); }
    std::string Text(int column) const {
        return reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
    }
    void Read(int column, std::span<uint8_t> into) const {
        auto bytes = static_cast<const uint8_t*>(sqlite3_column_blob(statement, column));
        auto size = static_cast<size_t>(sqlite3_column_bytes(statement, column));
        std::copy_n(bytes, std::min(size, into.size()), into.begin());
    }

private:
    [[noreturn]] void Fail() const { throw std::runtime_error(sqlite3_errmsg(database)); }

    sqlite3* database;
    sqlite3_stmt* statement = nullptr;
    int bound = 0;
    bool isRefused = false;
};

}  // namespace

PasswordHash PasswordHash::Make(const std::string& password) {
    PasswordHash made;
    if (RAND_bytes(made.salt.data(), static_cast<int>(made.salt.size())) != 1)
        throw std::runtime_error("There is no secure chance.");
    Hash(password, made);
    return made;
}

bool PasswordHash::Fits(const std::string& password) const {
    PasswordHash tried{salt};
    Hash(password, tried);
    return CRYPTO_memcmp(tried.hash.data(), hash.data(), hash.size()) == 0;
}

Accounts::Accounts(const std::filesystem::path& file) {
    auto result = sqlite3_open(file.c_str(), &database);
    if (result == SQLITE_OK) result = sqlite3_exec(database, Tables, nullptr, nullptr, nullptr);
    if (result == SQLITE_OK) return;
    std::string reason = sqlite3_errmsg(database);
    sqlite3_close(database);
    throw std::runtime_error("The accounts in " + file.string() + " can't be opened: " + reason);
}

Accounts::~Accounts() { sqlite3_close(database); }

std::optional<Account> Accounts::Find(const std::string& email) const {
    Statement find(database, "SELECT id, salt, hash, username FROM accounts WHERE email = ?");
    if (!find.With(email).Step()) return std::nullopt;
    Account account{find.Number(0), find.Text(3), {}};
    find.Read(1, account.password.salt);
    find.Read(2, account.password.hash);
    return account;
}

std::optional<int64_t> Accounts::Create(const std::string& username, const std::string& email,
                                        const PasswordHash& password) {
    Statement insert(database,
                     "INSERT INTO accounts (username, email, kind, salt, hash) VALUES (?, ?, ?, ?, ?)");
    insert.With(username).With(email).With(Kind).With(password.salt).With(password.hash).Step();
    if (insert.IsRefused()) return std::nullopt;
    return sqlite3_last_insert_rowid(database);
}

}  // namespace MasterServer
