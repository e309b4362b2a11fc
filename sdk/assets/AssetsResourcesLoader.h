#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "sdk/assets/AssetRequest.h"
#include "sdk/util/FileUtility.h"

namespace Veltrane::Assets {

/// Turns files into what requests ask for. Textures are there at once; bundles are opened in the background.
class AssetsResourcesLoader {
public:
    static void LoadResourceFromFile(const std::shared_ptr<AssetRequest>& request,
                                     std::string_view relativePath, Utility::TargetDirectory targetDirectory);
    /// Calls `ended` when the download is over, before the request tells its end.
    static void DownloadResourceFromRemoteAndLoad(const std::shared_ptr<AssetRequest>& request,
                                                  std::string relativeSavePath, std::string url,
                                                  uint32_t version, int32_t timeout,
                                                  std::function<void()> ended = {});
    static std::shared_ptr<Picture> LoadTexture(const std::string& texturePath, const ITextureLoadArgs& args);

    /// What is still loading ends without success.
    static void InterruptLoads();
};

}  // namespace Veltrane::Assets
