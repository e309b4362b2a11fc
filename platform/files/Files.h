#pragma once

#include <cstddef>
#include <filesystem>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "platform/core/Clock.h"
#include "platform/core/Reachable.h"

namespace platform {

using Bytes = std::vector<std::byte>;

enum class FileProblem { Missing, NoAccess, DiskFull, Busy, OutOfMemory, Other };

class FileError : public std::runtime_error {
public:
    FileError(std::filesystem::path path, int systemError);
    FileProblem Problem() const { return problem; }
    const std::filesystem::path& Path() const { return path; }

private:
    FileProblem problem;
    std::filesystem::path path;
};

/// The folders that the program may know.
struct FileRoots {
    std::filesystem::path data;             ///< where the program itself lies
    std::filesystem::path persistent;       ///< survives restarts and updates
    std::filesystem::path cache;            ///< may be emptied by the system
    std::filesystem::path streamingAssets;  ///< shipped with the program, read only
};

/// Whole files, read and written at one go. Everything that fails throws FileError. Any thread.
class Files : public Reachable<Files> {
public:
    explicit Files(FileRoots roots) : roots(std::move(roots)) {}
    const FileRoots& Roots() const { return roots; }

    static std::string ReadText(const std::filesystem::path& path);
    static Bytes ReadBytes(const std::filesystem::path& path);
    /// Others see the old content or the new one, never a part of it, whenever the program ends. Makes
    /// missing folders.
    static void Write(const std::filesystem::path& path, std::string_view text);
    static void Write(const std::filesystem::path& path, std::span<const std::byte> bytes);
    /// At the end of a file that exists. When it fails, the file is as it was.
    static void Append(const std::filesystem::path& path, std::span<const std::byte> bytes);
    static bool Exists(const std::filesystem::path& path);  ///< a file, not a folder
    static bool Delete(const std::filesystem::path& path);  ///< false when there was none
    /// A file or a folder. Replaces a file that has the new name; makes missing folders.
    static void Move(const std::filesystem::path& from, const std::filesystem::path& to);
    /// When it was last read, in UTC. Many systems note that late or never: whoever needs it tells it.
    static DateTime LastUse(const std::filesystem::path& path);
    static void SetLastUse(const std::filesystem::path& path, DateTime time);

    static bool FolderExists(const std::filesystem::path& path);
    static void MakeFolder(const std::filesystem::path& path);  ///< and those above it
    /// With its content; false when there was none.
    static bool DeleteFolder(const std::filesystem::path& path);

private:
    FileRoots roots;
};

}  // namespace platform
