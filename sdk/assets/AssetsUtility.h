#pragma once

#include <string>
#include <string_view>

#include "sdk/assets/AssetsConfigNode.h"

namespace Veltrane::Assets {

/// Where things lie in the cache, as paths below the persistent-data folder, without the extension that the
/// cache adds to files.
class AssetsUtility {
public:
    static constexpr const char* ResourcesRelativePath = "AssetBundles";
    static constexpr const char* TemporaryFilesRelativePath = "Temp";

    /// Never outside the cache, whatever the path says.
    static std::string GetFilePathInCache(std::string_view relativePath);
    static std::string GetVariantCachePath(const Config::AssetsResource& resource,
                                           const Config::AssetsResourceVariant& variant);
    static std::string GetTemporaryCachePathForUrl(std::string_view url);
    static std::string CombineUri(std::string_view baseUri, std::string_view relativeUri);
};

}  // namespace Veltrane::Assets
