#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <variant>

namespace platform {

/// Lets hashed containers with std::string keys find a std::string_view without creating a string.
struct TextHash : std::hash<std::string_view> {
    using is_transparent = void;
};
using StorageValue = std::variant<int32_t, float, std::string>;
using StorageEntries = std::unordered_map<std::string, StorageValue, TextHash, std::equal_to<>>;

struct StorageChanges {
    bool isCleared = false;  ///< all entries were deleted; `keys` has only later changes
    std::unordered_set<std::string, TextHash, std::equal_to<>> keys;  ///< of entries that were set or deleted
};

/// The entries that could be read from a storage file.
struct StorageContent {
    StorageEntries entries;
    bool isWhole = true;  ///< false if some entries are lost
};

}  // namespace platform
