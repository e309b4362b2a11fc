/*
 * Downloads one file into the cache and reports the end through one of two callbacks.
 * StartDownload() creates the web request and connects its events. OnExecuted() then decides the
 * outcome: TakeIn() hands a complete file to the cache, and after a failure DropPartial() removes
 * what was written. Succeed() and Fail() end a request without any download. All these paths set
 * isDone before they call back, so a callback sees a finished request.
 */
#include "sdk/assets/AssetFileDownloadRequest.h"

#include <algorithm>

#include "platform/core/Text.h"
#include "sdk/assets/AssetsRequestStatusCode.h"
#include "sdk/assets/Cache.h"
#include "sdk/assets/ContentTypes.h"
#include "sdk/log/Log.h"

// Each download writes to its own partial file, for example "Temp/logo_123.7.partial", because several
// downloads can have the same destination. When the file is complete, Cache::TakeIn() moves it to its
// destination.

namespace Veltrane::Assets {
namespace {

// The counter makes names unique within one run of the program. It is a plain static variable
// without a lock, so downloads must not be started from several threads at once.
std::string NewPartialPath(std::string_view path) {
    static uint32_t count = 0;
    return Format("{0}.{1}{2}", path, ++count, Cache::PartialExtension);
}

// Compares the whole header value, so a type followed by parameters, such as "text/plain;
// charset=utf-8", matches only an identical entry. An unknown type gives an empty extension.
std::string ExtensionOf(std::string_view contentType) {
    auto known = std::ranges::find(ContentTypes, contentType, [](auto& row) { return row.first; });
    return known == ContentTypes.end() ? "" : std::string(known->second);
}

}  // namespace

AssetFileDownloadRequest::AssetFileDownloadRequest(std::string url, std::string relativeSavePath,
                                                   uint32_t version, int32_t timeout)
    : fileUrl(std::move(url)),
      relativeSavePath(std::move(relativeSavePath)),
      version(version),
      timeout(timeout) {}

// The path of the final file, not of the partial one. It changes on success, when relativeSavePath
// is replaced by the path that the cache returns.
std::string AssetFileDownloadRequest::DestinationPath() const {
    return Cache::GetGlobalPath(relativeSavePath);
}

void AssetFileDownloadRequest::StartDownload(ProgressCallback downloadProgressChangedTo,
                                             EndCallback downloadSucceeded, EndCallback downloadFailed) {
    // A request works only once. This also rejects one that Succeed() or Fail() has ended. The
    // callbacks of a rejected call are dropped without being called.
    if (isDone) return Log::Error("The download process has already been finalized.");
    if (downloadStarted) return Log::Error("The download process has already been started");
    downloadStarted = true;
    successCallback = std::move(downloadSucceeded);
    failureCallback = std::move(downloadFailed);

    auto download = std::make_shared<Web::FileDownloadRequest>(fileUrl, NewPartialPath(relativeSavePath),
                                                               Cache::CacheTargetDirectory, timeout);
    fileDownloadRequest = download;
    // The counter in the partial name starts again with each run, so a file left by an earlier run
    // may have the same name.
    download->OverwriteIfExists = true;
    download->DispatchEventsInMainThread = true;
    download->DownloadProgressChangedTo.Add(
        [self = shared_from_this(), progress = std::move(downloadProgressChangedTo)](float value) {
            if (progress && !self->isCancelled) progress(value);
        });
    // The handlers hold this request, and the download holds the handlers. The download itself is
    // captured as a plain pointer, because a shared one would make it own itself and never be
    // freed. For the same reason the member is only a weak pointer.
    download->Executed.Add(
        [self = shared_from_this(), download = download.get()] { self->OnExecuted(*download); });
    // CancelDownload() may have been called before there was a download to pass it to. The
    // download is still started, because its Executed event is what ends this request.
    if (isCancelled) download->CancelDownload();
    download->StartDownload();
}

void AssetFileDownloadRequest::CancelDownload() {
    isCancelled = true;
    if (auto download = fileDownloadRequest.lock()) download->CancelDownload();
}

void AssetFileDownloadRequest::OnExecuted(const Web::FileDownloadRequest& download) {
    using Status = AssetsRequestStatusCode;
    mayWorkLater = download.MayWorkLater();
    if (download.StatusCode() != Web::FileDownloaderStatusCode::Success) {
        SetFailed(Status::AnalyzeFileDownloaderStatusCode(download.StatusCode()), download.Error());
    } else if (isCancelled) {  // cancelled after the download had succeeded
        SetFailed(Status::WebRequestCanceled, "Request has been cancelled.");
    } else {
        TakeIn(download);
    }
    isDone = true;
    if (!isSuccessful) DropPartial(download);
    // Move the callback out and clear both members before the call. This frees whatever they
    // captured, for example a pointer to this request that would keep it alive for ever.
    auto callback = isSuccessful ? std::move(successCallback) : std::move(failureCallback);
    successCallback = failureCallback = {};
    if (callback) callback(*this);
}

void AssetFileDownloadRequest::TakeIn(const Web::FileDownloadRequest& download) {
    auto partial = std::filesystem::path(download.DestinationPath());
    auto type = download.GetResponseHeader("Content-Type").value_or("");
    try {
        // Builds the partial file's path relative to the cache, like the destination. With
        // "Temp/logo_123" and a partial file named "logo_123.7.partial", the result is
        // "Temp/logo_123.7.partial".
        auto partialPath = std::filesystem::path(relativeSavePath).parent_path() / partial.filename();
        relativeSavePath =
            Cache::TakeIn(partialPath.string(), relativeSavePath, {version, type, ExtensionOf(type)}).path;
        // Reached only if the cache has taken the file. After a FileError the flag stays false, so
        // OnExecuted() deletes the partial file and calls the failure callback.
        isSuccessful = true;
    } catch (const FileError& problem) {
        SetFailed(problem.Problem() == FileProblem::DiskFull ? AssetsRequestStatusCode::NoSpaceOnDisk
                                                             : AssetsRequestStatusCode::ResourceSaveFailed,
                  problem.what());
    }
}

void AssetFileDownloadRequest::DropPartial(const Web::FileDownloadRequest& download) const {
    try {
        Utility::FileUtility::DeleteFile(download.DestinationPath(), Utility::TargetDirectory::Global);
    } catch (const FileError& problem) {  // the callbacks must be called all the same
        Log::Error(problem.what());
    }
    // Comes after the deletion, because the folder can't be empty while the partial file is in it.
    Cache::DeleteEmptyParentDirectories(relativeSavePath);
}

// Only records the reason. The callers set isDone and call the failure callback.
void AssetFileDownloadRequest::SetFailed(int32_t status, std::string reason) {
    statusCode = status;
    error = std::move(reason);
}

void AssetFileDownloadRequest::Succeed(const std::string& cachedFile, const ProgressCallback& progress,
                                       const EndCallback& succeeded) {
    relativeSavePath = cachedFile;
    isDone = isSuccessful = true;
    if (progress) progress(1);
    if (succeeded) succeeded(*this);
}

void AssetFileDownloadRequest::Fail(int32_t status, std::string reason, const ProgressCallback& progress,
                                    const EndCallback& failed) {
    SetFailed(status, std::move(reason));
    isDone = true;
    // Progress goes to 1 after a failure too, so a listener must not take 1 as success.
    if (progress) progress(1);
    if (failed) failed(*this);
}

}  // namespace Veltrane::Assets
