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
    std::string url = {};
    std::string method = "GET";
    std::vector<std::pair<std::string, std::string>> headers = {};
    Bytes body = {};
    float timeLimit = 0;    ///< seconds for the whole request; 0 for no limit
    float answerLimit = 0;  ///< seconds until the answer's headers have arrived; 0 for no limit
    /// The request fails if less than 100 bytes per second arrive for this many seconds. 0 for no limit.
    float stallLimit = 0;
    size_t sizeLimit = 64'000'000;  ///< bytes of the decompressed answer; a larger one ends the request
    bool followRedirects = true;
};

enum class WebProblem {
    None,          ///< an answer arrived, whatever its HTTP status
    NoConnection,  ///< no connection could be made, or it broke
    TimedOut,
    Aborted,
    BadAddress,  ///< not an http or https address, or redirected to such an address
    BadRequest,  ///< a method or header that can't be sent
    Untrusted,   ///< the server's certificate isn't valid
    TooLarge,    ///< the answer is too large, see WebRequest::sizeLimit
    DiskFull,    ///< no room for a downloaded file
    Storage,     ///< a downloaded file could not be written for another reason
    Other,
};

struct WebAnswer {
    WebProblem problem = WebProblem::None;
    std::string reason;  ///< describes the problem, for the log
    int status = 0;
    std::vector<std::pair<std::string, std::string>> headers;  ///< as sent, so names can have any letter case
    Bytes body;  ///< decompressed; empty if it was written to a file

    std::string BodyText() const;  ///< the body as UTF-8, converted from the charset that the headers name
    /// The value of a header, or null if there is none. Ignores letter case.
    const std::string* FindHeader(std::string_view name) const;
};

/// Sends HTTP and HTTPS requests. If one fails, nothing is thrown: WebAnswer::problem tells what went wrong.
class Web : public Reachable<Web> {
public:
    Web();
    virtual ~Web();  ///< aborts running requests and waits for their threads

    /// Sends a request and blocks the calling thread until it has ended. Any other thread may cancel the
    /// token to abort the request.
    virtual WebAnswer SendNow(const WebRequest& request, const CancellationToken& token = {});
    /// Like SendNow(), but writes the body to the file `target`, which appears only when it is complete. If
    /// the status isn't a success, the body is in the answer and no file is written. `progress` is called on
    /// the calling thread with the received share, 0 to 1, or with -1 if the length is unknown.
    virtual WebAnswer DownloadNow(const WebRequest& request, const std::filesystem::path& target,
                                  const std::function<void(float)>& progress = {},
                                  const CancellationToken& token = {});

    /// Trusts the certificate in this PEM file for https requests to "localhost", also where they are
    /// redirected to another host. Call it before the first request.
    void TrustOnLocalhost(std::string certificateFile);

    /// Like SendNow(), but on a new thread.
    Task<WebAnswer> Send(WebRequest request, CancellationToken token = {});
    /// Runs the job on a new thread. The job may use this object: the destructor waits until the job has
    /// ended.
    void RunInBackground(std::function<void()> job);

private:
    class HandlePool;
    std::unique_ptr<HandlePool> handlePool;
};

}  // namespace platform
