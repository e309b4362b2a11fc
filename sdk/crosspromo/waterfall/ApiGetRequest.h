#pragma once

#include "platform/core/Task.h"
#include "platform/web/Web.h"
#include "sdk/crosspromo/waterfall/Route.h"
#include "sdk/json/Json.h"

namespace Veltrane::CrossPromo::WaterfallSource {

/// A GET request to the campaign server. Create it with std::make_shared(), because it keeps itself alive
/// until it has ended. Main thread only.
class ApiGetRequest : public std::enable_shared_from_this<ApiGetRequest> {
public:
    static constexpr const char* LOGPrefix = "[ApiConnector]";

    ApiGetRequest(const std::string& url, const Route& route) { request.url = url + "/" + route.Build(); }
    virtual ~ApiGetRequest() = default;

    bool HasSucceeded = false;
    bool BlockThread = false;  ///< if true, SendAsync() blocks until the request has ended

    bool IsSent() const { return isSent; }
    bool IsDone() const { return answer.has_value(); }
    int64_t ResponseCode() const { return answer ? answer->status : 0; }
    float Progress() const;  ///< 0, or 1 if the request is done; throws std::logic_error before it is sent
    std::string Error() const;
    float Timeout() const { return request.timeLimit; }
    void SetTimeout(float seconds);  ///< throws ArgumentOutOfRangeError below 0

    // Only the first call sends the request. The callback of a later call is called at once if the answer has
    // already arrived, otherwise never.
    void Send(std::function<void(ApiGetRequest&)> requestCallback);
    Task<> SendAsync();
    bool RequestSucceeded() const;  ///< if false, logs the reason

protected:
    void SetHeaders(const OrderedMap<std::string, std::string>& headers);
    std::string Text() const { return answer ? answer->BodyText() : ""; }

private:
    bool WarnIfSent() const;
    Task<> Fetch(bool blocks);

    WebRequest request;
    bool isSent = false;
    std::optional<WebAnswer> answer;
};

/// An ApiGetRequest whose answer is JSON with an object of the type T.
template <class T>
class JsonApiGetRequest : public ApiGetRequest {
public:
    /// Creates a request without headers: RequestHeaders isn't sent. To send it, use the other constructor.
    JsonApiGetRequest(const std::string& url, const Route& route) : ApiGetRequest(url, route) {}
    JsonApiGetRequest(const std::string& url, const Route& route,
                      const OrderedMap<std::string, std::string>& additionalRequestHeaders)
        : ApiGetRequest(url, route) {
        for (auto [name, value] : additionalRequestHeaders) RequestHeaders[name] = value;
        SetHeaders(RequestHeaders);
    }

    OrderedMap<std::string, std::string> RequestHeaders = {{"accept", "application/json"}};

    /// The answer, or T() if the request hasn't succeeded.
    T Data() const { return HasSucceeded ? Serialization::Json::DeserializeFromString<T>(Text()) : T(); }
    void Send(std::function<void(T)> callback) {
        if (!callback) throw ArgumentNullError("Cannot be null:callback");
        ApiGetRequest::Send([this, callback = std::move(callback)](ApiGetRequest&) { callback(Data()); });
    }
    Task<T> SendAsync() {
        auto self = shared_from_this();
        co_await ApiGetRequest::SendAsync();
        co_return Data();
    }
};

}  // namespace Veltrane::CrossPromo::WaterfallSource
