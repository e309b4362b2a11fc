#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "platform/core/Signal.h"
#include "platform/core/TypeOf.h"
#include "sdk/log/Namespaces.h"

namespace platform {
class Bundle;
class Picture;
}  // namespace platform

namespace Veltrane::Assets {

enum class AssetRequestState : int32_t { Idle = 0, Downloading = 1, Loading = 2 };
void DescribeType(TypeBuilder<AssetRequestState>& type);

/// A request for an asset. The caller uses it to follow the progress and to get the result. Main thread only,
/// like the whole module.
class IAssetRequest {
public:
    virtual ~IAssetRequest() = default;
    virtual AssetRequestState State() const = 0;
    virtual bool IsDone() const = 0;
    virtual bool IsSuccessful() const = 0;
    virtual const std::string& Error() const = 0;
    virtual void SetError(std::string value) = 0;
    virtual int32_t StatusCode() const = 0;  ///< one of AssetsRequestStatusCode
    virtual void SetStatusCode(int32_t value) = 0;
    virtual float Progress() const = 0;  ///< 0 to 1
    /// Cancels the download; if none is running, only logs a warning. Finished is raised twice: at once, and
    /// when the download has really ended.
    virtual void CancelDownload() = 0;
};

class IBundleRequest : public virtual IAssetRequest {
public:
    virtual const std::shared_ptr<platform::Bundle>& Bundle() const = 0;
    virtual void SetBundle(std::shared_ptr<platform::Bundle> value) = 0;

    Signal<IBundleRequest&> ProgressUpdated;
    Signal<IBundleRequest&> Finished;
};

/// The wanted format of a texture. The values are stored but have no effect: a loaded Picture always has 8
/// bits per channel and no mipmaps.
class ITextureLoadArgs {
public:
    virtual ~ITextureLoadArgs() = default;
    virtual int32_t Format() const = 0;
    virtual int32_t MipCount() const = 0;
    virtual bool Linear() const = 0;
};

class ITextureRequest : public virtual IAssetRequest {
public:
    virtual const std::shared_ptr<Picture>& LoadedTexture() const = 0;
    virtual void SetLoadedTexture(std::shared_ptr<Picture> value) = 0;
    virtual const ITextureLoadArgs& TextureLoadArgs() const = 0;

    Signal<ITextureRequest&> ProgressUpdated;
    Signal<ITextureRequest&> Finished;
};

/// The download of a file into the cache.
class IAssetFileDownloadRequest {
public:
    using ProgressCallback = std::function<void(float)>;
    using EndCallback = std::function<void(IAssetFileDownloadRequest&)>;

    virtual ~IAssetFileDownloadRequest() = default;
    virtual bool IsDone() const = 0;
    virtual bool IsSuccessful() const = 0;
    virtual int32_t StatusCode() const = 0;  ///< one of AssetsRequestStatusCode
    virtual void SetStatusCode(int32_t value) = 0;
    virtual std::string Error() const = 0;
    /// True after a failure if another attempt could succeed.
    virtual bool MayWorkLater() const { return false; }
    /// The absolute path of the file in the cache. It has no extension until the download has succeeded.
    /// Empty if the request has failed because its URL is empty.
    virtual std::string DestinationPath() const = 0;
    /// The file's path below the persistent-data folder. Empty until the download has succeeded.
    virtual std::string DownloadedFileLocation() const = 0;
    virtual std::string FileUrl() const = 0;
    virtual void StartDownload(ProgressCallback downloadProgressChangedTo = {},
                               EndCallback downloadSucceeded = {}, EndCallback downloadFailed = {}) = 0;
    virtual void CancelDownload() = 0;
};

}  // namespace Veltrane::Assets
