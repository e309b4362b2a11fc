#pragma once

#include <cstddef>
#include <cstdint>
#include <map>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>

#include "platform/storage/StorageEntries.h"

namespace platform {

/// Changes that are stored together or not at all, as they lie in the file: a header with checksums, then one
/// record for each change.
class StorageBatch {
public:
    /// Everything that was there before. Tells this program's version and which save it is that begins here.
    void Clear(std::string_view save = "");
    void Put(const std::string& key, const StorageValue& value);
    void Delete(const std::string& key);

    size_t Size() const { return bytes.size(); }
    /// Numbers say in which order batches count.
    std::string Finish(uint64_t number);

private:
    void Add(char kind, std::string_view text);
    std::string bytes;
};

/// A later version of the program wrote it: what this one would make of it is anybody's guess.
struct NewerStorage : std::runtime_error {
    NewerStorage() : std::runtime_error("A newer version of the program has written it.") {}
};

/// The batches found in files, by number.
class StorageBatches {
public:
    /// False when there is anything else in it. What it finds points into the bytes.
    bool Collect(std::span<const std::byte> bytes);
    bool IsEmpty() const { return found.empty(); }
    uint64_t LastNumber() const { return found.empty() ? 0 : found.rbegin()->first; }
    /// Which save the last beginning belongs to: empty for those that don't say, none without a beginning.
    std::optional<std::string_view> Save() const;
    StorageContent Read() const;  ///< throws NewerStorage

private:
    using Found = std::map<uint64_t, std::string_view>;
    Found::const_iterator Beginning() const;  ///< the end, when there is none

    /// By number. None for one that was there and is damaged.
    Found found;
};

}  // namespace platform
