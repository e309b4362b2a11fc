#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "platform/core/Reachable.h"
#include "platform/core/Task.h"
#include "platform/files/Files.h"

namespace platform {

struct WebRequest {
    std::string url;
    std::string method = "GET";
    std::vector<std::pair<std::string, std::string>> headers;
    Bytes body;
    float timeLimit = 0;  ///< seconds for all of it; 0 waits as long as it takes
    bool followRedirects = true;
};

enum class WebProblem {
    None,          ///< an answer came, whatever its status
    NoConnection,
    TimedOut,
    Aborted,
    BadAddress,
    Untrusted,     ///< the server's certificate
    Storage,       ///< a download could not be written
    Other,
};

struct WebAnswer {
    WebProblem problem = WebProblem::None;
    std::string reason;  ///< of a problem, for the log
    int status = 0;
    std::vector<std::pair<std::string, std::string>> headers;  ///< as sent; names in any letter case
    Bytes body;          ///< unpacked; empty for a download

    std::string BodyText() const;
    const std::string* FindHeader(std::string_view name) const;  ///< letter case does not count
};

/// HTTP and HTTPS. Each request runs on a thread of its own; nothing throws, an answer tells what went wrong.
class Web : public Reachable<Web> {
public:
    Web();
    virtual ~Web();

    /// Blocks the calling thread. The token may be cancelled from any other.
    virtual WebAnswer SendNow(const WebRequest& request, const CancellationToken& token = {});
    /// The body goes to the file, which exists only once it is complete. Progress, from 0 to 1 or -1 while the
    /// length is unknown, is told on the calling thread.
    virtual WebAnswer DownloadNow(const WebRequest& request, const std::filesystem::path& target,
                                  const std::function<void(float)>& progress = {},
                                  const CancellationToken& token = {});

    Task<WebAnswer> Send(WebRequest request, CancellationToken token = {});
};

}  // namespace platform
