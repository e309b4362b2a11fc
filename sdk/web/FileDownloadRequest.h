#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "platform/core/Signal.h"
#include "platform/web/Web.h"
#include "sdk/util/FileUtility.h"
#include "sdk/web/FileDownloaderStatusCode.h"

namespace Veltrane::Web {

/// Brings one file onto the device. The destination has the whole new file or is as it was. Held by a
/// `shared_ptr`, it stays alive until it has ended.
class FileDownloadRequest : public std::enable_shared_from_this<FileDownloadRequest> {
public:
    using TargetDirectory = Utility::TargetDirectory;

    static inline bool DispatchEventsToMainThreadByDefault = false;
    static constexpr int32_t DefaultTimeout = 60'000;

    /// The timeout is how many milliseconds may pass without any progress; 0: the default.
    FileDownloadRequest(std::string fileUrl, std::string_view destinationPath,
                        TargetDirectory targetDirectory = TargetDirectory::Global, int32_t timeout = 0);
    FileDownloadRequest(std::string fileUrl, std::string_view destinationPath, int32_t timeout)
        : FileDownloadRequest(std::move(fileUrl), destinationPath, TargetDirectory::Global, timeout) {}
    /// Under the name that the file has in its URL.
    FileDownloadRequest(const std::string& fileUrl, TargetDirectory targetDirectory, int32_t timeout = 0);
    FileDownloadRequest(const FileDownloadRequest&) = delete;
    FileDownloadRequest& operator=(const FileDownloadRequest&) = delete;

    bool OverwriteIfExists = false;
    bool DispatchEventsInMainThread = DispatchEventsToMainThreadByDefault;  ///< else on whatever thread

    Signal<> DownloadProgressChanged;
    Signal<float> DownloadProgressChangedTo;
    // One of the first two, then the third.
    Signal<> Succeded;
    Signal<> Failed;
    Signal<> Executed;

    void StartDownload();
    void CancelDownload() const { cancel.Cancel(); }  ///< also before it has begun

    const std::string& FileUrl() const { return fileUrl; }
    const std::string& DestinationPath() const { return destinationPath; }
    float DownloadProgress() const { return downloadProgress; }  ///< 0 to 1, in steps of a hundredth
    bool Completed() const { return completed; }                 ///< with success or without
    // What came of it, once it is completed
    const std::string& Error() const { return error; }
    int32_t StatusCode() const { return statusCode; }  ///< one of FileDownloaderStatusCode
    bool MayWorkLater() const;  ///< the connection failed, or the disk, not the file's server
    NullableString GetResponseHeader(std::string_view name) const;

private:
    void Download();
    void TellProgress(float share);
    void Finish();
    void Fail(std::string message, int32_t status);
    void Complete();

    std::string fileUrl;
    std::string destinationPath;
    int32_t timeout;
    CancellationSource cancel;
    std::atomic<float> downloadProgress = 0;
    std::atomic<bool> started = false, completed = false;
    std::string error;
    int32_t statusCode = FileDownloaderStatusCode::Success;
    WebAnswer answer;
};

}  // namespace Veltrane::Web
