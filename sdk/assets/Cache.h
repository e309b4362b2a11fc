#pragma once

#include <cstdint>
#include <filesystem>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/TypeOf.h"
#include "sdk/log/Namespaces.h"
#include "sdk/util/FileUtility.h"

namespace Veltrane::Assets {

/// What a sidecar tells of its file.
struct AssetMetadata {
    static void Describe(TypeBuilder<AssetMetadata>& type);
    uint32_t fileVersion = 0;
    std::string mimeType;
    std::string fileExtension;  ///< ".png", which the file has behind its path; may be empty
};

/// The downloaded files, below the persistent-data folder. All operations take a file's path without the
/// extension that its content type gave it, for that is known only afterwards:
///
///     AssetBundles/city/hd.meta    the sidecar of "AssetBundles/city/hd"
///     AssetBundles/city/hd.png     its file
///
/// A file without a readable sidecar counts as not cached. Whenever the program ends, an old file is there
/// or the new one.
class Cache {
public:
    static constexpr const char* MetaExtension = ".meta";
    static constexpr const char* PartialExtension = ".partial";  ///< of what is not taken in yet
    static constexpr auto CacheTargetDirectory = Utility::TargetDirectory::PersistentDataPath;

    struct File {
        std::string path;  ///< with its extension
        AssetMetadata metadata;
    };
    static std::optional<File> FindFile(std::string_view path);
    static bool ContainsFile(std::string_view path) { return FindFile(path).has_value(); }
    static bool IsCachedVersionUpToDate(std::string_view path, uint32_t requiredVersion);
    static std::string GetGlobalPath(std::string_view path);
    /// Where the file of a URL lies, with its extension; without one while there is none.
    static std::string GetCachedFilePathForUrl(std::string_view remoteUrl, uint32_t version,
                                               bool& isUpToDate);

    /// Puts a downloaded file into the place of the older one. Throws FileError; the older one is then as it
    /// was, unless the disk refused the sidecar alone.
    static File TakeIn(std::string_view downloadedPath, std::string_view path, const AssetMetadata& metadata);
    static void MoveFile(std::string_view from, std::string_view to);  ///< in the place of another
    static void DeleteFile(std::string_view path, bool deleteEmptyParentDirectories);
    static void DeleteEmptyParentDirectories(std::string_view path);

    /// Notes that a file is in use, and for how long one has not been.
    static void MarkUsed(std::string_view filePath);  ///< with its extension
    static TimeSpan UnusedFor(const File& file);

    static std::vector<std::string> GetFilesInDirectory(std::string_view path);  ///< of all depths
    /// What downloads left that were killed: everything but these files and the sidecars.
    static void DeleteLeftovers(std::string_view directory, const std::set<std::string>& files);

private:
    static void CreateFileMeta(std::string_view path, const AssetMetadata& metadata);
    static std::optional<AssetMetadata> LoadFileMeta(std::string_view fileMetaPath);
    static void DeleteContents(std::string_view path, std::string_view exceptExtension);
};

}  // namespace Veltrane::Assets
