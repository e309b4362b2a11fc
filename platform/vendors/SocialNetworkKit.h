#pragma once

#include <cstddef>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/core/Clock.h"
#include "platform/core/OrderedMap.h"
#include "platform/core/Reachable.h"
#include "platform/core/Value.h"

namespace platform {

class Picture;

/// The content of a web form: text fields, and files such as a picture to publish.
struct WebForm {
    struct File {
        std::string field, name, type;  ///< for example "source", "me.png", "image/png"
        std::vector<std::byte> content;
    };
    OrderedMap<std::string, std::string> fields;
    std::vector<File> files;
};

/// Interface to the library of a social network. Use it on the main thread; it calls back on the main thread,
/// too.
class SocialNetworkKit : public Reachable<SocialNetworkKit> {
public:
    using Parameters = OrderedMap<std::string, Value>;

    struct Settings {
        std::string applicationId, clientToken;
        bool cookie = true, logging = false, status = true, xfbml = false, frictionlessRequests = true;
        std::string locale;
    };
    struct AccessToken {
        std::string userId, text;
        DateTime expires;
        std::vector<std::string> permissions;
    };
    /// The result of a request. It has fields for all kinds of requests; each kind fills only its own.
    struct Answer {
        std::string error;  ///< empty if there was no error
        bool isCancelled = false;
        OrderedMap<std::string, Value> values;
        std::string raw;  ///< the network's complete answer, not parsed

        std::optional<std::string> authenticationToken;  ///< from LogIn()
        std::optional<AccessToken> accessToken;          ///< from LogIn()
        std::vector<Value> list;                         ///< items that RequestGraph() got
        std::shared_ptr<Picture> picture;                ///< picture that RequestGraph() got
        std::string postId;                              ///< from ShareLink()
        std::string requestId;                           ///< from Invite()
        std::vector<std::string> recipients;             ///< from Invite()
    };
    using Answered = std::function<void(const Answer&)>;

    virtual ~SocialNetworkKit() = default;

    virtual bool IsInitialized() = 0;
    virtual bool IsLoggedIn() = 0;
    /// Calls `ready` after the initialization, and `viewChanged` whenever the library's own view covers the
    /// game or closes.
    virtual void Initialize(const Settings& settings, std::function<void()> ready,
                            std::function<void(bool isGameShown)> viewChanged) = 0;
    virtual void ActivateApp() = 0;

    virtual void SetDataProcessingOptions(const std::vector<std::string>& options) = 0;
    virtual void SetAutomaticEvents(bool isOn) = 0;
    virtual void SetAdvertiserTracking(bool isOn) = 0;

    virtual void LogEvent(const std::string& name, std::optional<float> value,
                          const std::optional<Parameters>& parameters) = 0;
    virtual void LogPurchase(float value, const std::string& currency,
                             const std::optional<Parameters>& parameters) = 0;

    virtual void LogIn(bool toRead, const std::vector<std::string>& permissions, Answered answered) = 0;
    virtual void LogOut() = 0;
    virtual void RequestGraph(const std::string& query, const std::string& method,
                              const OrderedMap<std::string, std::string>& form, Answered answered) = 0;
    virtual void RequestGraph(const std::string& query, const std::string& method, const WebForm& form,
                              Answered answered) = 0;
    virtual void ShareLink(const std::string& link, Answered answered) = 0;
    virtual void Invite(const std::string& message, Answered answered) = 0;
};

}  // namespace platform
