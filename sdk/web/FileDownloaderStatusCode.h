#pragma once

#include <cstdint>

#include "sdk/log/Namespaces.h"

namespace Veltrane::Web {

/// How a file download ended.
class FileDownloaderStatusCode {
public:
    static constexpr int32_t Success = 0, UnknownError = 1, Timeout = 2, FileSaveFailed = 100,
                             NoSpaceOnDisk = 101, FileAlreadyExist = 102, BadWebRequest = 400,
                             WebRequestCanceled = 401, ServerError = 500;

    static NullableString GetMessage(int32_t code);  ///< null for an unknown code
    static int32_t AnalyzeHttpStatusCode(int32_t httpStatus);
};

}  // namespace Veltrane::Web
