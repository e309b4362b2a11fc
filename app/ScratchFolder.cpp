#include "app/ScratchFolder.h"

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <fcntl.h>
#include <stdexcept>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include "platform/files/Files.h"

using platform::FileError;
using platform::FileHandle;

ScratchFolder::ScratchFolder(const std::filesystem::path& parent) {
    auto name = (parent / "veltrane-").string() + std::to_string(geteuid());
    for (int number = 0; !lock.IsOpen(); ++number) {
        path = name + '-' + std::to_string(number);
        if (!TryToClaim()) continue;
        for (auto& left : std::filesystem::directory_iterator(path)) std::filesystem::remove_all(left);
    }
}

ScratchFolder::~ScratchFolder() {
    std::error_code ignored;
    std::filesystem::remove_all(path, ignored);
}

std::filesystem::path ScratchFolder::TemporaryFolder() {
    std::error_code error;
    auto folder = std::filesystem::temp_directory_path(error);
    if (!error) return folder;
    // The environment variables that std::filesystem::temp_directory_path() reads
    for (auto variable : {"TMPDIR", "TMP", "TEMP", "TEMPDIR"}) {
        if (auto chosen = std::getenv(variable)) {
            throw std::runtime_error(std::string("Temporary files can't be written: ") + variable + " is \"" +
                                     chosen + "\", which is no folder.");
        }
    }
    throw std::runtime_error("Temporary files can't be written: there is no folder /tmp.");
}

/// Creates the folder `path` if it is missing, and locks it. False if it belongs to another user, or if
/// another program uses it.
bool ScratchFolder::TryToClaim() {
    constexpr mode_t OnlyForThisUser = 0700;
    if (mkdir(path.c_str(), OnlyForThisUser) != 0 && errno != EEXIST) throw FileError(path, errno);
    FileHandle opened(open(path.c_str(), O_RDONLY | O_DIRECTORY | O_NOFOLLOW | O_CLOEXEC));
    auto isLocked = opened.IsOpen() && flock(opened.Number(), LOCK_EX | LOCK_NB) == 0;
    // These errors mean that the folder belongs to another user, is in use, or was just removed. The caller
    // then tries another folder. Any other error is thrown.
    constexpr int Theirs[] = {EACCES, EWOULDBLOCK, ENOENT, ENOTDIR, ELOOP};
    if (!isLocked && std::ranges::count(Theirs, errno) == 0) throw FileError(path, errno);
    struct stat locked, named;
    auto isMine = isLocked && fstat(opened.Number(), &locked) == 0 && locked.st_uid == geteuid() &&
                  stat(path.c_str(), &named) == 0 && named.st_ino == locked.st_ino;
    if (isMine) lock = std::move(opened);
    return isMine;
}
