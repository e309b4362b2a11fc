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
    Global = 0,  ///< the path stands for itself
    DataPath = 1,
    PersistentDataPath = 2,
    Cache = 3,
    StreamingAssets = 4,  ///< only to be read
};
void DescribeType(TypeBuilder<TargetDirectory>& type);

/// Files by a path below one of the program's folders. What often goes wrong with files (missing, no access,
/// a full disk) ends in a neutral result; anything else throws FileError. Refusals are errors in the log.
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
    /// Makes missing folders. False when nothing was written; an older file is then as it was.
    static bool WriteTextFile(std::string_view relativePath, std::string_view data,
                              TargetDirectory targetDirectory);
    static bool WriteBinaryFile(std::string_view relativePath, std::span<const std::byte> data,
                                TargetDirectory targetDirectory);
    /// On another thread, in the order of these calls. It calls back once the file is written.
    static void WriteTextFileAsync(std::string_view relativePath, std::string data,
                                   TargetDirectory targetDirectory, std::function<void()> callback = {});
    static void WriteBinaryFileAsync(std::string_view relativePath, Bytes data,
                                     TargetDirectory targetDirectory, std::function<void()> callback = {});

    static void DeleteFile(std::string_view relativePath, TargetDirectory targetDirectory);
    static void CreateDirectory(std::string_view relativePath, TargetDirectory targetDirectory);
    static void DeleteDirectory(std::string_view relativePath, TargetDirectory targetDirectory);
    static void MoveFile(std::string_view oldRelativePath, std::string_view newRelativePath,
                         TargetDirectory targetDirectory);  ///< refused when something has the new path

    static std::string CombinePath(std::initializer_list<std::string_view> paths);
    static std::string FixPathFileProtocol(std::string_view filePath);  ///< for whoever takes addresses only

    // Error codes as other systems store them
    static constexpr int32_t GetHResultFromErrorCode(int32_t code) { return code | ErrorCodeMark; }
    static constexpr int32_t GetErrorCodeFromHresult(int32_t hResult) { return hResult ^ ErrorCodeMark; }

private:
    static constexpr int32_t ErrorCodeMark = static_cast<int32_t>(0x80070000);
};

}  // namespace Veltrane::Utility
