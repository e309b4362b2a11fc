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

/// The content of a sidecar, the ".meta" file that describes a cached file.
struct AssetMetadata {
    static void Describe(TypeBuilder<AssetMetadata>& type);
    uint32_t fileVersion = 0;
    std::string mimeType;
    std::string fileExtension;  ///< for example ".png"; added to the file's path; may be empty
};

/// The downloaded files, below the persistent-data folder. Most functions take a file's path without its
/// extension, because the extension depends on the content type, which is known only after the download:
///
///     AssetBundles/city/hd.meta    the sidecar of "AssetBundles/city/hd"
///     AssetBundles/city/hd.png     its file
///
/// A file without a readable sidecar counts as not cached. If the program is killed while it replaces a file,
/// either the old or the new one remains.
class Cache {
public:
    static constexpr const char* MetaExtension = ".meta";
    /// Extension of files whose download or move is unfinished.
    static constexpr const char* PartialExtension = ".partial";
    static constexpr auto CacheTargetDirectory = Utility::TargetDirectory::PersistentDataPath;

    struct File {
        std::string path;  ///< path of the file, with its extension
        AssetMetadata metadata;
    };
    static std::optional<File> FindFile(std::string_view path);
    static bool ContainsFile(std::string_view path) { return FindFile(path).has_value(); }
    static bool IsCachedVersionUpToDate(std::string_view path, uint32_t requiredVersion);
    static std::string GetGlobalPath(std::string_view path);
    /// The path of the file for a temporary resource's URL, with its extension. If it isn't cached, the path
    /// has no extension. `isUpToDate` tells whether the cached file has at least this version.
    static std::string GetCachedFilePathForUrl(std::string_view remoteUrl, uint32_t version,
                                               bool& isUpToDate);

    /// Moves a downloaded file into the cache, where it replaces an older one. Throws FileError on failure.
    /// If moving the file failed, the older one stays. If only writing the sidecar failed, the new file may
    /// already have replaced it.
    static File TakeIn(std::string_view downloadedPath, std::string_view path, const AssetMetadata& metadata);
    static void MoveFile(std::string_view from, std::string_view to);  ///< replaces the file at `to`
    static void DeleteFile(std::string_view path, bool deleteEmptyParentDirectories);
    static void DeleteEmptyParentDirectories(std::string_view path);

    /// Sets the time of the file's last use to now. The path includes the extension.
    static void MarkUsed(std::string_view filePath);
    static TimeSpan UnusedFor(const File& file);  ///< time since the last use

    /// The paths of all files that have a sidecar, including those in subfolders.
    static std::vector<std::string> GetFilesInDirectory(std::string_view path);
    /// Deletes everything in the directory except `files` (paths with extension), sidecars and files that are
    /// being written. This removes what remained of downloads when the program was killed.
    static void DeleteLeftovers(std::string_view directory, const std::set<std::string>& files);

private:
    static void CreateFileMeta(std::string_view path, const AssetMetadata& metadata);
    static std::optional<AssetMetadata> LoadFileMeta(std::string_view fileMetaPath);
    static void DeleteContents(std::string_view path, std::optional<std::string_view> exceptExtension = {});
};

}  // namespace Veltrane::Assets
