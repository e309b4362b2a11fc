#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "sdk/assets/IAssetRequest.h"
#include "sdk/web/FileDownloadRequest.h"

namespace Veltrane::Assets {

/// Downloads one file into the cache. Create it by std::make_shared(): it then keeps itself alive until the
/// download has ended.
class AssetFileDownloadRequest : public IAssetFileDownloadRequest,
                                 public std::enable_shared_from_this<AssetFileDownloadRequest> {
public:
    /// `relativeSavePath` is the file's path in the cache, without extension. The download fails after
    /// `timeout` milliseconds without progress.
    AssetFileDownloadRequest(std::string url, std::string relativeSavePath, uint32_t version,
                             int32_t timeout);

    bool IsDone() const override { return isDone; }
    bool IsSuccessful() const override { return isSuccessful; }
    int32_t StatusCode() const override { return statusCode; }
    void SetStatusCode(int32_t value) override { statusCode = value; }
    std::string Error() const override { return error; }
    bool MayWorkLater() const override { return mayWorkLater; }
    std::string DestinationPath() const override;
    std::string DownloadedFileLocation() const override { return isSuccessful ? relativeSavePath : ""; }
    std::string FileUrl() const override { return fileUrl; }
    void StartDownload(ProgressCallback downloadProgressChangedTo = {}, EndCallback downloadSucceeded = {},
                       EndCallback downloadFailed = {}) override;
    void CancelDownload() override;

    // These functions end the request without a download, and call the callbacks at once. Succeed() is for a
    // file that is already in the cache.
    void Succeed(const std::string& cachedFile, const ProgressCallback& progress,
                 const EndCallback& succeeded);
    void Fail(int32_t status, std::string reason, const ProgressCallback& progress,
              const EndCallback& failed);

private:
    void OnExecuted(const Web::FileDownloadRequest& download);
    void TakeIn(const Web::FileDownloadRequest& download);
    void DropPartial(const Web::FileDownloadRequest& download) const;
    void SetFailed(int32_t status, std::string reason);

    std::string fileUrl;
    std::string relativeSavePath;  ///< gets the file's extension when the download has succeeded
    uint32_t version;
    int32_t timeout;
    /// The running download, which keeps this object alive.
    std::weak_ptr<Web::FileDownloadRequest> fileDownloadRequest;
    EndCallback successCallback, failureCallback;
    bool downloadStarted = false, isCancelled = false, isDone = false, isSuccessful = false;
    bool mayWorkLater = false;
    int32_t statusCode = 0;
    std::string error;
};

/// A request that has failed because its URL is empty. The failure callback gets it.
class FailedProcessingAssetFileDownloadRequest : public IAssetFileDownloadRequest {
public:
    explicit FailedProcessingAssetFileDownloadRequest(std::string url) : fileUrl(std::move(url)) {}

    bool IsDone() const override { return true; }
    bool IsSuccessful() const override { return false; }
    int32_t StatusCode() const override { return statusCode; }
    void SetStatusCode(int32_t value) override { statusCode = value; }
    std::string Error() const override { return "Request failed during processing."; }
    std::string DestinationPath() const override { return ""; }
    std::string DownloadedFileLocation() const override { return ""; }
    std::string FileUrl() const override { return fileUrl; }
    void StartDownload(ProgressCallback, EndCallback, EndCallback) override {}
    void CancelDownload() override {}

private:
    std::string fileUrl;
    int32_t statusCode = 0;
};

}  // namespace Veltrane::Assets
