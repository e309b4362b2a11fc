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
    float timeLimit = 0;            ///< seconds for all of it; 0 waits as long as it takes
    float answerLimit = 0;          ///< seconds until the answer's headers are there; 0 likewise
    float stallLimit = 0;           ///< seconds in which nothing moves, or next to nothing; 0 likewise
    size_t sizeLimit = 64'000'000;  ///< bytes of the unpacked answer; a larger one ends the request
    bool followRedirects = true;
};

enum class WebProblem {
    None,          ///< an answer came, whatever its status
    NoConnection,  ///< none could be made, or it broke
    TimedOut,
    Aborted,
    BadAddress,  ///< no http or https address, or redirected to such a one
    BadRequest,  ///< a method or header that can't be sent
    Untrusted,   ///< the server's certificate
    TooLarge,    ///< the answer, for the request's limit
    DiskFull,    ///< while downloading
    Storage,     ///< a download could not be written for another reason
    Other,
};

struct WebAnswer {
    WebProblem problem = WebProblem::None;
    std::string reason;  ///< of a problem, for the log
    int status = 0;
    std::vector<std::pair<std::string, std::string>> headers;  ///< as sent; names in any letter case
    Bytes body;                                                ///< unpacked

    std::string BodyText() const;
    const std::string* FindHeader(std::string_view name) const;  ///< letter case does not count
};

/// HTTP and HTTPS. Each request runs on a thread of its own; nothing throws, an answer tells what went wrong.
class Web : public Reachable<Web> {
public:
    Web();
    virtual ~Web();  ///< aborts what still runs

    /// Blocks the calling thread. The token may be cancelled from any other.
    virtual WebAnswer SendNow(const WebRequest& request, const CancellationToken& token = {});
    /// The body goes to the file, which exists only once it is complete; a body that comes with another
    /// status than success stays in the answer. Progress, from 0 to 1 or -1 while the length is unknown, is
    /// told on the calling thread.
    virtual WebAnswer DownloadNow(const WebRequest& request, const std::filesystem::path& target,
                                  const std::function<void(float)>& progress = {},
                                  const CancellationToken& token = {});

    /// A certificate in a PEM file, for https to "localhost" and nowhere else. Before the first request.
    void TrustOnLocalhost(std::string certificateFile);

    Task<WebAnswer> Send(WebRequest request, CancellationToken token = {});
    /// Runs the job on a thread of its own. It may use this object: that one's end waits for it.
    void RunInBackground(std::function<void()> job);

private:
    class Lines;
    std::unique_ptr<Lines> lines;
};

}  // namespace platform
