#include "sdk/web/FileDownloadRequest.h"

#include <cmath>

#include "platform/core/Text.h"
#include "platform/files/Files.h"
#include "sdk/json/Exceptions.h"
#include "sdk/log/Log.h"
#include "sdk/web/DispatchEvent.h"

namespace Veltrane::Web {
namespace {

constexpr size_t MostBytes = 2'000'000'000;

std::string FileNameOf(std::string_view url) { return std::string(url.substr(url.rfind('/') + 1)); }

}  // namespace

FileDownloadRequest::FileDownloadRequest(std::string url, std::string_view path,
                                         TargetDirectory targetDirectory, int32_t timeout)
    : fileUrl(std::move(url)),
      destinationPath(Utility::FileUtility::GetGlobalPathToFile(path, targetDirectory)),
      timeout(timeout > 0 ? timeout : DefaultTimeout) {}

FileDownloadRequest::FileDownloadRequest(const std::string& url, TargetDirectory targetDirectory,
                                         int32_t timeout)
    : FileDownloadRequest(url, FileNameOf(url), targetDirectory, timeout) {}

NullableString FileDownloadRequest::GetResponseHeader(std::string_view name) const {
    auto value = completed ? answer.FindHeader(name) : nullptr;
    return value ? NullableString(*value) : std::nullopt;
}

void FileDownloadRequest::StartDownload() {
    if (started.exchange(true)) {
        return Exceptions::Throw(std::logic_error("A file download can be started only once: " + fileUrl));
    }
    if (!OverwriteIfExists && Files::Exists(destinationPath)) {
        return Fail(Format("Destination target file ({0}) exists. Set OverwriteIfExists to true, if you want "
                           "to enable file overwrites.",
                           destinationPath),
                    FileDownloaderStatusCode::FileAlreadyExist);
    }
    platform::Web::Current().RunInBackground([self = shared_from_this()] { self->Download(); });
}

void FileDownloadRequest::Download() {
    try {
        platform::WebRequest request{.url = fileUrl};
        request.answerLimit = request.stallLimit = static_cast<float>(timeout) / 1000;
        request.sizeLimit = MostBytes;
        answer = platform::Web::Current().DownloadNow(
            request, destinationPath, [this](float share) { ReportProgress(share); }, cancel.Token());
        answer.body = {};
        Finish();
    } catch (const std::exception& problem) {
        Fail(Format("Unhandled exception during file download.\n{0} ", problem.what()),
             FileDownloaderStatusCode::FileSaveFailed);
    }
}

/// `share` is negative if the server didn't send the size of the file. Then no progress is reported.
void FileDownloadRequest::ReportProgress(float share) {
    auto progress = std::floor(share * 100) / 100;
    if (share < 0 || progress == downloadProgress) return;
    downloadProgress = progress;
    auto self = shared_from_this();
    DispatchEvent(DispatchEventsInMainThread, [self] { self->DownloadProgressChanged.Raise(); });
    DispatchEvent(DispatchEventsInMainThread,
                  [self, progress] { self->DownloadProgressChangedTo.Raise(progress); });
}

void FileDownloadRequest::Finish() {
    using Status = FileDownloaderStatusCode;
    switch (answer.problem) {
        case WebProblem::None:
            if (Status::AnalyzeHttpStatusCode(answer.status) == Status::Success) return Complete();
            return Fail(Format("The remote server returned an error: ({0}).", answer.status),
                        Status::AnalyzeHttpStatusCode(answer.status));
        case WebProblem::TimedOut:
            return Fail(*Status::GetMessage(Status::Timeout), Status::Timeout);
        case WebProblem::Aborted:
            return Fail("Request has been cancelled.", Status::WebRequestCanceled);
        case WebProblem::DiskFull:
            Log::Error("Can't start download, because disk is full");
            return Fail("There is no space on the disk to download the file", Status::NoSpaceOnDisk);
        case WebProblem::Storage:
            return Fail(Format("Unhandled IO exception during file download.\n{0} ", answer.reason),
                        Status::FileSaveFailed);
        default:  // the HTTP status is 0 if no response came
            return Fail(answer.reason,
                        answer.status ? Status::AnalyzeHttpStatusCode(answer.status) : Status::BadWebRequest);
    }
}

bool FileDownloadRequest::MayWorkLater() const {
    switch (answer.problem) {
        case WebProblem::NoConnection:
        case WebProblem::TimedOut:
        case WebProblem::Aborted:
        case WebProblem::DiskFull:
        case WebProblem::Storage:
            return true;
        default:
            return false;
    }
}

void FileDownloadRequest::Fail(std::string message, int32_t status) {
    error = std::move(message);
    statusCode =
        status == FileDownloaderStatusCode::Success ? FileDownloaderStatusCode::UnknownError : status;
    Complete();
}

void FileDownloadRequest::Complete() {
    completed = true;
    auto self = shared_from_this();
    DispatchEvent(DispatchEventsInMainThread, [self] {
        (self->statusCode == FileDownloaderStatusCode::Success ? self->Succeded : self->Failed).Raise();
    });
    DispatchEvent(DispatchEventsInMainThread, [self] { self->Executed.Raise(); });
}

}  // namespace Veltrane::Web
