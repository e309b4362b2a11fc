#pragma once

#include <array>
#include <filesystem>

#include "platform/files/FileHandle.h"
#include "platform/storage/StorageEntries.h"

namespace platform {

/// The store on the disk. Everything that fails throws an exception and leaves what is stored as it was.
class StorageFile {
public:
    explicit StorageFile(std::filesystem::path path);

    /// Needs neither a lock nor new space. Nothing when there is no file yet.
    StorageContent Read();
    /// Others wait with their writing as long as it is open.
    FileHandle Lock() const;
    /// By somebody else, since it was last read or written here.
    bool WasChanged() const;
    /// All of the changes or none. The entries are what they lead to.
    void Write(const StorageChanges& changes, const StorageEntries& entries);
    /// Damaged in a place or of an older form: the next writing makes it new.
    bool NeedsRenewal() const { return needsRenewal; }

private:
    struct Copy {
        std::filesystem::path path;
        uintmax_t size = 0;
        uint64_t identity = 0;  ///< another one when the file was replaced

        bool operator==(const Copy&) const = default;
    };
    static Copy Look(const std::filesystem::path& path);
    void Renew(const StorageEntries& entries);
    void Append(const StorageChanges& changes, const StorageEntries& entries);

    std::array<Copy, 2> copies;
    uint64_t lastNumber = 0;
    std::string save;  ///< both copies tell it; another one in every run, so that a restored file is known
    uintmax_t renewedSize = 0;
    bool canAppend = false;  ///< the first copy is there and of today's form
    bool needsRenewal = false;
    bool mustBeKept = false;  ///< under another name, for there is more in it than could be read
};

}  // namespace platform
