#pragma once

#include "platform/core/Task.h"
#include "platform/web/Web.h"
#include "sdk/crosspromo/waterfall/Route.h"
#include "sdk/json/Json.h"

namespace Veltrane::CrossPromo::WaterfallSource {

/// One question to a route of the campaign server. Held by a `shared_ptr`, it stays alive until it has ended.
/// Main thread only.
class ApiGetRequest : public std::enable_shared_from_this<ApiGetRequest> {
public:
    static constexpr const char* LOGPrefix = "[ApiConnector]";

    ApiGetRequest(const std::string& url, const Route& route) { request.url = url + "/" + route.Build(); }
    virtual ~ApiGetRequest() = default;

    bool HasSucceeded = false;
    bool BlockThread = false;  ///< SendAsync() then returns only when it has ended

    bool IsSent() const { return isSent; }
    bool IsDone() const { return answer.has_value(); }
    int64_t ResponseCode() const { return answer ? answer->status : 0; }
    float Progress() const;  ///< 0 to 1; throws std::logic_error before it is sent
    std::string Error() const;
    float Timeout() const { return request.timeLimit; }
    void SetTimeout(float seconds);  ///< throws ArgumentOutOfRangeError below 0

    // Only the first one sends. A second callback is called only when the answer is there already.
    void Send(std::function<void(ApiGetRequest&)> requestCallback);
    Task<> SendAsync();
    bool RequestSucceeded() const;  ///< logs why not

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

/// The same for an answer that is a T.
template <class T>
class JsonApiGetRequest : public ApiGetRequest {
public:
    /// Its headers stay here.
    JsonApiGetRequest(const std::string& url, const Route& route) : ApiGetRequest(url, route) {}
    JsonApiGetRequest(const std::string& url, const Route& route,
                      const OrderedMap<std::string, std::string>& additionalRequestHeaders)
        : ApiGetRequest(url, route) {
        for (auto [name, value] : additionalRequestHeaders) RequestHeaders[name] = value;
        SetHeaders(RequestHeaders);
    }

    OrderedMap<std::string, std::string> RequestHeaders = {{"accept", "application/json"}};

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
