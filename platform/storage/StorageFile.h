#pragma once

#include <filesystem>
#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <variant>

struct sqlite3;

namespace platform {

/// Finds texts in hashed containers without making a string of the key.
struct TextHash : std::hash<std::string_view> {
    using is_transparent = void;
};
using StorageValue = std::variant<int32_t, float, std::string>;
using StorageEntries = std::unordered_map<std::string, StorageValue, TextHash, std::equal_to<>>;

struct StorageChanges {
    bool isCleared = false;                                           ///< before the changes below
    std::unordered_set<std::string, TextHash, std::equal_to<>> keys;  ///< set or deleted
};

class StorageFileError : public std::runtime_error {
public:
    StorageFileError(const std::string& reason, bool isUnusable)
        : std::runtime_error(reason), isUnusable(isUnusable) {}
    bool isUnusable;  ///< damaged, or another program's: trying again is no use
};

/// The store on the disk: one SQLite table. Everything that fails throws StorageFileError.
class StorageFile {
public:
    explicit StorageFile(const std::filesystem::path& path);  ///< made when missing
    ~StorageFile();
    StorageFile(const StorageFile&) = delete;
    StorageFile& operator=(const StorageFile&) = delete;

    StorageEntries Read();
    /// All of the changes or none.
    void Write(const StorageChanges& changes, const StorageEntries& entries);

private:
    class Statement;
    void Prepare();
    void Run(const char* sql);

    sqlite3* database = nullptr;
};

}  // namespace platform
