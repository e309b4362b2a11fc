#include "platform/files/FileHandle.h"

#include <cerrno>
#include <csignal>
#include <unistd.h>

#include "platform/files/Files.h"

namespace platform {
namespace {

/// Ignores the signal SIGXFSZ, which ends the process when a file exceeds the user's size limit. The write
/// then fails with an error, as on a full disk.
void SurviveSizeLimit() {
    static const auto done = [] {
        struct sigaction current;
        auto isDefault = sigaction(SIGXFSZ, nullptr, &current) == 0 && current.sa_handler == SIG_DFL;
        return isDefault && std::signal(SIGXFSZ, SIG_IGN) != SIG_ERR;
    }();
    static_cast<void>(done);
}

}  // namespace

FileHandle::~FileHandle() {
    if (IsOpen()) close(number);
}

void FileHandle::Write(std::span<const std::byte> bytes, const std::filesystem::path& name) const {
    SurviveSizeLimit();
    while (!bytes.empty()) {
        auto written = write(number, bytes.data(), bytes.size());
        if (written < 0 && errno == EINTR) continue;
        if (written < 0) throw FileError(name, errno);
        bytes = bytes.subspan(static_cast<size_t>(written));
    }
}

}  // namespace platform
