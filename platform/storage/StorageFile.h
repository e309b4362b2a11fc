#pragma once

#include <array>
#include <filesystem>

#include "platform/files/FileHandle.h"
#include "platform/storage/StorageEntries.h"

namespace platform {

/// Reads and writes the file of a Storage, and a copy of it in case one of the two gets damaged. Every
/// failure throws an exception and leaves the stored entries unchanged.
class StorageFile {
public:
    explicit StorageFile(std::filesystem::path path);

    /// Reads all entries; none if there is no file yet. Works without Lock(), and when the disk is full.
    StorageContent Read();
    /// Keeps other processes from writing until the returned handle is destroyed. Waits for up to 5 seconds
    /// if another process is writing, then throws a FileError.
    FileHandle Lock() const;
    /// True if another process has changed the files since this object last read or wrote them.
    bool WasChanged() const;
    /// Stores all of the changes or none. `changes` has only the keys; the values are taken from `entries`,
    /// which holds all entries after the changes. Call Lock() before.
    void Write(const StorageChanges& changes, const StorageEntries& entries);
    /// True if the file or its copy is damaged, missing or of an older format. The next Write() then replaces
    /// both.
    bool NeedsRenewal() const { return needsRenewal; }

private:
    struct Copy {
        std::filesystem::path path;
        uintmax_t size = 0;
        uint64_t identity = 0;  ///< inode number; differs when the file was replaced

        bool operator==(const Copy&) const = default;
    };
    static Copy Look(const std::filesystem::path& path);
    void Renew(const StorageEntries& entries);
    void Append(const StorageChanges& changes, const StorageEntries& entries);

    /// The file and its copy after the last Read() or Write(). WasChanged() compares them with the disk.
    std::array<Copy, 2> copies;
    uint64_t lastNumber = 0;
    /// Random bytes at the start of both files. The first Write() of each run replaces both files and gives
    /// them a new mark. If their marks differ, one file is outdated, for example restored from a
    /// backup: Read() then uses only one.
    std::string mark;
    /// Bytes of the file when it was last replaced. Write() replaces it again when it has grown far beyond
    /// this size.
    uintmax_t renewedSize = 0;
    /// True if the file exists and has the current format. Otherwise Write() must replace it.
    bool canAppend = false;
    bool needsRenewal = false;
    /// True if some entries couldn't be read. Renew() then first keeps the old files under other names.
    bool mustBeKept = false;
};

}  // namespace platform
