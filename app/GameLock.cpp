#include "app/GameLock.h"

#include <cerrno>
#include <fcntl.h>
#include <sys/file.h>

#include "platform/files/Files.h"

GameLock::GameLock(const std::filesystem::path& folder) {
    std::error_code ignored;  // if the folder can't be created, nothing is stored, and no lock is needed
    std::filesystem::create_directories(folder, ignored);
    file = platform::FileHandle(open((folder / "running").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0666));
    if (file.IsOpen() && flock(file.Number(), LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) {
        throw GameRunning(
            "The game is running already. Close it first: two would spoil each other's progress.");
    }
}
