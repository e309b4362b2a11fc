#include "sdk/web/FileDownloaderStatusCode.h"

namespace Veltrane::Web {

NullableString FileDownloaderStatusCode::GetMessage(int32_t code) {
    switch (code) {
        case Success:
            return "File has been successfully downloaded.";
        case UnknownError:
            return "Unknown file downloading error.";
        case Timeout:
            return "Request timed out.";
        case FileSaveFailed:
            return "Unknown error while saving file on disk.";
        case NoSpaceOnDisk:
            return "Not enough space on disk to save file.";
        case FileAlreadyExist:
            return "Destination target file exists. Set OverwriteIfExists to true, if you want to enable "
                   "file overwrites";
        case BadWebRequest:
            return "Invalid web request.";
        case WebRequestCanceled:
            return "Web request has been cancelled.";
        case ServerError:
            return "Unknown server error.";
        default:
            return std::nullopt;
    }
}

int32_t FileDownloaderStatusCode::AnalyzeHttpStatusCode(int32_t httpStatus) {
    if (httpStatus >= 200 && httpStatus < 300) return Success;
    if (httpStatus >= 500 && httpStatus < 600) return ServerError;
    return BadWebRequest;
}

}  // namespace Veltrane::Web
