#pragma once

#include <memory>
#include <mutex>
#include <string>

#include "sdk/core/Lasting.h"
#include "sdk/services/IConsentService.h"
#include "sdk/services/IFirebaseService.h"
#include "sdk/services/PluginClass.h"

namespace Veltrane::Firebase {

/// Connection to the analytics plug-in. It can be initialized before any service exists, and remembers the
/// user's consent when the SDK is stopped.
class AndroidFirebase : public Privacy::IConsentConsumer,
                        public std::enable_shared_from_this<AndroidFirebase> {
public:
    using Parameters = IFirebaseService::Parameters;
    static constexpr const char* FirebaseAnalyticsJavaClass = "com.quillfen.sdk.firebase.core.Analytics";
    static constexpr const char* JavaListenerInterface = "com.quillfen.sdk.firebase.core.HostProxyListener";

    void Initialize();  ///< does nothing if it is already initialized
    void Deinitialize();

    // Without the user's consent, events are still passed to the plug-in, which decides what to send. A
    // warning is logged.
    void LogEvent(std::string_view eventName);
    void LogEvent(std::string_view eventName, const Parameters& parameters);
    void LogEventOnce(std::string_view eventName);
    void SetConsent(bool hasConsent);
    void SetUserId(const std::string& userID) { plugin.CallLogged("setUserId", {userID}); }
    void SetUserPropertyString(const std::string& name, const NullableString& value);
    void SetSessionTimeoutDuration(int64_t seconds) {
        plugin.CallLogged("setSessionTimeoutDuration", {seconds * 1000});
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

    mutable std::mutex mutex;  ///< protects appInstanceId, which the plug-in sets on its own thread
    NullableString appInstanceId;
};

inline Lasting<AndroidFirebase> Analytics;

}  // namespace Veltrane::Firebase
