#include "sdk/crosspromo/NetworkHandler.h"

#include "platform/core/Clock.h"
#include "platform/device/Device.h"
#include "sdk/crosspromo/CrossPromoService.h"
#include "sdk/host/BehaviourHost.h"
#include "sdk/log/Log.h"

namespace Veltrane::CrossPromo {
namespace {

WebRequest JsonPost(const std::string& url, const std::string& body) {
    auto bytes = std::as_bytes(std::span(body));
    return {.url = url,
            .method = "POST",
            .headers = {{"Content-Type", "application/json"}},
            .body = Bytes(bytes.begin(), bytes.end()),
            .timeLimit = NetworkHandler::ExchangeLimit,
            .sizeLimit = NetworkHandler::MostBytes};
}

bool IsSuccess(int status) { return status >= 200 && status < 300; }

}  // namespace

/// Decides when a request is tried again and when to give up. Attempts are made in rows: within a row, each
/// delay is twice as long as the one before. After a row, there is a longer pause.
class NetworkHandler::Attempts {
public:
    Attempts(NetworkHandler& handler, const std::string& logPrefix)
        : handler(handler), logPrefix(logPrefix) {}

    int32_t Count() const { return count; }
    float Delay() const { return delay; }

    /// Call it before each attempt. Returns true if the attempt should be made, and false to give up. Between
    /// two rows of attempts, it returns only after the pause.
    Task<bool> Next() {
        while (true) {
            if (!isRowRunning && !BeginRow()) co_return false;
            if (Clock::Current().RealTime() - begin < window) break;
            if (hasServerError) {
                Log::ErrorFormat(
                    "{0} Could not retrieve data from the server after {1} attempts. No further attempts "
                    "will be made.",
                    logPrefix, count);
                co_return false;
            }
            Log::InfoFormat(
                "{0} Could not retrieve data from the server after {1} attempts. Waiting {2} seconds to "
                "try again.",
                logPrefix, count, CoolOff);
            co_await platform::Delay(CoolOff, handler.ending);
            isRowRunning = false;
        }
        if (hasServerError) window = WindowAfterServerError;
        ++count;
        co_return true;
    }
    Task<> Wait() {
        auto seconds = std::exchange(delay, delay * 2);
        co_await platform::Delay(seconds, handler.ending);
    }
    Task<> WaitAfterServerError() {
        hasServerError = true;
        return Wait();
    }

private:
    /// In seconds. A row of attempts ends after Window, or after WindowAfterServerError if the server has
    /// reported an internal error. CoolOff is the pause between two rows. FirstDelay is the delay after the
    /// first attempt of a row.
    static constexpr float Window = 30, WindowAfterServerError = 1800, CoolOff = 30, FirstDelay = 0.5f;

    bool BeginRow() {
        if (handler.stopDownload) {
            Log::InfoFormat("{0} The request has been cancelled.", logPrefix);
            return false;
        }
        isRowRunning = true;
        begin = Clock::Current().RealTime();
        window = Window;
        delay = FirstDelay;
        count = 0;
        hasServerError = false;
        return true;
    }

