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

/// Names a configured resource: "city", or {"city", "hd"} for one of its variants. Without a variant the
/// first one counts that is among the service's default variants. For the length of a call.
struct ResourceName {
    template <class Text>
        requires std::is_convertible_v<const Text&, std::string_view>
    ResourceName(const Text& resource) : resource(resource) {}
    ResourceName(std::string_view resource, std::string_view variant)
        : resource(resource), variant(variant) {}

    std::string_view resource;
    std::optional<std::string_view> variant;
};

/// Textures and bundles that are not part of the program: configured resources, and temporary ones that are
/// known by their URL alone. They come from the shipped files, from the cache or from the server:
///
///     Core::Assets->LoadTexture("poster", [this](ITextureRequest& request) {
///         if (request.IsSuccessful()) image->picture = request.LoadedTexture();
///     });
///
/// A name that the configuration doesn't know throws ArgumentError. Main thread only.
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
    /// Fetches it into the cache without loading it.
    virtual void DownloadResource(const ResourceName& name, ProgressCallback progressChangedTo = {},
                                  FileCallback succeeded = {}, FileCallback failed = {}) = 0;
    /// Also before it is there.
    virtual std::string GetCachedResourcePath(const ResourceName& name) const = 0;

    virtual void DownloadTemporaryResource(std::string_view url, uint32_t resourceVersion,
                                           ProgressCallback progressChangedTo, FileCallback succeeded,
                                           FileCallback failed) = 0;
    virtual bool IsTemporaryResourceUpToDate(std::string_view url, uint32_t resourceVersion) const = 0;
    virtual void DeleteTemporaryResource(std::string_view url) = 0;
    virtual std::optional<std::string> GetCachedTemporaryResourcePath(std::string_view url) const = 0;

    // What was loaded is in the request, which is done already when nothing had to be waited for.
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
