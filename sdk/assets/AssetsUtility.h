#pragma once

#include <string>
#include <string_view>

#include "sdk/assets/AssetsConfigNode.h"

namespace Veltrane::Assets {

/// Paths of files in the cache. They are relative to the persistent-data folder, without the extension that
/// the cache adds to files.
class AssetsUtility {
public:
    static constexpr const char* ResourcesRelativePath = "AssetBundles";
    static constexpr const char* TemporaryFilesRelativePath = "Temp";

    /// The path for a configured resource. It is always inside the cache, even if `relativePath` contains
    /// "..".
    static std::string GetFilePathInCache(std::string_view relativePath);
    static std::string GetVariantCachePath(const Config::AssetsResource& resource,
                                           const Config::AssetsResourceVariant& variant);
    static std::string GetTemporaryCachePathForUrl(std::string_view url);
    static std::string CombineUri(std::string_view baseUri, std::string_view relativeUri);
};

}  // namespace Veltrane::Assets
