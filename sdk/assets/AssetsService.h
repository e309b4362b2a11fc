#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "sdk/assets/AssetRequest.h"
#include "sdk/assets/AssetsConfigNode.h"
#include "sdk/assets/Cache.h"
#include "sdk/assets/IAssetsService.h"

namespace Veltrane::Assets {

class AssetsService : public CoreService, public IAssetsService {
public:
    static void Describe(TypeBuilder<AssetsService>& type);

    void AddDefaultVariant(std::string_view variantIdentifier) override;
    std::vector<std::string>& GetDefaultVariants() override { return defaultVariants; }

    bool IsDownloadingResource(const ResourceName& name) const override;
    std::shared_ptr<IAssetRequest> GetCurrentDownloadRequest(const ResourceName& name) const override;
    void CancelDownload(const ResourceName& name) override;
    bool IsResourceUpToDate(const ResourceName& name) const override;
    void DeleteCachedResource(const ResourceName& name) override;
    void DownloadResource(const ResourceName& name, ProgressCallback progressChangedTo,
                          FileCallback succeeded, FileCallback failed) override;
    std::string GetCachedResourcePath(const ResourceName& name) const override;

    void DownloadTemporaryResource(std::string_view url, uint32_t resourceVersion,
                                   ProgressCallback progressChangedTo, FileCallback succeeded,
                                   FileCallback failed) override;
    bool IsTemporaryResourceUpToDate(std::string_view url, uint32_t resourceVersion) const override;
    void DeleteTemporaryResource(std::string_view url) override;
    std::optional<std::string> GetCachedTemporaryResourcePath(std::string_view url) const override;

    std::shared_ptr<ITextureRequest> LoadTexture(const ResourceName& name, TextureCallback ended,
                                                 TextureCallback progressUpdated) override;
    std::shared_ptr<ITextureRequest> LoadTemporaryTexture(std::string_view url, uint32_t resourceVersion,
                                                          TextureCallback ended,
                                                          TextureCallback progressUpdated) override;
    std::shared_ptr<ITextureRequest> LoadTemporaryTexture(std::string_view url, uint32_t resourceVersion,
                                                          const ITextureLoadArgs& args, TextureCallback ended,
                                                          TextureCallback progressUpdated) override;
    std::shared_ptr<IBundleRequest> LoadBundle(const ResourceName& name, BundleCallback ended,
                                               BundleCallback progressUpdated) override;
    std::shared_ptr<IBundleRequest> LoadTemporaryBundle(std::string_view url, uint32_t resourceVersion,
                                                        BundleCallback ended,
                                                        BundleCallback progressUpdated) override;

    // Load into a request that the caller has created, for example to add handlers beforehand
    void LoadTexture(const std::shared_ptr<TextureRequest>& request, const ResourceName& name);
    void LoadBundle(const std::shared_ptr<BundleRequest>& request, const ResourceName& name);

    void CancelAllDownloads();  ///< doesn't cancel downloads of temporary resources
    /// Deletes resources that are no longer configured, and temporary files that have not been used for
    /// temporaryResourcesRetention days.
    void ClearCache() const;
    /// The variant's own server, or else the one for all resources. Null if neither is configured.
    const Config::AssetsServerConfig* GetServerConfig(const Config::AssetsResourceVariant& variant) const;

protected:
    void Initialize() override;
    void Deinitialize() override;

private:
    /// A variant of a resource, and where it is in the cache. Don't store it: it refers to the configuration,
    /// which may be replaced.
    struct Place {
        const Config::AssetsResourceVariant& variant;
        std::string path;  ///< path in the cache, without the file's extension
        /// Names the resource and its variant in log messages, for example: city" variant "hd. The first and
        /// the last quote are missing here, because the messages contain them.
        std::string label;
    };
    using Downloads = std::map<std::string, std::shared_ptr<AssetRequest>>;

    Place Find(const ResourceName& name) const;
    std::string GetServerUrl(const Config::AssetsResourceVariant& variant) const;
    std::string UrlOf(const Config::AssetsResourceVariant& variant) const;
    bool FindOrMoveCached(const Place& place) const;
    void LoadResource(const std::shared_ptr<AssetRequest>& request, const Place& place);
    void LoadTemporary(const std::shared_ptr<AssetRequest>& request, std::string_view url, uint32_t version);
    /// Adds the request to `downloads`. Call the returned function when the download has ended, to remove it.
    std::function<void()> Register(const Place& place, const std::shared_ptr<AssetRequest>& request);

    void ClearResources() const;
    void ClearTemporaryFiles() const;

    std::shared_ptr<Config::AssetsConfigNode> node = std::make_shared<Config::AssetsConfigNode>();
    std::vector<std::string> defaultVariants;
    /// Running downloads by their paths in the cache, except those of temporary resources. Shared with their
    /// callbacks, which may come after the service is destroyed.
    std::shared_ptr<Downloads> downloads = std::make_shared<Downloads>();
};

}  // namespace Veltrane::Assets
