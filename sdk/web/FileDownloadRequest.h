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

/// Downloads one file. The destination file is created or replaced only when the download is complete. Create
/// the request by std::make_shared(): it then keeps itself alive until the download has ended.
class FileDownloadRequest : public std::enable_shared_from_this<FileDownloadRequest> {
public:
    using TargetDirectory = Utility::TargetDirectory;

    static inline bool DispatchEventsToMainThreadByDefault = false;
    static constexpr int32_t DefaultTimeout = 60'000;  ///< milliseconds

    /// The download fails after `timeout` milliseconds without progress. 0 stands for DefaultTimeout.
    FileDownloadRequest(std::string fileUrl, std::string_view destinationPath,
                        TargetDirectory targetDirectory = TargetDirectory::Global, int32_t timeout = 0);
    FileDownloadRequest(std::string fileUrl, std::string_view destinationPath, int32_t timeout)
        : FileDownloadRequest(std::move(fileUrl), destinationPath, TargetDirectory::Global, timeout) {}
    /// Saves the file under the name that it has in its URL.
    FileDownloadRequest(const std::string& fileUrl, TargetDirectory targetDirectory, int32_t timeout = 0);
    FileDownloadRequest(const FileDownloadRequest&) = delete;
    FileDownloadRequest& operator=(const FileDownloadRequest&) = delete;

    bool OverwriteIfExists = false;
    /// Whether the signals below are raised on the main thread. If false, they can come on any thread.
    bool DispatchEventsInMainThread = DispatchEventsToMainThreadByDefault;

    Signal<> DownloadProgressChanged;
    Signal<float> DownloadProgressChangedTo;  ///< 0 to 1
    // At the end, Succeded or Failed is raised, and then Executed.
    Signal<> Succeded;
    Signal<> Failed;
    Signal<> Executed;

    void StartDownload();
    /// Makes the download fail with WebRequestCanceled. If it hasn't started yet, it fails when it is
    /// started.
    void CancelDownload() const { cancel.Cancel(); }

    const std::string& FileUrl() const { return fileUrl; }
    const std::string& DestinationPath() const { return destinationPath; }
    float DownloadProgress() const { return downloadProgress; }  ///< 0 to 1, in steps of a hundredth
    bool Completed() const { return completed; }  ///< whether it has ended, successfully or not
    // The result. Valid when Completed() is true.
    const std::string& Error() const { return error; }
    int32_t StatusCode() const { return statusCode; }  ///< one of FileDownloaderStatusCode
    /// Whether another try could succeed: the connection or the disk failed, or the download was cancelled.
    /// False if the server refused the file.
    bool MayWorkLater() const;
    NullableString GetResponseHeader(std::string_view name) const;

private:
    void Download();
    void ReportProgress(float share);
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
