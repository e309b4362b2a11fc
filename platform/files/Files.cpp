/*
 * Wraps POSIX calls and std::filesystem so that a failed read, write, move or deletion surfaces as
 * a FileError, with its problem derived from the system's error number. Both whole-file reads
 * share one template, and both whole-file writes go through NewFile, which swaps the finished file
 * in. Append() instead writes in place and cuts the file back on failure. The two existence tests
 * don't throw on a system error but answer false.
 */
#include "platform/files/Files.h"

#include <algorithm>
#include <cerrno>
#include <fcntl.h>
#include <sys/stat.h>
#include <system_error>
#include <unistd.h>

#include "platform/files/FileHandle.h"
#include "platform/files/NewFile.h"

namespace platform {
namespace {

/// January 1st, 1970, where Unix time begins, in the ticks of DateTime.
constexpr Ticks FirstFileDay(621'355'968'000'000'000);

// ENOTDIR counts as Missing: a parent in the path is a file, so nothing can exist below it.
FileProblem ProblemOf(int systemError) {
    switch (systemError) {
        case ENOENT:
        case ENOTDIR:
            return FileProblem::Missing;
        case EACCES:
        case EPERM:
        case EROFS:
        case EISDIR:  // the path is a folder
            return FileProblem::NoAccess;
        case ENOSPC:
        case EDQUOT:
        case EFBIG:  // the file exceeds the user's size limit
            return FileProblem::DiskFull;
        case EBUSY:
        case ETXTBSY:
        case EAGAIN:
            return FileProblem::Busy;
        case ENOMEM:
            return FileProblem::OutOfMemory;
        default:
            return FileProblem::Other;
    }
}

void ThrowIfFailed(const std::error_code& error, const std::filesystem::path& path) {
    if (error) throw FileError(path, error.value());
}

// Content needs elements of one byte, since sizes and offsets here count bytes.
template <class Content>
Content Read(const std::filesystem::path& path) {
    FileHandle file(open(path.c_str(), O_RDONLY | O_CLOEXEC));
    struct stat facts;
    if (!file.IsOpen() || fstat(file.Number(), &facts) != 0) throw FileError(path, errno);

    // Reads up to the end, not just the reported size: the file may grow while it is read, and some special
    // files report a size of 0.
    Content content;
    // The extra byte saves a resize. A file of 100 bytes gets a buffer of 101, so the first read
    // leaves room, and the second returns 0 and ends the loop.
    content.resize(static_cast<size_t>(facts.st_size) + 1);
    size_t filled = 0;
    while (true) {
        auto got = read(file.Number(), content.data() + filled, content.size() - filled);
        if (got < 0 && errno == EINTR) continue;
        if (got < 0) throw FileError(path, errno);
        if (got == 0) break;
        filled += static_cast<size_t>(got);
        // The buffer must never be full at the next read(): a request for 0 bytes returns 0, which
        // would look like the end of the file. A special file of size 0 starts with 1 byte, then
        // gets 4096, then 8192.
        if (filled == content.size()) content.resize(std::max<size_t>(4096, filled * 2));
    }
    content.resize(filled);
    return content;
}

}  // namespace

// The base class is initialized first, so the message is built before `path` is moved into the
// member.
FileError::FileError(std::filesystem::path path, int systemError)
    : std::runtime_error(path.string() + ": " + std::generic_category().message(systemError)),
      problem(ProblemOf(systemError)),
      path(std::move(path)) {}

std::string Files::ReadText(const std::filesystem::path& path) { return Read<std::string>(path); }
Bytes Files::ReadBytes(const std::filesystem::path& path) { return Read<Bytes>(path); }

void Files::Write(const std::filesystem::path& path, std::string_view text) {
    Write(path, std::as_bytes(std::span(text)));
}

void Files::Write(const std::filesystem::path& path, std::span<const std::byte> bytes) {
    // If Append() or Complete() throws, the destructor of `file` deletes the temporary file, and
    // the old content stays.
    NewFile file(path);
    file.Append(bytes);
    file.Complete();
}

void Files::Append(const std::filesystem::path& path, std::span<const std::byte> bytes) {
    // Without O_CREAT, a missing file is an error and isn't created.
    FileHandle file(open(path.c_str(), O_WRONLY | O_APPEND | O_CLOEXEC));
    struct stat before;
    if (!file.IsOpen() || fstat(file.Number(), &before) != 0) throw FileError(path, errno);
    try {
        file.Write(bytes, path);
    } catch (const FileError&) {
        // Removes what was written before the failure. The result is ignored because the caller
        // needs the first error, which is rethrown.
        static_cast<void>(!ftruncate(file.Number(), before.st_size));
        throw;
    }
}

bool Files::Exists(const std::filesystem::path& path) {
    std::error_code ignored;
    return std::filesystem::is_regular_file(path, ignored);
}

bool Files::Delete(const std::filesystem::path& path) {
    if (unlink(path.c_str()) == 0) return true;
    if (errno == ENOENT || errno == ENOTDIR) return false;
    throw FileError(path, errno);
}

void Files::Move(const std::filesystem::path& from, const std::filesystem::path& to) {
    if (to.has_parent_path()) MakeFolder(to.parent_path());
    std::error_code error;
    std::filesystem::rename(from, to, error);
    ThrowIfFailed(error, from);
}

DateTime Files::LastUse(const std::filesystem::path& path) {
    struct stat facts;
    if (stat(path.c_str(), &facts) != 0) throw FileError(path, errno);
    // A tick is 100 nanoseconds, so 250 ns become 2 ticks.
    return {FirstFileDay + std::chrono::seconds(facts.st_atim.tv_sec) + Ticks(facts.st_atim.tv_nsec / 100)};
}

void Files::SetLastUse(const std::filesystem::path& path, DateTime time) {
    auto passed = time.ticks - FirstFileDay;
    // Rounds down, not towards zero, because tv_nsec must not be negative. Half a second before
    // 1970 gives -1 second and 500,000,000 ns.
    auto seconds = std::chrono::floor<std::chrono::seconds>(passed);
    timespec times[2] = {};
    times[0].tv_sec = seconds.count();
    times[0].tv_nsec = (passed - seconds).count() * 100;
    // Leaves the modification time as it is.
    times[1].tv_nsec = UTIME_OMIT;
    if (utimensat(AT_FDCWD, path.c_str(), times, 0) != 0) throw FileError(path, errno);
}

bool Files::FolderExists(const std::filesystem::path& path) {
    std::error_code ignored;
    return std::filesystem::is_directory(path, ignored);
}

void Files::MakeFolder(const std::filesystem::path& path) {
    std::error_code error;
    std::filesystem::create_directories(path, error);
    ThrowIfFailed(error, path);
}

bool Files::DeleteFolder(const std::filesystem::path& path) {
    if (!FolderExists(path)) return false;
    std::error_code error;
    std::filesystem::remove_all(path, error);
    ThrowIfFailed(error, path);
    return true;
}

}  // namespace platform
