#pragma once

#include <array>
#include <cstdint>
#include <filesystem>
#include <memory>
#include <optional>
#include <string>

struct sqlite3;

namespace MasterServer {

/// The hash that is stored instead of a password. It takes long to compute, and each account has its own
/// salt. So a thief of the file can try only a few passwords per second, and only for one account at a
/// time.
struct PasswordHash {
    static PasswordHash Make(const std::string& password);  ///< with a new salt; takes a quarter of a second
    bool Fits(const std::string& password) const;           ///< takes as long as Make()

    std::array<uint8_t, 16> salt{};
    std::array<uint8_t, 32> hash{};
};

struct Account {
    int64_t id;
    std::string username;
    PasswordHash password;
};

/// The accounts, stored in an SQLite file. All functions throw std::runtime_error if the file can't be
/// read or written.
class Accounts {
public:
    explicit Accounts(const std::filesystem::path& file);
    ~Accounts();

    std::optional<Account> Find(const std::string& email) const;
    /// Returns the id of the new account, or nothing if the name or the e-mail address is taken. Upper
    /// and lower case make no difference.
    std::optional<int64_t> Create(const std::string& username, const std::string& email,
                                  const PasswordHash& password);

private:
    sqlite3* database = nullptr;
};

}  // namespace MasterServer
