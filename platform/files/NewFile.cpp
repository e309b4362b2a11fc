#include "platform/files/NewFile.h"

#include <cerrno>
#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

// The temporary file is named ".new-0" and lies in the target's folder, so that the final rename stays on one
// disk. Its writer locks it. If it is locked by another process, or belongs to another user and can't be
// opened, ".new-1" is used, and so on. If it exists but isn't locked, its writer was killed, and the file is
// used again. So killed processes don't fill the folder with files.

namespace platform {
namespace {

constexpr const char* Mark = ".new-";

bool IsTaken(const std::filesystem::path& path) {
    struct stat ignored;
    return lstat(path.c_str(), &ignored) == 0;
}

/// True for devices and pipes. NewFile writes directly to them instead of replacing them.
bool IsStream(const std::filesystem::path& path) {
    struct stat facts;
    return stat(path.c_str(), &facts) == 0 && !S_ISREG(facts.st_mode) && !S_ISDIR(facts.st_mode);
}

/// Returns the path to which a symbolic link leads, even if no file exists there. So NewFile replaces that
/// file and not the link.
std::filesystem::path FollowLinks(std::filesystem::path path) {
    constexpr int Most = 40;  // links in a row; the system itself follows no more than this
    std::error_code error;
    for (int i = 0; i < Most && std::filesystem::is_symlink(path, error); ++i) {
        path = path.parent_path() / std::filesystem::read_symlink(path);
    }
    return path;
}

}  // namespace

NewFile::NewFile(std::filesystem::path path) : target(std::move(path)) {
    if (IsStream(target)) {
        file = FileHandle(open(target.c_str(), O_WRONLY | O_CLOEXEC | O_NOCTTY));
        if (!file.IsOpen()) throw FileError(target, errno);
        return;
    }
    target = FollowLinks(target);
    auto folder = target.parent_path();
    if (!folder.empty()) Files::MakeFolder(folder);
    for (int number = 0, removals = 0; !file.IsOpen();) {
        unfinished = folder / (Mark + std::to_string(number));
        try {
            if (!TryToClaim(unfinished)) ++number;
        } catch (const FileError& error) {  // another process may have deleted the empty folder
            if (error.Problem() != FileProblem::Missing || folder.empty() || ++removals > 10) throw;
            Files::MakeFolder(folder);
        }
    }
}

/// Creates and locks the temporary file. Returns false if another process or user has it. If this returns
/// true but `file` is still closed, another writer has just renamed the file: try the same path again.
bool NewFile::TryToClaim(const std::filesystem::path& path) {
    FileHandle opened(open(path.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC | O_NOFOLLOW | O_NONBLOCK, 0666));
    if (!opened.IsOpen()) {
        auto error = errno;
        auto isNoSpace = error == ENOSPC || error == EDQUOT || error == EMFILE || error == ENFILE;
        if (!isNoSpace && IsTaken(path)) return false;
        throw FileError(target, error);
    }
    if (flock(opened.Number(), LOCK_EX | LOCK_NB) != 0) {
        if (errno == EWOULDBLOCK) return false;
        throw FileError(target, errno);
    }
    // Between open() and flock(), another writer may have renamed this file to its target. Its content is
    // then complete and must not be changed.
    struct stat locked, named;
    auto isStillThere = fstat(opened.Number(), &locked) == 0 && stat(path.c_str(), &named) == 0 &&
                        locked.st_ino == named.st_ino && locked.st_dev == named.st_dev;
    if (!isStillThere) return true;
    if (!S_ISREG(locked.st_mode)) return false;
    if (ftruncate(opened.Number(), 0) != 0) throw FileError(target, errno);
    file = std::move(opened);
    return true;
}

void NewFile::DeleteLeftovers(const std::filesystem::path& folder) {
    std::error_code ignored;
    for (auto& entry : std::filesystem::directory_iterator(folder, ignored)) {
        if (!entry.path().filename().string().starts_with(Mark)) continue;
        FileHandle opened(open(entry.path().c_str(), O_WRONLY | O_CLOEXEC | O_NOFOLLOW | O_NONBLOCK));
        if (opened.IsOpen() && flock(opened.Number(), LOCK_EX | LOCK_NB) == 0) unlink(entry.path().c_str());
    }
}

NewFile::~NewFile() {
    if (file.IsOpen() && !unfinished.empty()) unlink(unfinished.c_str());
}

void NewFile::Append(std::span<const std::byte> bytes) { file.Write(bytes, target); }

void NewFile::Complete() {
    if (unfinished.empty()) {
        file = FileHandle();
        return;
    }
    // Write it to the disk before renaming it: after a power cut, the name must not lead to an empty file.
    if (fsync(file.Number()) != 0 || rename(unfinished.c_str(), target.c_str()) != 0) {
        throw FileError(target, errno);
    }
    file = FileHandle();
}

}  // namespace platform
