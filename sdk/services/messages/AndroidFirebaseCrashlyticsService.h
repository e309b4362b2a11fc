/*
 * Forwards custom keys, messages, user ids and exception texts to a Java class, naming the Java
 * method in each call. The plug-in is opened in Initialize() and closed in Deinitialize(), and the
 * calls in between go through it. The consent member decides when the collection of reports is
 * switched.
 */
#pragma once

#include "sdk/services/IFirebaseCrashlyticsService.h"
#include "sdk/services/PluginClass.h"
#include "sdk/services/consent/VendorConsent.h"

namespace Veltrane::Firebase {

/// Passes the information to the Android plug-in for crash reports, and enables the reports according to the
/// user's consent.
class AndroidFirebaseCrashlyticsService : public CoreService, public IFirebaseCrashlyticsService {
public:
    static constexpr const char* FirebaseCrashlyticsJavaClass = "com.quillfen.sdk.firebase.FCrashlytics";

    using IFirebaseCrashlyticsService::SetCustomKey;
    // Overriding some overloads would hide the interface's others; the using declaration above
    // keeps them callable.
    void SetCustomKey(const std::string& key, const std::string& value) override { Set(key, value); }
    void SetCustomKey(const std::string& key, int32_t value) override { Set(key, value); }
    void SetCustomKey(const std::string& key, float value) override { Set(key, value); }
    void SetCustomKey(const std::string& key, bool value) override { Set(key, value); }
    void LogMessage(const std::string& message) override { plugin.CallLogged("logMessage", {message}); }
    void SetUserId(const std::string& identifier) override { plugin.CallLogged("setUserId", {identifier}); }
    void LogException(const std::exception& ex) override;
    void LogException(const std::string& exceptionMessage) override {
        plugin.CallLogged("reportException", {exceptionMessage});
    }
    void SetCrashlyticsCollectionEnabled(bool enabled) override {
        plugin.CallLogged("setCrashlyticsCollectionEnabled", {enabled});
    }

    static void Describe(TypeBuilder<AndroidFirebaseCrashlyticsService>& type);

protected:
    void Initialize() override;
    void Deinitialize() override { plugin.Close(); }

private:
    // All overloads of SetCustomKey() meet here, since text, int32_t, float and bool each convert
    // to a JavaValue.
    void Set(const std::string& key, JavaValue value) {
        plugin.CallLogged("setCustomKey", {key, std::move(value)});
    }

    PluginClass plugin;
    // Its callback captures the service. Declared after plugin, this member is destroyed before
    // it.
    Privacy::CollectionConsent consent;
};

}  // namespace Veltrane::Firebase
