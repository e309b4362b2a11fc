#pragma once

#include <cstdint>
#include <functional>
#include <initializer_list>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "platform/core/TypeOf.h"
#include "platform/files/Files.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane::Utility {

enum class TargetDirectory : int32_t {
    Global = 0,  ///< paths are used as they are
    DataPath = 1,
    PersistentDataPath = 2,
    Cache = 3,
    StreamingAssets = 4,  ///< read-only
};
void DescribeType(TypeBuilder<TargetDirectory>& type);

/// Access to files by a path relative to one of the program's folders. After a common problem, such as a
/// missing file, no access or a full disk, functions return false or nullopt. Other problems throw FileError.
/// Calls that aren't allowed, such as writing to a read-only folder, log an error.
class FileUtility {
public:
    static constexpr const char* FileProtocol = "file://";
    static constexpr const char* DirectorySeparatorString = "/";

    static std::string GetGlobalPathToFile(std::string_view relativeFilePath,
                                           TargetDirectory targetDirectory);
    static bool FileExists(std::string_view relativePath, TargetDirectory targetDirectory);
    static bool DirectoryExists(std::string_view relativeDirectory, TargetDirectory targetDirectory);

    static std::optional<std::string> ReadTextFile(std::string_view relativePath,
                                                   TargetDirectory targetDirectory);
    static std::optional<Bytes> ReadBinaryFile(std::string_view relativePath,
                                               TargetDirectory targetDirectory);
    /// Creates missing folders. If writing fails, returns false and leaves an existing file unchanged.
    static bool WriteTextFile(std::string_view relativePath, std::string_view data,
                              TargetDirectory targetDirectory);
    static bool WriteBinaryFile(std::string_view relativePath, std::span<const std::byte> data,
                                TargetDirectory targetDirectory);
    /// Writes on another thread, in the order of the calls. After success, `callback` is called on that
    /// thread.
    static void WriteTextFileAsync(std::string_view relativePath, std::string data,
                                   TargetDirectory targetDirectory, std::function<void()> callback = {});
    static void WriteBinaryFileAsync(std::string_view relativePath, Bytes data,
                                     TargetDirectory targetDirectory, std::function<void()> callback = {});

    static void DeleteFile(std::string_view relativePath, TargetDirectory targetDirectory);
    static void CreateDirectory(std::string_view relativePath, TargetDirectory targetDirectory);
    static void DeleteDirectory(std::string_view relativePath, TargetDirectory targetDirectory);
    static void MoveFile(std::string_view oldRelativePath, std::string_view newRelativePath,
                         TargetDirectory targetDirectory);  ///< if the new path exists, only logs an error

    static std::string CombinePath(std::initializer_list<std::string_view> paths);
    static std::string FixPathFileProtocol(std::string_view filePath);  ///< turns a path into a URL

    // Conversion between Windows error codes and HRESULT values
    static constexpr int32_t GetHResultFromErrorCode(int32_t code) { return code | ErrorCodeMark; }
    static constexpr int32_t GetErrorCodeFromHresult(int32_t hResult) { return hResult ^ ErrorCodeMark; }

private:
    static constexpr int32_t ErrorCodeMark = static_cast<int32_t>(0x80070000);
};

}  // namespace Veltrane::Utility
