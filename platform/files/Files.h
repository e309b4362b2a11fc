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

/// Paths of the application's folders.
struct FileRoots {
    std::filesystem::path data;             ///< the folder that contains the program
    std::filesystem::path persistent;       ///< for saved data, which restarts and updates keep
    std::filesystem::path cache;            ///< for data that the system may delete at any time
    std::filesystem::path streamingAssets;  ///< shipped with the program, read only
};

/// Reads and writes whole files, and manages files and folders. Every failure throws a FileError. Any thread
/// may use it.
class Files : public Reachable<Files> {
public:
    explicit Files(FileRoots roots) : roots(std::move(roots)) {}
    const FileRoots& Roots() const { return roots; }

    static std::string ReadText(const std::filesystem::path& path);
    static Bytes ReadBytes(const std::filesystem::path& path);
    /// Creates or replaces a file. Other programs see the old content or the new one, never a part of it,
    /// even if this process is killed. Creates missing folders.
    static void Write(const std::filesystem::path& path, std::string_view text);
    static void Write(const std::filesystem::path& path, std::span<const std::byte> bytes);
    /// Appends to an existing file. On failure, the file is unchanged.
    static void Append(const std::filesystem::path& path, std::span<const std::byte> bytes);
    static bool Exists(const std::filesystem::path& path);  ///< true for a file, false for a folder
    static bool Delete(const std::filesystem::path& path);  ///< false if there was no such file
    /// Moves a file or folder. Replaces a file at `to`, and creates missing folders.
    static void Move(const std::filesystem::path& from, const std::filesystem::path& to);
    /// When the file was last read, in UTC. Many systems update this time late or never. To rely on it, call
    /// SetLastUse() whenever you read the file.
    static DateTime LastUse(const std::filesystem::path& path);
    static void SetLastUse(const std::filesystem::path& path, DateTime time);

    static bool FolderExists(const std::filesystem::path& path);
    static void MakeFolder(const std::filesystem::path& path);  ///< creates missing parent folders, too
    /// Deletes a folder and its content. Returns false if there was no such folder.
    static bool DeleteFolder(const std::filesystem::path& path);

private:
    FileRoots roots;
};

}  // namespace platform
