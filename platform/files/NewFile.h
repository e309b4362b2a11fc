#pragma once

#include <filesystem>
#include <span>

#include "platform/files/FileHandle.h"
#include "platform/files/Files.h"

namespace platform {

/// Writes a file that appears only when it is complete. The content goes to a temporary file, which
/// Complete() renames to the target. This replaces an older file of that name. Without Complete(), the
/// destructor deletes the temporary file. If the target is a symbolic link, the link stays and the file it
/// points to is replaced. Devices and pipes get the content at once. Every failure throws a FileError.
class NewFile {
public:
    explicit NewFile(std::filesystem::path target);  ///< creates missing folders
    ~NewFile();
    NewFile(const NewFile&) = delete;
    NewFile& operator=(const NewFile&) = delete;

    void Append(std::span<const std::byte> bytes);
    void Complete();

    /// Deletes the temporary files that killed processes have left in the folder.
    static void DeleteLeftovers(const std::filesystem::path& folder);

private:
    bool TryToClaim(const std::filesystem::path& path);

    std::filesystem::path target;
    std::filesystem::path unfinished;  ///< path of the temporary file; empty for devices and pipes
    FileHandle file;
};

}  // namespace platform
