#pragma once

#include <filesystem>
#include <span>

#include "platform/files/FileHandle.h"
#include "platform/files/Files.h"

namespace platform {

/// A file that is being written. It takes its name, and the place of an older one, only when it is complete;
/// given up before that, it leaves nothing behind. A link stays, and the file that it leads to is replaced;
/// devices and pipes take what comes at once. Everything that fails throws FileError.
class NewFile {
public:
    explicit NewFile(std::filesystem::path target);  ///< makes missing folders
    ~NewFile();
    NewFile(const NewFile&) = delete;
    NewFile& operator=(const NewFile&) = delete;

    void Append(std::span<const std::byte> bytes);
    void Complete();

    /// Deletes what processes that were killed have left unfinished in the folder.
    static void DeleteLeftovers(const std::filesystem::path& folder);

private:
    bool TryToClaim(const std::filesystem::path& path);

    std::filesystem::path target;
    std::filesystem::path unfinished;  ///< none for a device
    FileHandle file;
};

}  // namespace platform
