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
    NullableString Text;   ///< the body; null if the response didn't arrive completely
    std::string message;   ///< why the request failed
    int32_t code = 0;      ///< HTTP status; 0 when no response arrived
    bool success = false;  ///< a complete response arrived, with a status below 400
};

/// An HTTP request, which can be sent once. After Send() it keeps itself alive until it has ended:
///
///     auto request = std::make_shared<WebRequest>("https://…", payload);
///     request->DispatchEventsInMainThread = true;
///     request->Send([request = request.get()] { Show(request->Response()->Text); });
///
/// Set its fields before Send(), and don't change them afterwards.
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
    std::string Authorization;  ///< value of the Authorization header; if empty, it isn't sent
    /// Milliseconds to wait for the start of the response, and for each further part.
    int32_t Timeout = 10'000;
    bool AutomaticDecompression = false;
    /// Whether signals and callback come on the main thread. If false, they come on the request's own thread.
    bool DispatchEventsInMainThread = DispatchEventsToMainThreadByDefault;

    // At the end, Succeeded or Failed is raised, then Executed. Then the callback given to Send() is called.
    Signal<> Succeeded;
    Signal<> Failed;
    Signal<> Executed;

    std::string FullUrl() const;
    void SetRequestHeader(std::string name, std::string value);
    /// Throws an exception, and sends nothing, if a header is invalid. For example, it has a line break, or
    /// the value of "If-Modified-Since" isn't a date.
    void Send(std::function<void()> callback = {});
    void Abort() const {  ///< does nothing before Send()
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
    // Written on the request's own thread. Other threads may read them once `hasResponse` is true.
    WebResponse response;
    WebAnswer answer;
};

}  // namespace Veltrane::Web
