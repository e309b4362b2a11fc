#include "sdk/services/analytics/AndroidFirebase.h"

#include "platform/android/Android.h"
#include "platform/storage/Storage.h"
#include "sdk/core/Core.h"
#include "sdk/log/Log.h"
#include "sdk/services/consent/VendorConsent.h"

namespace Veltrane::Firebase {

using Privacy::ConsentStatus;
using Privacy::ConsentType;

namespace {

/// Adds an event's parameter to an Android bundle. Lists and objects are left out.
void Put(JavaObject& bundle, const std::string& key, const Value& value) {
    if (value.IsNull()) {
        bundle.Call("putString", {key, {}});
    } else if (value.Is<bool>()) {
        bundle.Call("putBoolean", {key, value.As<bool>()});
    } else if (value.Is<int32_t>()) {
        bundle.Call("putInt", {key, value.As<int32_t>()});
    } else if (value.Is<int64_t>()) {
        bundle.Call("putLong", {key, value.As<int64_t>()});
    } else if (value.Is<float>()) {
        bundle.Call("putFloat", {key, value.As<float>()});
    } else if (value.Is<double>()) {
        bundle.Call("putDouble", {key, value.As<double>()});
    } else if (value.Is<std::string>()) {
        bundle.Call("putString", {key, value.As<std::string>()});
    }
}

void WarnWithoutConsent() {
    auto status = Privacy::StatusOf(Privacy::Templates::Analytics);
    if (status == ConsentStatus::Granted) return;
    Log::WarningFormat("Firebase Consent Status is '{0}'. Won't log Firebase events.", ToText(status));
}

}  // namespace

void AndroidFirebase::Initialize() {
    if (plugin.IsOpen()) return;
    auto opened = Android::Current().Class(FirebaseAnalyticsJavaClass);
    auto instance = opened->Get<JavaRef>("getInstance");
    auto received = [known = weak_from_this()](const JavaArguments& arguments) -> JavaValue {
        if (auto living = known.lock()) living->SetAppInstanceId(TextOf(arguments.at(0)));
        return {};
    };
    instance->Call("setHostProxyListener",
                   {std::make_shared<JavaProxy>(JavaListenerInterface,
                                                JavaProxy::Methods{{"AppInstanceIdReceived", received}})});
    instance->Call("getAppInstanceId");
    plugin.Open(opened);

    if (Core::IsInitialized()) return FollowConsent();
    coreStarted = Core::InitializationSucceeded.Add([this] {
        coreStarted.Disconnect();
        FollowConsent();
    });
}

void AndroidFirebase::Deinitialize() {
    coreStarted.Disconnect();
    consentChanged.Disconnect();
    plugin.Close();
}

// Passing the user's consent to the plug-in

void AndroidFirebase::FollowConsent() {
    auto consent = Core::GetService<Privacy::IConsentService>();
    if (!consent) return;
    auto update = [this] {
        ManageConsent();
        CheckGoogleAnalyticsConsent();
    };
    consentChanged = consent->ConsentChanged.Add([update](ConsentType type) {
        if (Contains(type, ConsentType::Legal)) update();
    });
    update();
}

void AndroidFirebase::ManageConsent() {
    auto status = Privacy::StatusOf(Privacy::Templates::Analytics);
    if (status != ConsentStatus::Unknown) SetConsent(status == ConsentStatus::Granted);
}

void AndroidFirebase::CheckGoogleAnalyticsConsent() {
    auto status = Privacy::StatusOf(Privacy::Templates::PersonalisedAds);
    if (status == ConsentStatus::Unknown) return;
    if (status == ConsentStatus::Unavailable) {
        Log::Warning("Google Analytics for Firebase consent status is unavailable.");
        return;
    }
    auto isGranted = status == ConsentStatus::Granted;
    plugin.CallLogged("setUserProperty", {"allow_personalized_ads", isGranted ? "true" : "false"});
    Log::InfoFormat("Google Analytics for Firebase consent status {0}.", isGranted ? "granted" : "denied");
}

void AndroidFirebase::SetConsent(bool given) {
    auto isNew = std::exchange(hasConsent, given) != given;
    if (isNew) hasConsentChanged.RaiseLogged("Error after a change of the analytics' consent: ", given);
    plugin.CallLogged("setConsent", {given});
}

// Events and properties of the user

void AndroidFirebase::LogEvent(std::string_view eventName) {
    if (!plugin.IsOpen()) return;
    WarnWithoutConsent();
    plugin.CallLogged("logEvent", {std::string(eventName)});
}

void AndroidFirebase::LogEvent(std::string_view eventName, const Parameters& parameters) {
    if (!plugin.IsOpen()) return;
    WarnWithoutConsent();
    try {
        auto bundle = Android::Current().New("android.os.Bundle");
        for (auto [key, value] : parameters) Put(*bundle, key, value);
        plugin.CallLogged("logEvent", {std::string(eventName), bundle});
    } catch (const JavaError& error) {
        Log::WarningFormat("The event '{0}' is lost: {1}", eventName, error.what());
    }
}

void AndroidFirebase::LogEventOnce(std::string_view eventName) {
    auto key = "event_" + std::string(eventName) + "_tracked";
    auto& storage = Storage::Current();
    if (!plugin.IsOpen() || storage.GetInt(key) != 0) return;
    storage.SetInt(key, 1);
    LogEvent(eventName);
}

void AndroidFirebase::SetUserPropertyString(const std::string& name, const NullableString& value) {
    plugin.CallLogged("setUserProperty", {name, value ? JavaValue(*value) : JavaValue()});
}

NullableString AndroidFirebase::AppInstanceId() const {
    std::lock_guard hold(mutex);
    return appInstanceId;
}

void AndroidFirebase::SetAppInstanceId(NullableString value) {
    std::lock_guard hold(mutex);
    appInstanceId = std::move(value);
}

}  // namespace Veltrane::Firebase
