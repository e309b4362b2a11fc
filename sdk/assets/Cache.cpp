#include "sdk/assets/Cache.h"

#include "platform/core/Clock.h"
#include "platform/core/TypeRegistry.h"
#include "platform/files/NewFile.h"
#include "sdk/assets/AssetsUtility.h"
#include "sdk/assets/ContentTypes.h"
#include "sdk/json/Json.h"
#include "sdk/log/Log.h"

namespace Veltrane::Assets {

using Utility::FileUtility;
namespace fs = std::filesystem;

namespace {

std::string MetaPath(std::string_view path) { return std::string(path) + Cache::MetaExtension; }

std::vector<fs::path> EntriesBelow(const fs::path& folder) {
    std::vector<fs::path> found;
    std::error_code error;
    fs::recursive_directory_iterator at(folder, fs::directory_options::skip_permission_denied, error), end;
    for (; !error && at != end; at.increment(error)) found.push_back(at->path());
    return found;
}

}  // namespace

void AssetMetadata::Describe(TypeBuilder<AssetMetadata>& type) {
    type.Field<&AssetMetadata::fileVersion>()
        .Field<&AssetMetadata::mimeType>()
        .Field<&AssetMetadata::fileExtension>();
}

std::string Cache::GetGlobalPath(std::string_view path) {
    return FileUtility::GetGlobalPathToFile(path, CacheTargetDirectory);
}

std::optional<Cache::File> Cache::FindFile(std::string_view path) {
    auto metadata = LoadFileMeta(MetaPath(path));
    if (!metadata) return std::nullopt;
    File file{std::string(path) + metadata->fileExtension, std::move(*metadata)};
    if (!FileUtility::FileExists(file.path, CacheTargetDirectory)) return std::nullopt;
    return file;
}

std::optional<AssetMetadata> Cache::LoadFileMeta(std::string_view fileMetaPath) {
    try {
        auto text = FileUtility::ReadTextFile(fileMetaPath, CacheTargetDirectory);
        auto tree = text ? Serialization::Json::GetPropertyTreeFromJson(*text) : nullptr;
        if (!tree || !tree->Properties().Find("fileVersion")) return std::nullopt;
        auto metadata = Serialization::Json::DeserializeFromPropertyTree<AssetMetadata>(*tree);
        auto& extension = metadata->fileExtension;
        auto isExtension =
            extension.empty() || (extension.starts_with('.') && extension.find('/') == std::string::npos);
        return isExtension ? std::optional(*metadata) : std::nullopt;
    } catch (const std::exception&) {
        return std::nullopt;
    }
}

bool Cache::IsCachedVersionUpToDate(std::string_view path, uint32_t requiredVersion) {
    auto file = FindFile(path);
    if (!file) {
        if (FileUtility::FileExists(path, CacheTargetDirectory)) {
            Log::WarningFormat("Checking version of file {0}, but it does not exist!", path);
        }
        return false;
    }
    if (file->metadata.fileVersion > requiredVersion) {
        Log::WarningFormat(
            "Cached resource '{0}' version is higher than required. It can cause unexpected error in future "
            "updates.",
            path);
    }
    return requiredVersion <= file->metadata.fileVersion;
}

std::string Cache::GetCachedFilePathForUrl(std::string_view remoteUrl, uint32_t version, bool& isUpToDate) {
    auto path = AssetsUtility::GetTemporaryCachePathForUrl(remoteUrl);
    auto file = FindFile(path);
    isUpToDate = file && file->metadata.fileVersion >= version;
    if (file && file->metadata.fileVersion > version) {
        Log::WarningFormat(
            "Cached resource for URL '{0}' version is higher than required. It can cause unexpected error in "
            "future updates.",
            remoteUrl);
    }
    return file ? file->path : path;
}

/// Moves the file first, then writes the sidecar. If the program is killed in between, the new file has the
/// old sidecar. At worst, the version in it is too low, and the file is downloaded once more.
Cache::File Cache::TakeIn(std::string_view downloadedPath, std::string_view path,
                          const AssetMetadata& metadata) {
    File file{std::string(path) + metadata.fileExtension, metadata};
    Files::Move(GetGlobalPath(downloadedPath), GetGlobalPath(file.path));
    try {
        CreateFileMeta(path, metadata);
    } catch (const FileError&) {
        auto known = FindFile(path);
        if (!known || known->path != file.path) FileUtility::DeleteFile(file.path, CacheTargetDirectory);
        throw;
    }
    DeleteContents(path, metadata.fileExtension);
    return file;
}

void Cache::CreateFileMeta(std::string_view path, const AssetMetadata& metadata) {
    if (!FileUtility::FileExists(std::string(path) + metadata.fileExtension, CacheTargetDirectory)) {
        throw std::logic_error(Format("Meta file cannot be created for non existing file: \"{0}\".", path));
    }
    Files::Write(GetGlobalPath(MetaPath(path)), Serialization::Json::SerializeToString(metadata));
}

/// Moves the file to a temporary path first. Otherwise "city" couldn't be moved to "city/phone": a file and a
/// folder can't have the same name.
void Cache::MoveFile(std::string_view from, std::string_view to) {
    auto file = FindFile(from);
    if (!file) return;
    auto aside = (*fs::path(from).begin() / "moved").string() + PartialExtension;
    Files::Move(GetGlobalPath(file->path), GetGlobalPath(aside));
    DeleteFile(from, true);
    TakeIn(aside, to, file->metadata);
}

/// Deletes the path's files with any known extension, because a damaged sidecar doesn't tell the right one.
/// Keeps the file with `exceptExtension`, which TakeIn() has just written. Also keeps files that have their
/// own sidecar: for the path "city", "city.png" may be another resource, with the sidecar "city.png.meta".
void Cache::DeleteContents(std::string_view path, std::optional<std::string_view> exceptExtension) {
    auto deleteWith = [&](std::string_view extension) {
        auto file = std::string(path) + std::string(extension);
        if (extension == exceptExtension || !FileUtility::FileExists(file, CacheTargetDirectory)) return;
        if (!extension.empty() && FileUtility::FileExists(MetaPath(file), CacheTargetDirectory)) return;
        FileUtility::DeleteFile(file, CacheTargetDirectory);
    };
    deleteWith("");
    for (auto& [type, extension] : ContentTypes) deleteWith(extension);
}

void Cache::DeleteFile(std::string_view path, bool deleteEmptyParentDirectories) {
    auto file = FindFile(path);
    FileUtility::DeleteFile(MetaPath(path), CacheTargetDirectory);
    if (file) FileUtility::DeleteFile(file->path, CacheTargetDirectory);
    DeleteContents(path);
    if (deleteEmptyParentDirectories) DeleteEmptyParentDirectories(path);
}

void Cache::DeleteEmptyParentDirectories(std::string_view path) {
    for (auto parent = fs::path(path).parent_path(); !parent.empty(); parent = parent.parent_path()) {
        std::error_code isNotEmpty;
        fs::remove(GetGlobalPath(parent.string()), isNotEmpty);
        if (isNotEmpty) return;
    }
}

void Cache::MarkUsed(std::string_view filePath) {
    try {
        Files::SetLastUse(GetGlobalPath(filePath), Clock::Current().UtcNow());
    } catch (const FileError& error) {
        Log::Warning(error.what());  // the file may then be deleted too early and downloaded again
    }
}

TimeSpan Cache::UnusedFor(const File& file) {
    return {Clock::Current().UtcNow().ticks - Files::LastUse(GetGlobalPath(file.path)).ticks};
}

std::vector<std::string> Cache::GetFilesInDirectory(std::string_view path) {
    std::vector<std::string> files;
    for (auto& entry : EntriesBelow(GetGlobalPath(path))) {
        if (entry.extension() != MetaExtension) continue;
        auto relative = entry.lexically_relative(GetGlobalPath("")).string();
        files.push_back(relative.substr(0, relative.size() - std::string_view(MetaExtension).size()));
    }
    return files;
}

void Cache::DeleteLeftovers(std::string_view directory, const std::set<std::string>& files) {
    auto folder = GetGlobalPath(directory);
    NewFile::DeleteLeftovers(folder);
    for (auto& entry : EntriesBelow(folder)) {
        if (Files::FolderExists(entry)) {
            NewFile::DeleteLeftovers(entry);
            continue;
        }
        auto path = entry.lexically_relative(GetGlobalPath("")).string();
        auto isBeingWritten = entry.filename().string().starts_with('.');
        if (isBeingWritten || entry.extension() == MetaExtension || files.contains(path)) continue;
        FileUtility::DeleteFile(path, CacheTargetDirectory);
        DeleteEmptyParentDirectories(path);
    }
}

void RegisterCache(TypeRegistry& types) { types.Add<AssetMetadata>("Veltrane.Assets.AssetMetadata"); }

}  // namespace Veltrane::Assets
