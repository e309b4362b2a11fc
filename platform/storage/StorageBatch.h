#pragma once

#include <cstddef>
#include <cstdint>
#include <map>
#include <span>
#include <string>

#include "platform/storage/StorageEntries.h"

namespace platform {

/// Changes that are stored together or not at all, as they lie in the file: a header with checksums, then one
/// record for each change.
class StorageBatch {
public:
    void Clear();  ///< everything that was there before
    void Put(const std::string& key, const StorageValue& value);
    void Delete(const std::string& key);

    size_t Size() const { return bytes.size(); }
    /// Numbers say in which order batches count.
    std::string Finish(uint64_t number);

private:
    void Add(char kind, std::string_view text);
    std::string bytes;
};

/// The batches found in files, by number.
class StorageBatches {
public:
    /// False when there is anything else in it. What it finds points into the bytes.
    bool Collect(std::span<const std::byte> bytes);
    bool IsEmpty() const { return found.empty(); }
    uint64_t LastNumber() const { return found.empty() ? 0 : found.rbegin()->first; }
    StorageContent Read() const;

private:
    /// By number. None for one that was there and is damaged.
    std::map<uint64_t, std::string_view> found;
};

}  // namespace platform
