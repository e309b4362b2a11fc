#pragma once

#include "platform/core/Routine.h"
#include "platform/core/Task.h"
#include "platform/web/Web.h"
#include "sdk/crosspromo/CachedRequests.h"
#include "sdk/json/Json.h"

namespace Veltrane::CrossPromo {

/// Brings a query or a link to its server, however long that takes. Made for each of them:
///
///     auto isDelivered = co_await NetworkHandler::Create()->SendGetAsync(link, "[CP]");
///
///     attempt ── waits 0.5 s, 1 s, 2 s, … ── after 30 s a pause of 30 s ── anew, until somebody answers
///                                         └─ half an hour, then no more, when the server has an error
///
/// It ends, as a cancelled task, with the service for which it was made.
class NetworkHandler : public std::enable_shared_from_this<NetworkHandler> {
public:
    static constexpr float ExchangeLimit = 30, LinkLimit = 10;  ///< seconds for a query, for a link
    static constexpr size_t MostBytes = 2'000'000;  ///< of an answer: campaigns send a twentieth of that

    static std::shared_ptr<NetworkHandler> Create();

    /// The last exchange got no answer at all. After a minute that says nothing any more: perhaps nobody has
    /// asked since.
    static bool Offline();
    static inline double OfflineUntil = 0;  ///< real time
    static bool IsNetworkNotReachable();    ///< says the device

    /// The answer's text, or none. The route takes the place of the server's path. Returning early: the first
    /// lack of a connection ends it.
    template <class T>
    Task<NullableString> SendJsonPostAsync(const std::string& serverUrl, const std::string& apiRoute,
                                           const T& payload, std::string logPrefix,
                                           bool returnEarly = false) {
        return Post(WithPath(serverUrl, apiRoute), Serialization::Json::SerializeToString(payload),
                    std::move(logPrefix), returnEarly);
    }
    /// One attempt.
    template <class T>
    Task<NullableString> SendJsonPostAsyncNoRetries(const std::string& serverUrl, const std::string& apiRoute,
                                                    const T& payload, std::string logPrefix) {
        return PostOnce(WithPath(serverUrl, apiRoute), Serialization::Json::SerializeToString(payload),
                        std::move(logPrefix));
    }
    /// Whether the link was delivered. One that fails meanwhile is sent once more later.
    Task<bool> SendGetAsync(std::string url, std::string logPrefix);
    Routine CachedRequestsConsumerRoutine();        ///< sends one of those
    void CancelRequests() { stopDownload = true; }  ///< before the next row of attempts

    /// The address with another path: "https://host:1/x?y" and "/z" give "https://host:1/z?y".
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