    NetworkHandler& handler;
    const std::string& logPrefix;
    bool isRowRunning = false, hasServerError = false;
    double begin = 0;
    float window = Window, delay = FirstDelay;
    int32_t count = 0;
};

std::shared_ptr<NetworkHandler> NetworkHandler::Create() {
    auto handler = std::make_shared<NetworkHandler>();
    handler->ending = CrossPromoService::Ending();
    return handler;
}

bool NetworkHandler::Offline() { return Clock::Current().RealTime() < OfflineUntil; }

bool NetworkHandler::IsNetworkNotReachable() {
    return Device::Current().facts.reachability == Reachability::None;
}

std::string NetworkHandler::WithPath(std::string_view serverUrl, std::string_view route) {
    auto host = serverUrl.find("://");
    host = host == std::string_view::npos ? 0 : host + 3;
    auto path = std::min(serverUrl.find_first_of("/?#", host), serverUrl.size());
    auto query = std::min(serverUrl.find('?', path), serverUrl.size());
    return std::string(serverUrl.substr(0, path)) + std::string(route) + std::string(serverUrl.substr(query));
}

/// Sends a request and updates Offline(). Throws TaskCancelled if the service has stopped.
Task<WebAnswer> NetworkHandler::Send(WebRequest request) {
    auto token = ending;
    auto answer = co_await Web::Current().Send(std::move(request), token);
    token.ThrowIfCancelled();
    // Seconds for which Offline() returns true after a failure. If a server accepts queries and never
    // answers, each of them fails 60.5 seconds after the one before.
    constexpr double Doubt = 70;
    if (answer.problem == WebProblem::None || answer.problem == WebProblem::TooLarge) {
        OfflineUntil = 0;
    } else if (answer.problem != WebProblem::BadAddress) {  // a bad address says nothing about the connection
        OfflineUntil = Clock::Current().RealTime() + Doubt;
    }
    co_return answer;
}

Task<NullableString> NetworkHandler::Post(std::string url, std::string body, std::string logPrefix,
                                          bool returnEarly) {
    auto self = shared_from_this();
    Log::InfoFormat("{0} Sent at {1}, payload -> {2}.", logPrefix, url, body);
    Attempts attempts(*this, logPrefix);
    while (co_await attempts.Next()) {
        if (attempts.Count() > 1) {
            Log::InfoFormat("{0} Querying {1} on retry attempt {2}.", logPrefix, url, attempts.Count());
        }
        auto request = JsonPost(url, body);
        auto answer = co_await Send(std::move(request));
        if (answer.problem == WebProblem::NoConnection || answer.problem == WebProblem::TimedOut) {
            auto hasTimedOut = answer.problem == WebProblem::TimedOut;
            Log::InfoFormat(
                hasTimedOut ? "{0} The request has timed out." : "{0} No connection to the server.",
                logPrefix);
            if (returnEarly) co_return std::nullopt;
            co_await attempts.Wait();
        } else if (answer.problem != WebProblem::None) {
            Log::WarningFormat("{0} Unknown error: {1}.", logPrefix, answer.reason);
            co_return std::nullopt;
        } else if (answer.status == 204) {
            Log::InfoFormat("{0} Queue request was successful, but no content has been received.", logPrefix);
            co_return std::nullopt;
        } else if (IsSuccess(answer.status)) {
            auto text = answer.BodyText();
            Log::InfoFormat("{0} JSON RESPONSE {1}", logPrefix, text);
            co_return text;
        } else if (answer.status >= 500) {
            Log::ErrorFormat(
                "{0} Request failed with status code {1}. This failure is eligible for retry attempts. "
                "Request sent:{2}. Response received:{3}. Waiting {4} seconds to retry.",
                logPrefix, answer.status, body, answer.BodyText(), attempts.Delay());
            co_await attempts.WaitAfterServerError();
        } else if (answer.status >= 400) {
            Log::ErrorFormat(
                "{0} Request failed with status code {1}. No retry attempts will be made. Request sent:{2}. "
                "Response received:{3}",
                logPrefix, answer.status, body, answer.BodyText());
            co_return std::nullopt;
        } else {
            Log::WarningFormat(
                "{0} Could not fetch data from server on attempt {1}. Http return code: {2}. Waiting {3} "
                "seconds to retry.",
                logPrefix, attempts.Count(), answer.status, attempts.Delay());
            co_await attempts.Wait();
        }
    }
    co_return std::nullopt;
}

Task<NullableString> NetworkHandler::PostOnce(std::string url, std::string body, std::string logPrefix) {
    auto self = shared_from_this();
    auto request = JsonPost(url, body);
    auto answer = co_await Web::Current().Send(std::move(request), ending);
    if (answer.problem == WebProblem::NoConnection) {
        Log::InfoFormat("{0} No connection to the server.", logPrefix);
    } else if (answer.problem == WebProblem::TimedOut) {
        Log::WarningFormat("{0} The request has timed out.", logPrefix);
    } else if (answer.problem != WebProblem::None) {
        throw std::runtime_error(answer.reason);
    } else if (IsSuccess(answer.status)) {
        co_return answer.BodyText();
    } else if (answer.status >= 500) {
        Log::WarningFormat("{0} Request failed due to server error {1} Status code {2}", logPrefix,
                           answer.BodyText(), answer.status);
    } else {
        Log::ErrorFormat(answer.status >= 400 ? "{0} Request failed due to request error {1} Status code {2}"
                                              : "{0} Request failed due to unknown error {1} Status code {2}",
                         logPrefix, answer.BodyText(), answer.status);
    }
    co_return std::nullopt;
}

Task<bool> NetworkHandler::SendGetAsync(std::string url, std::string logPrefix) {
    auto self = shared_from_this();
    Attempts attempts(*this, logPrefix);
    while (co_await attempts.Next()) {
        WebRequest request{.url = url, .timeLimit = LinkLimit, .sizeLimit = MostBytes};
        auto answer = co_await Send(std::move(request));
        if (answer.problem == WebProblem::None || answer.problem == WebProblem::TooLarge) {
            ReplayOne();
            if (answer.status < 500) co_return answer.status < 400;
            co_await attempts.WaitAfterServerError();
            continue;
        }
        if (answer.problem == WebProblem::NoConnection) {
            Log::Info("No connection to the server.");
        } else if (answer.problem == WebProblem::TimedOut) {
            Log::WarningFormat("{0} The request has timed out.", logPrefix);
        } else {
            throw std::runtime_error(answer.reason);
        }
        cachedRequests.AddRequest(url);
        co_await attempts.Wait();
    }
    co_return false;
}

void NetworkHandler::ReplayOne() {
    if (Core::BehaviourHost) Core::BehaviourHost->StartRoutine(CachedRequestsConsumerRoutine());
}

Routine NetworkHandler::CachedRequestsConsumerRoutine() { return Replay(shared_from_this()); }

Routine NetworkHandler::Replay(std::shared_ptr<NetworkHandler> handler) {
    constexpr float Pause = 0.5f;
    auto link = handler->cachedRequests.ConsumeRequest();
    if (!link) co_return;
    auto sent = handler->SendGetAsync(*link, "[Cached]");
    co_yield sent;
    co_yield RealSeconds(Pause);
}

}  // namespace Veltrane::CrossPromo
