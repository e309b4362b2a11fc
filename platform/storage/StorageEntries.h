#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <variant>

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

/// What could be read of a store.
struct StorageContent {
    StorageEntries entries;
    bool isWhole = true;  ///< nothing is known to be lost
};

}  // namespace platform
