#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "sdk/assets/IAssetRequest.h"

namespace Veltrane::Assets {

/// Base of the service's requests. The state goes from Idle to Downloading, if a download is needed, then to
/// Loading, and back to Idle when the request is done.
class AssetRequest : public virtual IAssetRequest {
public:
    AssetRequestState State() const override { return state; }
    bool IsDone() const override { return isDone; }
    bool IsSuccessful() const override { return isSuccessful; }
    const std::string& Error() const override { return error; }
    void SetError(std::string value) override { error = std::move(value); }
    int32_t StatusCode() const override { return statusCode; }
    void SetStatusCode(int32_t value) override { statusCode = value; }
    float Progress() const override { return progress; }
    void CancelDownload() override;

    void SetState(AssetRequestState value) { state = value; }
    virtual void SetProgress(float value) { progress = value; }
    void Finish(bool success);

    std::weak_ptr<IAssetFileDownloadRequest> FileDownloadRequest;  ///< expires when the download has ended

protected:
    /// The log message for exceptions that listeners throw. They don't stop the request.
    static constexpr std::string_view ListenerError = "Error in a callback of an asset request: ";
    virtual void RaiseFinished() {}

private:
    void End();

    AssetRequestState state = AssetRequestState::Idle;
    bool isDone = false, isSuccessful = false;
    std::string error;
    int32_t statusCode = 0;
    float progress = 0;
};

class BundleRequest : public AssetRequest, public IBundleRequest {
public:
    const std::shared_ptr<platform::Bundle>& Bundle() const override { return bundle; }
    void SetBundle(std::shared_ptr<platform::Bundle> value) override { bundle = std::move(value); }
    void SetProgress(float value) override;

protected:
    void RaiseFinished() override { Finished.RaiseLogged(ListenerError, *this); }

private:
    std::shared_ptr<platform::Bundle> bundle;
};

class TextureLoadArgs : public ITextureLoadArgs {
public:
    static constexpr int32_t DefaultFormat = 72;  ///< stands for RGBA with 8 bits per channel
    static constexpr int32_t AllMips = -1;

    explicit TextureLoadArgs(int32_t format = DefaultFormat, int32_t mipCount = AllMips, bool linear = false)
        : format(format), mipCount(mipCount), linear(linear) {}
    int32_t Format() const override { return format; }
    int32_t MipCount() const override { return mipCount; }
    bool Linear() const override { return linear; }

private:
    int32_t format, mipCount;
    bool linear;
};

class TextureRequest : public AssetRequest, public ITextureRequest {
public:
    explicit TextureRequest(const ITextureLoadArgs& args = Assets::TextureLoadArgs())
        : args(args.Format(), args.MipCount(), args.Linear()) {}

    const std::shared_ptr<Picture>& LoadedTexture() const override { return texture; }
    void SetLoadedTexture(std::shared_ptr<Picture> value) override { texture = std::move(value); }
    const ITextureLoadArgs& TextureLoadArgs() const override { return args; }
    void SetProgress(float value) override;

protected:
    void RaiseFinished() override { Finished.RaiseLogged(ListenerError, *this); }

private:
    std::shared_ptr<Picture> texture;
    Assets::TextureLoadArgs args;
};

}  // namespace Veltrane::Assets
