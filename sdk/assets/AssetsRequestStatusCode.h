#pragma once

#include <cstdint>

#include "sdk/log/Namespaces.h"

namespace Veltrane::Assets {

/// How a request of the assets service ended.
class AssetsRequestStatusCode {
public:
    static constexpr int32_t Success = 0, UnknownError = 1, ResourceSaveFailed = 100, NoSpaceOnDisk = 101,
                             ResourceLoadFailed = 200, BadWebRequest = 400, WebRequestCanceled = 401,
                             AlreadyDownloading = 402, ClientClosedRequest = 499, ServerError = 500;

    static NullableString GetMessage(int32_t statusCode);  ///< null for an unknown code
    /// Converts a FileDownloaderStatusCode to one of the codes above.
    static int32_t AnalyzeFileDownloaderStatusCode(int32_t code);
};

}  // namespace Veltrane::Assets
