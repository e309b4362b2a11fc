#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "platform/core/OrderedMap.h"
#include "platform/core/Signal.h"
#include "platform/web/Web.h"
#include "sdk/log/Namespaces.h"
#include "sdk/util/WebRequestPayload.h"

namespace Veltrane::Web {

struct WebResponse {
    NullableString Text;  ///< none when no body came, or not all of it
    std::string message;  ///< why it failed
    int32_t code = 0;     ///< HTTP status; 0 when no response arrived
    bool success = false;
};

/// One request to a server, sent once. It stays alive until it has ended, whoever still holds it:
///
///     auto request = std::make_shared<WebRequest>("https://…", payload);
///     request->DispatchEventsInMainThread = true;
///     request->Send([request = request.get()] { Show(request->Response()->Text); });
///
/// It is filled in before it is sent, and not changed after that.
class WebRequest : public std::enable_shared_from_this<WebRequest> {
public:
    static inline bool DispatchEventsToMainThreadByDefault = false;

    explicit WebRequest(std::string url, std::shared_ptr<const IWebRequestPayload> payload = nullptr);
    WebRequest(const WebRequest&) = delete;
    WebRequest& operator=(const WebRequest&) = delete;

    const std::string Url;
    std::shared_ptr<const IWebRequestPayload> Payload;
    std::string Method;
    std::string ContentType;
    std::string Authorization;  ///< the header's value; empty: none is sent
    int32_t Timeout = 10'000;   ///< ms until the response begins, and without a letter of its body
    bool AutomaticDecompression = false;
    bool DispatchEventsInMainThread = DispatchEventsToMainThreadByDefault;  ///< else on a thread of its own

    // One of the first two, then the third, then the callback of Send().
    Signal<> Succeeded;
    Signal<> Failed;
    Signal<> Executed;

    std::string FullUrl() const;
    void SetRequestHeader(std::string name, std::string value);
    /// Throws, and sends nothing, when a header can't be sent: a line break in it, or no date where one
    /// belongs.
    void Send(std::function<void()> callback = {});
    void Abort() const {  ///< nothing before it is sent
        if (sent) abort.Cancel();
    }

    bool Sent() const { return sent; }
    bool HasResponse() const { return hasResponse; }
    const WebResponse* Response() const { return hasResponse ? &response : nullptr; }
    NullableString GetResponseHeader(std::string_view name) const;

private:
    platform::WebRequest Prepare() const;
    void Execute(const platform::WebRequest& prepared);
    void Finish();

    OrderedMap<std::string, std::string> customHeaders;
    CancellationSource abort;
    std::function<void()> sendCallback;
    std::atomic<bool> sent = false, hasResponse = false;
    WebResponse response;  ///< final, like the answer, once `hasResponse` is set
    WebAnswer answer;
};

}  // namespace Veltrane::Web
