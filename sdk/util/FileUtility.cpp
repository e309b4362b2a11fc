/*
 * Reads, writes, moves and deletes files under a few base folders and builds the paths for this.
 * Functions that change something refuse StreamingAssets before they touch the disk. Reads and
 * changes run inside Attempt(), which turns common file problems into a neutral result. Background
 * writes pass the same path checks on the calling thread, then wait in one shared queue that
 * RunBackgroundWrites() empties under a lock.
 */
#include "sdk/util/FileUtility.h"

#include <mutex>

#include "platform/core/CallQueue.h"
#include "platform/core/EngineLog.h"
#include "platform/core/MainThread.h"
#include "platform/core/TypeRegistry.h"
#include "sdk/log/Log.h"
#include "sdk/util/Application.h"

namespace Veltrane::Utility {
namespace {

/// Returns the call's result, or `neutral` after a common problem such as a missing file. Other errors are
/// thrown.
template <class Call, class Result = std::invoke_result_t<Call>>
Result Attempt(Call call, Result neutral) {
    try {
        return call();
    } catch (const FileError& error) {
        // The bare throw passes on the same exception object. Exceptions that aren't a FileError
        // don't enter this handler at all.
        if (error.Problem() == FileProblem::Other) throw;
        return neutral;
    }
}

// Looks at the enum value, not at the path, so a Global path passes wherever it leads.
bool MayModify(TargetDirectory targetDirectory) {
    if (targetDirectory != TargetDirectory::StreamingAssets) return true;
    Log::Error("You can't modify Streaming Assets in runtime!");
    return false;
}

// An empty path and the bare root "/" have no folder that could hold a file. A plain name such as
// "a.txt" passes.
bool HasParent(const std::string& path) {
    if (!path.empty() && path != FileUtility::DirectorySeparatorString) return true;
    Log::Error("Can't get parent directory of target path " + path);
    return false;
}

/// Returns the path to write to. If writing isn't allowed there, logs an error and returns nullopt.
std::optional<std::string> TargetPath(std::string_view relativePath, TargetDirectory targetDirectory) {
    if (targetDirectory == TargetDirectory::StreamingAssets) {
        Log::Error("You can't write to Streaming assets in runtime!");
        return std::nullopt;
    }
    auto path = FileUtility::GetGlobalPathToFile(relativePath, targetDirectory);
    if (!HasParent(path)) return std::nullopt;
    return path;
}

template <class Data>
bool Write(const std::string& path, const Data& data) {
    // Failure arrives as an exception, so reaching the lambda's return means that the data was
    // written.
    return Attempt(
        [&] {
            Files::Write(path, data);
            return true;
        },
        false);
}

/// Writes of WriteTextFileAsync() and WriteBinaryFileAsync(). They run one after the other, so that the
/// latest call for a file decides its content.
auto& backgroundWrites = *new CallQueue;

// Each queued write schedules one run, but a run takes all that is waiting. If three writes are
// queued before the first run, it handles all three and the other two runs find nothing.
void RunBackgroundWrites() {
    static std::mutex running;
    // The lock must be held before the queue is emptied. Otherwise a second run could take newer
    // writes and finish them while this one is still busy with older ones.
    std::lock_guard hold(running);
    for (auto& write : backgroundWrites.TakeAll()) RunLogged(write, "Error while writing a file: ");
}

template <class Data>
void WriteInBackground(std::string_view relativePath, Data data, TargetDirectory targetDirectory,
                       std::function<void()> callback) {
    // The path is checked before queueing, so a refused call logs its error at once and drops the
    // callback.
    auto path = TargetPath(relativePath, targetDirectory);
    if (!path) return;
    // The queued function owns its path, data and callback, because the view in relativePath may
    // be invalid by the time it runs.
    backgroundWrites.Add([path = *path, data = std::move(data), callback = std::move(callback)] {
        if (Write(path, data) && callback) callback();
    });
    // Scheduled after the write was added. In the other order, the run could find the queue empty
    // and leave the write waiting for a later call.
    MainThread::Current().RunInBackground(&RunBackgroundWrites);
}

}  // namespace

void DescribeType(TypeBuilder<TargetDirectory>& type) {
    type.Row("Global", TargetDirectory::Global)
        .Row("DataPath", TargetDirectory::DataPath)
        .Row("PersistentDataPath", TargetDirectory::PersistentDataPath)
        .Row("Cache", TargetDirectory::Cache)
        .Row("StreamingAssets", TargetDirectory::StreamingAssets);
}

// Joins the base folder and the path: "/data" and "a/b.txt" give "/data/a/b.txt". An empty path
// gives the base folder itself, which matters most for DeleteDirectory().
std::string FileUtility::GetGlobalPathToFile(std::string_view path, TargetDirectory targetDirectory) {
    using Host::Application;
    switch (targetDirectory) {
        case TargetDirectory::Global:
            return std::string(path);
        case TargetDirectory::DataPath:
            return CombinePath({Application::DataPath(), path});
        case TargetDirectory::PersistentDataPath:
            return CombinePath({Application::PersistentDataPath(), path});
        case TargetDirectory::Cache:
            return CombinePath({Application::TemporaryCachePath(), path});
        case TargetDirectory::StreamingAssets:
            return CombinePath({Application::StreamingAssetsPath(), path});
    }
    // Reached only by a value outside the enum, for example one cast from an integer.
    throw ArgumentOutOfRangeError("targetDirectory");
}

bool FileUtility::FileExists(std::string_view relativePath, TargetDirectory targetDirectory) {
    return Files::Exists(GetGlobalPathToFile(relativePath, targetDirectory));
}

bool FileUtility::DirectoryExists(std::string_view relativeDirectory, TargetDirectory targetDirectory) {
    return Files::FolderExists(GetGlobalPathToFile(relativeDirectory, targetDirectory));
}

std::optional<std::string> FileUtility::ReadTextFile(std::string_view relativePath,
                                                     TargetDirectory targetDirectory) {
    auto path = GetGlobalPathToFile(relativePath, targetDirectory);
    // The empty braces become nullopt, since Result comes from the lambda's return type. An
    // existing empty file gives an empty string instead, so callers can tell the two apart.
    return Attempt([&] { return std::optional(Files::ReadText(path)); }, {});
}

std::optional<Bytes> FileUtility::ReadBinaryFile(std::string_view relativePath,
                                                 TargetDirectory targetDirectory) {
    auto path = GetGlobalPathToFile(relativePath, targetDirectory);
    return Attempt([&] { return std::optional(Files::ReadBytes(path)); }, {});
}

bool FileUtility::WriteTextFile(std::string_view relativePath, std::string_view data,
                                TargetDirectory targetDirectory) {
    // Passes on the text's own bytes, without conversion or a terminating zero.
    return WriteBinaryFile(relativePath, std::as_bytes(std::span(data)), targetDirectory);
}

bool FileUtility::WriteBinaryFile(std::string_view relativePath, std::span<const std::byte> data,
                                  TargetDirectory targetDirectory) {
    auto path = TargetPath(relativePath, targetDirectory);
    // After a refused path, the right side isn't evaluated and the result is false.
    return path && Write(*path, data);
}

void FileUtility::WriteTextFileAsync(std::string_view relativePath, std::string data,
                                     TargetDirectory targetDirectory, std::function<void()> callback) {
    WriteInBackground(relativePath, std::move(data), targetDirectory, std::move(callback));
}

void FileUtility::WriteBinaryFileAsync(std::string_view relativePath, Bytes data,
                                       TargetDirectory targetDirectory, std::function<void()> callback) {
    WriteInBackground(relativePath, std::move(data), targetDirectory, std::move(callback));
}

void FileUtility::DeleteFile(std::string_view relativePath, TargetDirectory targetDirectory) {
    if (!MayModify(targetDirectory)) return;
    // The result is dropped, so the caller can't tell a deleted file from one that was missing.
    Attempt([&] { return Files::Delete(GetGlobalPathToFile(relativePath, targetDirectory)); }, false);
}

void FileUtility::CreateDirectory(std::string_view relativePath, TargetDirectory targetDirectory) {
    if (!MayModify(targetDirectory)) return;
    // The comma gives Attempt() a bool whatever MakeFolder() returns; its `neutral` parameter
    // couldn't have the type void.
    Attempt([&] { return Files::MakeFolder(GetGlobalPathToFile(relativePath, targetDirectory)), true; },
            false);
}

void FileUtility::DeleteDirectory(std::string_view relativePath, TargetDirectory targetDirectory) {
    if (!MayModify(targetDirectory)) return;
    Attempt([&] { return Files::DeleteFolder(GetGlobalPathToFile(relativePath, targetDirectory)); }, false);
}

// Both paths belong to the same base folder. A move between two base folders needs full paths and
// Global.
void FileUtility::MoveFile(std::string_view oldRelativePath, std::string_view newRelativePath,
                           TargetDirectory targetDirectory) {
    if (!MayModify(targetDirectory)) return;
    auto from = GetGlobalPathToFile(oldRelativePath, targetDirectory);
    auto to = GetGlobalPathToFile(newRelativePath, targetDirectory);
    // A missing source ends the call silently, while an occupied target is logged. Moving an
    // existing file onto its own path counts as occupied.
    if (!Files::Exists(from)) return;
    if (Files::Exists(to)) return Log::Error("Cannot move file to the occupied path.");
    if (!HasParent(to)) return;
    Attempt([&] { return Files::Move(from, to), true; }, false);
}

std::string FileUtility::CombinePath(std::initializer_list<std::string_view> paths) {
    std::string combined;
    for (auto path : paths) {
        // Skipping empty parts avoids a stray separator: "/data" and "" give "/data".
        if (path.empty()) continue;
        // Only the end of the text so far is checked, so "/data/" and "a" give "/data/a", but "a"
        // and "/b" give "a//b".
        if (!combined.empty() && !combined.ends_with(DirectorySeparatorString))
            combined += DirectorySeparatorString;
        combined += path;
    }
    return combined;
}

std::string FileUtility::FixPathFileProtocol(std::string_view filePath) {
    if (filePath.find("://") != std::string_view::npos) return std::string(filePath);
    return FileProtocol + std::string(filePath);
}

void RegisterFileUtility(TypeRegistry& types) {
    types.Add<TargetDirectory>("Veltrane.Utility.TargetDirectory");
}

}  // namespace Veltrane::Utility
