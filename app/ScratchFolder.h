#pragma once

#include <filesystem>

#include "platform/files/FileHandle.h"

/// An empty folder for temporary files. The destructor deletes it. If a program was killed before that,
/// the next one empties its folder and uses it again.
class ScratchFolder {
public:
    explicit ScratchFolder(const std::filesystem::path& parent = TemporaryFolder());
    ~ScratchFolder();
    ScratchFolder(const ScratchFolder&) = delete;
    ScratchFolder& operator=(const ScratchFolder&) = delete;

    const std::filesystem::path& Path() const { return path; }

private:
    static std::filesystem::path TemporaryFolder();
    bool TryToClaim();

    std::filesystem::path path;
    platform::FileHandle lock;  ///< held while the folder is in use
};
