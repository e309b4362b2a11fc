#include "sdk/assets/AssetsRequestStatusCode.h"

#include "sdk/web/FileDownloaderStatusCode.h"

namespace Veltrane::Assets {

NullableString AssetsRequestStatusCode::GetMessage(int32_t statusCode) {
    switch (statusCode) {
        case Success:
            return "Loading the resource has loaded successfully.";
        case UnknownError:
            return "Unknown assets request error.";
        case ResourceSaveFailed:
            return "Unknown error while saving the resource on disk.";
        case NoSpaceOnDisk:
            return "Not enough space on disk to save the resource.";
        case ResourceLoadFailed:
            return "Unknown error while loading the resource to memory.";
        case BadWebRequest:
            return "Invalid web request. Check settings of the resource variant in the config.";
        case WebRequestCanceled:
            return "Web request has been cancelled.";
        case AlreadyDownloading:
            return "Already downloading the assets resource by another request.";
        case ClientClosedRequest:
            return "Client closed the request.";
        case ServerError:
            return "Unknown server error.";
        default:
            return std::nullopt;
    }
}

int32_t AssetsRequestStatusCode::AnalyzeFileDownloaderStatusCode(int32_t code) {
    using Download = Web::FileDownloaderStatusCode;
    switch (code) {
        case Download::Success:
            return Success;
        case Download::FileSaveFailed:
        case Download::FileAlreadyExist:
            return ResourceSaveFailed;
        case Download::NoSpaceOnDisk:
            return NoSpaceOnDisk;
        case Download::BadWebRequest:
            return BadWebRequest;
        case Download::WebRequestCanceled:
            return WebRequestCanceled;
        case Download::ServerError:
            return ServerError;
        default:  // for example a timeout
            return UnknownError;
    }
}

}  // namespace Veltrane::Assets
