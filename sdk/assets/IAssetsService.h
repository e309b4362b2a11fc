#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/Action.h"
#include "sdk/assets/IAssetRequest.h"
#include "sdk/core/CoreService.h"
#include "sdk/core/ServiceSlot.h"

namespace Veltrane::Assets {

/// The name of a configured resource: "city", or {"city", "hd"} for one of its variants. If no variant is
/// given, the service takes the resource's first variant that is one of its default variants. Use
/// ResourceName only as a parameter, because it refers to the caller's strings.
struct ResourceName {
    template <class Text>
        requires std::is_convertible_v<const Text&, std::string_view>
    ResourceName(const Text& resource) : resource(resource) {}
    ResourceName(std::string_view resource, std::string_view variant)
        : resource(resource), variant(variant) {}

    std::string_view resource;
    std::optional<std::string_view> variant;
};

/// Loads textures and asset bundles from files that ship with the program, from the cache or from a
/// server. Configured resources are known by their name, temporary ones by their URL:
///
///     Core::Assets->LoadTexture("poster", {this, [this](ITextureRequest& request) {
///         if (request.IsSuccessful()) image->SetPicture(request.LoadedTexture());
///     }});
///
/// The first `this` ties the callback to the component: it isn't called after the component was destroyed.
///
/// All functions throw ArgumentError for a name that isn't configured. Main thread only.
class IAssetsService : public virtual ICoreService {
public:
    using ProgressCallback = IAssetFileDownloadRequest::ProgressCallback;
    using FileCallback = IAssetFileDownloadRequest::EndCallback;
    using BundleCallback = Action<IBundleRequest&>;
    using TextureCallback = Action<ITextureRequest&>;

    virtual void AddDefaultVariant(std::string_view variantIdentifier) = 0;
    virtual std::vector<std::string>& GetDefaultVariants() = 0;

    virtual bool IsDownloadingResource(const ResourceName& name) const = 0;
    virtual std::shared_ptr<IAssetRequest> GetCurrentDownloadRequest(const ResourceName& name) const = 0;
    virtual void CancelDownload(const ResourceName& name) = 0;
    virtual bool IsResourceUpToDate(const ResourceName& name) const = 0;
    virtual void DeleteCachedResource(const ResourceName& name) = 0;
    /// Downloads the resource into the cache without loading it.
    virtual void DownloadResource(const ResourceName& name, ProgressCallback progressChangedTo = {},
                                  FileCallback succeeded = {}, FileCallback failed = {}) = 0;
    /// The resource's absolute path in the cache, even if it isn't cached yet.
    virtual std::string GetCachedResourcePath(const ResourceName& name) const = 0;

    virtual void DownloadTemporaryResource(std::string_view url, uint32_t resourceVersion,
                                           ProgressCallback progressChangedTo, FileCallback succeeded,
                                           FileCallback failed) = 0;
    virtual bool IsTemporaryResourceUpToDate(std::string_view url, uint32_t resourceVersion) const = 0;
    virtual void DeleteTemporaryResource(std::string_view url) = 0;
    /// Absolute path, or null if the resource isn't cached.
    virtual std::optional<std::string> GetCachedTemporaryResourcePath(std::string_view url) const = 0;

    // The returned request holds the result. It may already be done, for example for a cached texture.
    virtual std::shared_ptr<ITextureRequest> LoadTexture(const ResourceName& name, TextureCallback ended = {},
                                                         TextureCallback progressUpdated = {}) = 0;
    virtual std::shared_ptr<ITextureRequest> LoadTemporaryTexture(std::string_view url,
                                                                  uint32_t resourceVersion,
                                                                  TextureCallback ended = {},
                                                                  TextureCallback progressUpdated = {}) = 0;
    virtual std::shared_ptr<ITextureRequest> LoadTemporaryTexture(std::string_view url,
                                                                  uint32_t resourceVersion,
                                                                  const ITextureLoadArgs& args,
                                                                  TextureCallback ended = {},
                                                                  TextureCallback progressUpdated = {}) = 0;
    virtual std::shared_ptr<IBundleRequest> LoadBundle(const ResourceName& name, BundleCallback ended = {},
                                                       BundleCallback progressUpdated = {}) = 0;
    virtual std::shared_ptr<IBundleRequest> LoadTemporaryBundle(std::string_view url,
                                                                uint32_t resourceVersion,
                                                                BundleCallback ended = {},
                                                                BundleCallback progressUpdated = {}) = 0;

    [[deprecated("Use IsResourceUpToDate")]] bool IsBundleUpToDate(const ResourceName& name) const {
        return IsResourceUpToDate(name);
    }
    [[deprecated("Use DeleteCachedResource")]] void DeleteCachedBundle(const ResourceName& name) {
        DeleteCachedResource(name);
    }
    [[deprecated("Use DownloadResource")]] void DownloadBundle(const ResourceName& name,
                                                               ProgressCallback progressChangedTo = {},
                                                               FileCallback succeeded = {},
                                                               FileCallback failed = {}) {
        DownloadResource(name, std::move(progressChangedTo), std::move(succeeded), std::move(failed));
    }

    static void Describe(TypeBuilder<IAssetsService>& type);
};

}  // namespace Veltrane::Assets

namespace Core {
inline Veltrane::ServiceSlot<Veltrane::Assets::IAssetsService> Assets;
}
