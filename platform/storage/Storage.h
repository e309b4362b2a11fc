#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <string>
#include <string_view>

#include "platform/core/Reachable.h"

namespace platform {

/// The device's key-value store. Changes are visible at once and reach the disk with Save(), when the
/// application pauses or quits, and at its end. A process killed at any moment keeps what was saved. An entry
/// has one of three types; read as another it gives the default. Main thread only.
class Storage : public Reachable<Storage> {
public:
    /// An empty path keeps everything in memory. A second file beside it mends damage; what can't be mended,
    /// or is another program's, is kept aside.
    explicit Storage(std::filesystem::path file);
    ~Storage();

    /// False when something is stored that can't be read now, for lack of permission, say. The store seems
    /// empty then, but nothing of it is written over: until the next start Save() fails.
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
    /// False, and a logged error, when the disk refuses; the changes are kept for the next time. While a
    /// batch is open, true only says that they will be written at its end.
    bool Save();

    /// What is changed while one is open reaches the disk as one, whoever asks for a save meanwhile:
    ///
    ///     Storage::Batch payment(Storage::Current());
    ///     unclaimed = 0;
    ///     money += reward;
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
