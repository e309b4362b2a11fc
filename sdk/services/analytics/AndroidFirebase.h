#pragma once

#include <memory>
#include <mutex>
#include <string>

#include "sdk/core/Lasting.h"
#include "sdk/services/IConsentService.h"
#include "sdk/services/IFirebaseService.h"
#include "sdk/services/PluginClass.h"

namespace Veltrane::Firebase {

/// The analytics plug-in. It can begin before any service runs, and knows the user's consent for the whole
/// life of the program.
class AndroidFirebase : public Privacy::IConsentConsumer,
                        public std::enable_shared_from_this<AndroidFirebase> {
public:
    using Parameters = IFirebaseService::Parameters;
    static constexpr const char* FirebaseAnalyticsJavaClass = "com.quillfen.sdk.firebase.core.Analytics";
    static constexpr const char* JavaListenerInterface = "com.quillfen.sdk.firebase.core.HostProxyListener";

    void Initialize();  ///< once is enough until the end
    void Deinitialize();

    // Events are passed on without consent, too, after a warning: the plug-in knows what it may do.
    void LogEvent(std::string_view eventName);
    void LogEvent(std::string_view eventName, const Parameters& parameters);
    void LogEventOnce(std::string_view eventName);
    void SetConsent(bool hasConsent);
    void SetUserId(const std::string& userID) { plugin.Tell("setUserId", {userID}); }
    void SetUserPropertyString(const std::string& name, const NullableString& value);
    void SetSessionTimeoutDuration(int64_t seconds) {
        plugin.Tell("setSessionTimeoutDuration", {seconds * 1000});
    }
    NullableString AppInstanceId() const;
    void SetAppInstanceId(NullableString value);

    bool HasConsent() const override { return hasConsent; }
    Signal<bool>& HasConsentChanged() override { return hasConsentChanged; }

private:
    void FollowConsent();
    void ManageConsent();
    void CheckGoogleAnalyticsConsent();

    PluginClass plugin;
    bool hasConsent = false;
    Signal<bool> hasConsentChanged;
    ScopedConnection coreStarted, consentChanged;

    mutable std::mutex mutex;  ///< the plug-in tells the id on a thread of its own
    NullableString appInstanceId;
};

inline Lasting<AndroidFirebase> Analytics;

}  // namespace Veltrane::Firebase
