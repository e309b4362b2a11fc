#include "sdk/crosspromo/waterfall/ApiGetRequest.h"

#include "sdk/crosspromo/NetworkHandler.h"
#include "sdk/log/Log.h"

namespace Veltrane::CrossPromo::WaterfallSource {

float ApiGetRequest::Progress() const {
    if (!isSent) throw std::logic_error("The request has not been sent.");
    return IsDone() ? 1 : 0;
}

std::string ApiGetRequest::Error() const {
    if (!answer) return "";
    if (answer->problem != WebProblem::None) return answer->reason;
    return answer->status >= 400 ? Format("HTTP {0}", answer->status) : "";
}

void ApiGetRequest::SetTimeout(float seconds) {
    if (seconds < 0) throw ArgumentOutOfRangeError("value");
    request.timeLimit = seconds;
}

void ApiGetRequest::SetHeaders(const OrderedMap<std::string, std::string>& headers) {
    for (auto [name, value] : headers) request.headers.emplace_back(name, value);
}

bool ApiGetRequest::WarnIfSent() const {
    if (isSent) {
        Log::WarningFormat(
            "{0} Request has already been sent. To see if the request has been finished check {1} property.",
            LOGPrefix, "IsDone");
    }
    return isSent;
}

Task<> ApiGetRequest::Fetch(bool blocks) {
    auto self = shared_from_this();
    isSent = true;
    request.sizeLimit = NetworkHandler::MostBytes;
    if (blocks) {
        answer = Web::Current().SendNow(request);
    } else {
        answer = co_await Web::Current().Send(request);
    }
    HasSucceeded = RequestSucceeded();
}

void ApiGetRequest::Send(std::function<void(ApiGetRequest&)> requestCallback) {
    if (!requestCallback) throw ArgumentNullError("Cannot be null:requestCallback");
    if (WarnIfSent()) {
        if (IsDone()) requestCallback(*this);
        return;
    }
    Fetch(false).WhenDone([self = shared_from_this(), call = std::move(requestCallback)] { call(*self); });
}

Task<> ApiGetRequest::SendAsync() {
    if (WarnIfSent()) co_return;
    auto self = shared_from_this();
    co_await Fetch(BlockThread);
    if (HasSucceeded) {
        Log::InfoFormat("{0} Api get request succeeded with code {1}. Full Url: {2}.", LOGPrefix,
                        ResponseCode(), request.url);
    }
}

bool ApiGetRequest::RequestSucceeded() const {
    auto fail = [this](const char* reason) {
        Log::ErrorFormat(reason, LOGPrefix, Error());
        return false;
    };
    if (!answer) return fail("{0} Request has not finished yet.");
    switch (answer->problem) {
        case WebProblem::None:
            break;
        case WebProblem::TooLarge:
        case WebProblem::Other:
            return fail(
                "{0} The request succeeded in communicating with the server, but encountered an error while "
                "processing the data. Error: {1}.");
        default:
            return fail("{0} A connection error occured during a network call. Error: {1}");
    }
    if (answer->status < 400) return true;
    return fail(
        "{0} The request succeeded in communicating with the server, but received an error defined by "
        "connection protocol. Error: {1}.");
}

}  // namespace Veltrane::CrossPromo::WaterfallSource
