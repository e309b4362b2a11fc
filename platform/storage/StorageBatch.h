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

/// Builds a batch: changes that are stored together or not at all. In the file, a batch is a header with
/// checksums, then one record for each change.
class StorageBatch {
public:
    /// Deletes all earlier entries. The record also holds the version of the format and `mark`, a random
    /// text. StorageFile writes the same mark into the file and its copy, to recognise that they belong
    /// together.
    void Clear(std::string_view mark = "");
    void Put(const std::string& key, const StorageValue& value);
    void Delete(const std::string& key);

    size_t Size() const { return bytes.size(); }
    /// Returns the bytes of the batch and begins a new one. Batches are applied in the order of their
    /// numbers.
    std::string Finish(uint64_t number);

private:
    void Add(char kind, std::string_view text);
    std::string bytes;
};

/// Thrown when a newer version of the program wrote the file, because this version could misread it.
struct NewerStorage : std::runtime_error {
    NewerStorage() : std::runtime_error("A newer version of the program has written it.") {}
};

/// Finds the batches in storage files and reads the entries from them.
class StorageBatches {
public:
    /// Adds all undamaged batches in `bytes`. The memory of `bytes` must outlive this object. Returns false
    /// if any bytes are damaged or belong to no batch.
    bool Collect(std::span<const std::byte> bytes);
    bool IsEmpty() const { return found.empty(); }
    uint64_t LastNumber() const { return found.empty() ? 0 : found.rbegin()->first; }
    /// The mark that the last StorageBatch::Clear() was given: empty in files of older versions. Returns
    /// nothing if no batch begins with Clear().
    std::optional<std::string_view> LastMark() const;
    /// Applies the batches in the order of their numbers, beginning with the last Clear(), and returns the
    /// entries. Throws NewerStorage if a newer version of the program wrote them.
    StorageContent Read() const;

private:
    using Found = std::map<uint64_t, std::string_view>;
    /// The last batch that begins with Clear(), or found.end() if there is none.
    Found::const_iterator Beginning() const;

    /// The records of each batch, by the batch's number. If the records are damaged, their data() is null.
    Found found;
};

}  // namespace platform
