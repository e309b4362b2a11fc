#pragma once

#include <filesystem>
#include <stdexcept>

#include "platform/files/FileHandle.h"

/// Prevents two running games from using the same progress: each would undo what the player buys in the
/// other. The system releases the lock when the process ends, even after a crash.
class GameLock {
public:
    explicit GameLock(const std::filesystem::path& folder);  ///< throws GameRunning if the folder is in use

private:
    platform::FileHandle file;
};

class GameRunning : public std::runtime_error {
    using std::runtime_error::runtime_error;
};
