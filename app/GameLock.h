#pragma once

#include <filesystem>
#include <stdexcept>

#include "platform/files/FileHandle.h"

/// One game at a time plays with what a player has: two would pay each other's purchases back. It ends with
/// its process, however that ends.
class GameLock {
public:
    explicit GameLock(const std::filesystem::path& folder);  ///< throws GameRunning

private:
    platform::FileHandle file;
};

class GameRunning : public std::runtime_error {
    using std::runtime_error::runtime_error;
};
