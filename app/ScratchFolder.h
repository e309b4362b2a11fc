#pragma once

#include <filesystem>

#include "platform/files/FileHandle.h"

/// An empty folder that is gone with the run that it was made for. The next run uses up what a killed one
/// left.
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
    platform::FileHandle lock;  ///< on the folder: somebody uses it
};
