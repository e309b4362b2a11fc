#include "platform/files/NewFile.h"

#include <cerrno>
#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

// The content grows in a file named ".new-0" in the target's folder, so that the final rename stays on one
// disk. Its writer holds a lock on it. Whoever finds it locked, or can't open it because it is another
// user's, takes ".new-1" and so on; whoever finds it unlocked was preceded by a process that was killed, and
// uses its file up. So no number of kills litters the folder.

namespace platform {
namespace {

constexpr const char* Mark = ".new-";

bool IsTaken(const std::filesystem::path& path) {
    struct stat ignored;
    return lstat(path.c_str(), &ignored) == 0;
}

/// What takes the content itself instead of being replaced: a device, a pipe.
bool IsStream(const std::filesystem::path& path) {
    struct stat facts;
    return stat(path.c_str(), &facts) == 0 && !S_ISREG(facts.st_mode) && !S_ISDIR(facts.st_mode);
}

/// Where links lead, also when there is nothing yet: they stay, and what they name is replaced.
std::filesystem::path FollowLinks(std::filesystem::path path) {
    constexpr int Most = 40;  // as many as the system follows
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
        } catch (const FileError& error) {  // somebody may just have cleared the empty folder away
            if (error.Problem() != FileProblem::Missing || folder.empty() || ++removals > 10) throw;
            Files::MakeFolder(folder);
        }
    }
}

/// False when it is somebody else's. True with `file` still closed means: try the same again.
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
    // Between the opening and the locking its writer may have completed it: then it is that one's target now.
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
    // On the disk before it has the name: after a power cut the name must not lead to an empty file.
    if (fsync(file.Number()) != 0 || rename(unfinished.c_str(), target.c_str()) != 0) {
        throw FileError(target, errno);
    }
    file = FileHandle();
}

}  // namespace platform
