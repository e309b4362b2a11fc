#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>
#include <string_view>

#include "platform/core/Reachable.h"

namespace platform {

/// Stores values by key on this device, for example settings and progress. Changes are visible at once. They
/// are written to the disk by Save(), which is also called when the application pauses or quits, and by the
/// destructor. Saved values survive if the process is killed at any moment. Reading a value as another type
/// than it was set with returns the fallback. Main thread only.
class Storage : public Reachable<Storage> {
public:
    /// With an empty path, everything stays in memory. A copy beside the file is used to repair damage. A
    /// file that can't be repaired, or belongs to another program, is kept under another name.
    explicit Storage(std::filesystem::path file);
    ~Storage();

    /// False if there is a file that couldn't be read, for example for lack of permission. The storage is
    /// then empty, and Save() fails until the next start, so that the stored values aren't overwritten.
    bool CouldBeRead() const;

    int32_t GetInt(std::string_view key, int32_t fallback = 0) const;
    float GetFloat(std::string_view key, float fallback = 0) const;
    std::string GetString(std::string_view key, std::string_view fallback = "") const;
    void SetInt(std::string_view key, int32_t value);
    void SetFloat(std::string_view key, float value);
    void SetString(std::string_view key, std::string_view value);

    bool Has(std::string_view key) const;
    void Delete(std::string_view key);
    void DeleteAll();
    /// Writes all changes to the disk. On failure, logs an error and returns false; the next Save() tries
    /// again. While a Batch is open, only returns true: the changes are written when the batch ends.
    bool Save();

    /// Postpones every Save() until the batch ends, so that all changes made during the batch are stored
    /// together or not at all:
    ///
    ///     auto& storage = Storage::Current();
    ///     Storage::Batch payment(storage);
    ///     storage.SetInt("unclaimed", 0);
    ///     storage.SetInt("money", money + reward);
    class Batch {
    public:
        explicit Batch(Storage& storage);
        ~Batch();
        Batch(const Batch&) = delete;
        Batch& operator=(const Batch&) = delete;

    private:
        Storage& storage;
    };

private:
    struct Parts;
    bool Write();
    template <class T>
    const T* Find(std::string_view key) const;
    template <class T>
    void Set(std::string_view key, T value);

    std::unique_ptr<Parts> parts;
};

}  // namespace platform
