#include "platform/files/NewFile.h"

#include <cerrno>
#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

// The content grows in a file named ".new-0" in the target's folder, so that the final rename stays on one
// disk. Its writer holds a lock on it. Whoever finds it locked takes ".new-1" and so on; whoever finds it
// unlocked was preceded by a process that was killed, and uses its file up. So no number of kills litters the
// folder.

namespace platform {

NewFile::NewFile(std::filesystem::path path) : target(std::move(path)) {
    auto folder = target.parent_path();
    if (!folder.empty()) Files::MakeFolder(folder);
    for (int number = 0; file < 0;) {
        unfinished = folder / (".new-" + std::to_string(number));
        if (!TryToClaim(unfinished)) ++number;
    }
}

/// False when somebody else writes there. True with `file` still closed means: try the same again.
bool NewFile::TryToClaim(const std::filesystem::path& path) {
    auto opened = open(path.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC | O_NOFOLLOW, 0666);
    if (opened < 0) throw FileError(target, errno);
    if (flock(opened, LOCK_EX | LOCK_NB) != 0) {
        auto error = errno;
        close(opened);
        if (error == EWOULDBLOCK) return false;
        throw FileError(target, error);
    }
    // Between the opening and the locking its writer may have completed it: then it is that one's target now.
    struct stat locked, named;
    auto isStillThere = fstat(opened, &locked) == 0 && stat(path.c_str(), &named) == 0 &&
                        locked.st_ino == named.st_ino && locked.st_dev == named.st_dev;
    if (!isStillThere) {
        close(opened);
        return true;
    }
    file = opened;
    if (ftruncate(file, 0) == 0) return true;
    auto error = errno;
    close(std::exchange(file, -1));
    throw FileError(target, error);
}

NewFile::~NewFile() {
    if (file < 0) return;
    unlink(unfinished.c_str());
    close(file);
}

void NewFile::Append(std::span<const std::byte> bytes) {
    while (!bytes.empty()) {
        auto written = write(file, bytes.data(), bytes.size());
        if (written < 0 && errno == EINTR) continue;
        if (written < 0) throw FileError(target, errno);
        bytes = bytes.subspan(static_cast<size_t>(written));
    }
}

void NewFile::Complete() {
    // On the disk before it has the name: after a power cut the name must not lead to an empty file.
    if (fsync(file) != 0 || rename(unfinished.c_str(), target.c_str()) != 0) throw FileError(target, errno);
    close(std::exchange(file, -1));
}

}  // namespace platform
