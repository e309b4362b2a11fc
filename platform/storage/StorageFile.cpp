#include "platform/storage/StorageFile.h"

#include <cerrno>
#include <fcntl.h>
#include <random>
#include <string>
#include <sys/file.h>
#include <sys/stat.h>
#include <thread>

#include "platform/core/EngineLog.h"
#include "platform/files/Files.h"
#include "platform/files/NewFile.h"
#include "platform/storage/SqliteStorage.h"
#include "platform/storage/StorageBatch.h"

// All entries are in memory, so the disk only has to keep the changes. Each write appends one batch to the
// file, and the same batch to a copy beside it. Reading takes every intact batch from either file, in the
// order of their numbers. So if a process is killed while writing, its last batch is stored as a whole or not
// at all, and what is damaged in one file is read from the other.
//
// Both files begin with the same random mark, which is new in every run. If the user restores yesterday's
// file from a backup, the marks differ. Then the copy is ignored, unless only the copy is intact. So
// yesterday's entries don't mix with today's.
//
// When the files have grown far beyond the size of the entries, they are replaced, one after the other, by
// new ones that hold only the entries.
//
// Appended batches aren't forced onto the disk, because that would take longer than a frame. After a power
// cut the last batches may be missing, but the earlier ones are intact.

namespace platform {
namespace {

constexpr auto LongestWait = std::chrono::seconds(5);  // to wait for another process that is writing
// Bytes. Appended batches make the file grow. It is replaced by a compact one when its size exceeds three
// times that of the last compact file, plus SpareSize.
constexpr uintmax_t SpareSize = 4'000'000;
// Bytes per batch in a new file: damage in one place loses only one batch.
constexpr size_t PartSize = 16'384;

/// Keeps a damaged file under a free name, so that somebody can examine it. Does nothing if there is no file.
void KeepAside(const std::filesystem::path& path) {
    if (!std::filesystem::exists(path)) return;
    auto aside = path;
    aside += ".damaged";
    for (int number = 2; std::filesystem::exists(aside); ++number) {
        if (std::filesystem::equivalent(path, aside)) return;
        aside = path;
        aside += ".damaged-" + std::to_string(number);
    }
    std::error_code noLinks;
    std::filesystem::create_hard_link(std::filesystem::canonical(path), aside, noLinks);
    if (noLinks) std::filesystem::copy_file(path, aside);
    std::filesystem::create_hard_link(path.string() + "-wal", aside.string() + "-wal", noLinks);
    EngineLog::Warning("The damaged storage file is kept as " + aside.string() + ".");
}

std::string NewMark() {
    std::random_device chance;
    std::string mark(8, '\0');
    for (auto& letter : mark) letter = static_cast<char>(chance());
    return mark;
}

}  // namespace

StorageFile::StorageFile(std::filesystem::path path) {
    copies[0].path = std::move(path);
    copies[1].path = copies[0].path.string() + ".copy";
}

StorageFile::Copy StorageFile::Look(const std::filesystem::path& path) {
    struct stat facts;
    if (stat(path.c_str(), &facts) != 0) return {path};
    return {path, static_cast<uintmax_t>(facts.st_size), facts.st_ino};
}

bool StorageFile::WasChanged() const {
    return Look(copies[0].path) != copies[0] || Look(copies[1].path) != copies[1];
}

StorageContent StorageFile::Read() {
    std::array<Bytes, 2> bytes;
    std::exception_ptr failure;
    for (size_t i = 0; i < copies.size(); ++i) {
        copies[i] = Look(copies[i].path);
        try {
            bytes[i] = Files::ReadBytes(copies[i].path);
            copies[i].size = bytes[i].size();
        } catch (const FileError& error) {
            if (error.Problem() != FileProblem::Missing) failure = std::current_exception();
        }
    }
    StorageBatches batches, copy;
    auto isSound = batches.Collect(bytes[0]);
    auto isOurs = !batches.IsEmpty();
    isSound &= copy.Collect(bytes[1]);
    auto haveSameMark = !batches.LastMark() || !copy.LastMark() || batches.LastMark() == copy.LastMark();
    if (haveSameMark) {
        batches.Collect(bytes[1]);
    } else if (!batches.Read().isWhole && copy.Read().isWhole) {
        batches = copy;
    }
    if (batches.IsEmpty() && failure) std::rethrow_exception(failure);

    StorageContent content;
    auto isOld = batches.IsEmpty() && IsSqlite(bytes[0]);
    if (isOld) {
        content = ReadSqliteStorage(copies[0].path);
        // SQLite may have changed the file while reading. WasChanged() must not take this for a change by
        // another process.
        copies[0] = Look(copies[0].path);
    } else if (!bytes[0].empty() || !bytes[1].empty()) {
        content = batches.Read();
    }
    canAppend = isOurs;
    needsRenewal = !isSound || bytes[0] != bytes[1];
    mustBeKept = !content.isWhole || (!isOurs && !isOld && !bytes[0].empty());
    lastNumber = batches.LastNumber();
    return content;
}

FileHandle StorageFile::Lock() const {
    auto folder = copies[0].path.parent_path();
    if (folder.empty()) folder = ".";
    Files::MakeFolder(folder);
    FileHandle lock(open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC));
    auto start = std::chrono::steady_clock::now();
    while (flock(lock.Number(), LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) {
        if (std::chrono::steady_clock::now() - start > LongestWait) throw FileError(copies[0].path, EBUSY);
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return lock;
}

void StorageFile::Write(const StorageChanges& changes, const StorageEntries& entries) {
    auto isWasteful = copies[0].size > SpareSize + 3 * renewedSize;
    if (!canAppend || needsRenewal || isWasteful || mark.empty()) {
        try {
            return Renew(entries);
        } catch (const std::exception&) {
            // The disk may have no room for new files, but enough to append the changes.
            if (!canAppend || (!changes.isCleared && changes.keys.empty())) throw;
        }
    }
    Append(changes, entries);
}

void StorageFile::Renew(const StorageEntries& entries) {
    if (mustBeKept) {  // keep both files: each may hold entries that the other has lost
        for (auto& copy : copies) KeepAside(copy.path);
    }
    auto number = lastNumber;
    std::string content;
    StorageBatch batch;
    auto newMark = NewMark();
    batch.Clear(newMark);
    for (auto& [key, value] : entries) {
        batch.Put(key, value);
        if (batch.Size() >= PartSize) content += batch.Finish(++number);
    }
    if (batch.Size() > 0) content += batch.Finish(++number);

    Files::Write(copies[0].path, content);
    RemoveSqliteLog(copies[0].path);
    copies[0] = Look(copies[0].path);
    mark = newMark;
    lastNumber = number;
    renewedSize = content.size();
    canAppend = true;
    needsRenewal = mustBeKept = false;
    try {
        Files::Write(copies[1].path, content);
    } catch (const FileError&) {
        needsRenewal = true;  // the entries are stored; the copy is missing or outdated
    }
    copies[1] = Look(copies[1].path);
}

void StorageFile::Append(const StorageChanges& changes, const StorageEntries& entries) {
    StorageBatch batch;
    if (changes.isCleared) batch.Clear(mark);
    for (auto& key : changes.keys) {
        auto entry = entries.find(key);
        if (entry == entries.end()) {
            batch.Delete(key);
        } else {
            batch.Put(key, entry->second);
        }
    }
    auto content = batch.Finish(lastNumber + 1);
    auto bytes = std::as_bytes(std::span(content));
    Files::Append(copies[0].path, bytes);
    ++lastNumber;
    try {
        Files::Append(copies[1].path, bytes);
    } catch (const FileError&) {
        needsRenewal = true;
    }
    for (auto& copy : copies) copy = Look(copy.path);
}

}  // namespace platform
