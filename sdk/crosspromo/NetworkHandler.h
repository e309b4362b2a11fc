#pragma once

#include "platform/core/Routine.h"
#include "platform/core/Task.h"
#include "platform/web/Web.h"
#include "sdk/crosspromo/CachedRequests.h"
#include "sdk/json/Json.h"

namespace Veltrane::CrossPromo {

/// Sends a query or a tracking link to its server, and tries again until the server answers. Create a new
/// handler for each request:
///
///     auto isDelivered = co_await NetworkHandler::Create()->SendGetAsync(link, "[CP]");
///
/// After a failure, the handler waits 0.5 seconds, then 1, 2, 4 and so on. After 30 seconds of attempts it
/// pauses for 30 seconds and starts again with 0.5, without end. If the server reports an internal error
/// (status 500 or higher), the handler goes on without such pauses and gives up after half an hour.
///
/// When CrossPromoService stops, the running tasks are cancelled.
class NetworkHandler : public std::enable_shared_from_this<NetworkHandler> {
public:
    /// Time limits in seconds: ExchangeLimit for a query, LinkLimit for a tracking link.
    static constexpr float ExchangeLimit = 30, LinkLimit = 10;
    /// Largest accepted answer; usual answers are 20 times smaller.
    static constexpr size_t MostBytes = 2'000'000;

    static std::shared_ptr<NetworkHandler> Create();

    /// Whether the internet connection seems to be missing: the last request got no answer, and that was less
    /// than 70 seconds ago. Older failures are ignored, because the connection may be back.
    static bool Offline();
    static inline double OfflineUntil = 0;  ///< Offline() is true until Clock::RealTime() reaches this
    static bool IsNetworkNotReachable();    ///< true if the device reports no connection

    /// Sends `payload` as JSON. The result is the text of the answer, or std::nullopt if there is none.
    /// `apiRoute` replaces the path in `serverUrl`. If `returnEarly` is true, a missing connection or a
    /// timeout ends the attempts.
    template <class T>
    Task<NullableString> SendJsonPostAsync(const std::string& serverUrl, const std::string& apiRoute,
                                           const T& payload, std::string logPrefix,
                                           bool returnEarly = false) {
        return Post(WithPath(serverUrl, apiRoute), Serialization::Json::SerializeToString(payload),
                    std::move(logPrefix), returnEarly);
    }
    /// Like SendJsonPostAsync(), but makes only one attempt.
    template <class T>
    Task<NullableString> SendJsonPostAsyncNoRetries(const std::string& serverUrl, const std::string& apiRoute,
                                                    const T& payload, std::string logPrefix) {
        return PostOnce(WithPath(serverUrl, apiRoute), Serialization::Json::SerializeToString(payload),
                        std::move(logPrefix));
    }
    /// Requests a tracking link until the server accepts or refuses it. The result is true if the server has
    /// accepted it. Links that got no answer are stored. Each answer, whatever its status, makes the handler
    /// request the oldest stored link once more, so a server can get a link twice.
    Task<bool> SendGetAsync(std::string url, std::string logPrefix);
    Routine CachedRequestsConsumerRoutine();        ///< requests one stored link that got no answer before
    void CancelRequests() { stopDownload = true; }  ///< ends the attempts after the next pause of 30 seconds

    /// Replaces the path of an address: "https://host:1/x?y" and "/z" give "https://host:1/z?y".
    static std::string WithPath(std::string_view serverUrl, std::string_view route);

private:
    class Attempts;

    Task<NullableString> Post(std::string url, std::string body, std::string logPrefix, bool returnEarly);
    Task<NullableString> PostOnce(std::string url, std::string body, std::string logPrefix);
    Task<WebAnswer> Send(WebRequest request);
    void ReplayOne();
    static Routine Replay(std::shared_ptr<NetworkHandler> handler);

    CancellationToken ending;
    bool stopDownload = false;
    CachedRequests cachedRequests;
};

}  // namespace Veltrane::CrossPromo
