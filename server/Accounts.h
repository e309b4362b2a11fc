#pragma once

#include <array>
#include <cstdint>
#include <filesystem>
#include <memory>
#include <optional>
#include <string>

struct sqlite3;

namespace MasterServer {

/// What is kept in place of a password: made slowly, with a salt of its own, so that who steals the file can
/// try only a few a second, and each for one account alone.
struct PasswordHash {
    static PasswordHash Make(const std::string& password);  ///< with a new salt; takes a quarter of a second
    bool Fits(const std::string& password) const;           ///< as long, whatever the answer

    std::array<uint8_t, 16> salt{};
    std::array<uint8_t, 32> hash{};
};

struct Account {
    int64_t id;
    std::string username;
    PasswordHash password;
};

/// The accounts on the disk. Throws std::runtime_error when the disk does not play along.
class Accounts {
public:
    explicit Accounts(const std::filesystem::path& file);
    ~Accounts();

    std::optional<Account> Find(const std::string& email) const;
    /// None when the name or the address is taken; letter case does not count.
    std::optional<int64_t> Create(const std::string& username, const std::string& email,
                                  const PasswordHash& password);

private:
    sqlite3* database = nullptr;
};

}  // namespace MasterServer
