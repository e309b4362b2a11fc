#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "sdk/assets/AssetRequest.h"
#include "sdk/util/FileUtility.h"

namespace Veltrane::Assets {

/// Loads files into the texture or bundle of a request. Textures are loaded at once, bundles in the
/// background.
class AssetsResourcesLoader {
public:
    static void LoadResourceFromFile(const std::shared_ptr<AssetRequest>& request,
                                     std::string_view relativePath, Utility::TargetDirectory targetDirectory);
    /// Calls `ended` when the download has ended, before the request reports its result.
    static void DownloadResourceFromRemoteAndLoad(const std::shared_ptr<AssetRequest>& request,
                                                  std::string relativeSavePath, std::string url,
                                                  uint32_t version, int32_t timeout,
                                                  std::function<void()> ended = {});
    /// Returns null if the file can't be read or decoded.
    static std::shared_ptr<Picture> LoadTexture(const std::string& texturePath, const ITextureLoadArgs& args);

    /// Ends the requests for bundles that are still loading, without success.
    static void InterruptLoads();
};

}  // namespace Veltrane::Assets
