/*
 * Forwards service calls to a connection that it shares with the rest of the SDK through
 * Analytics. The service holds no analytics state of its own: consent, the app instance id and the
 * consent signal live in the connection. Starting and stopping the service initializes and
 * deinitializes that connection, but the pointer to it stays set.
 */
#pragma once

#include "sdk/services/analytics/AndroidFirebase.h"

namespace Veltrane::Firebase {

/// Makes the connection to the analytics plug-in available as a service.
class FirebaseService : public CoreService, public IFirebaseService, public Privacy::IConsentConsumer {
public:
    static constexpr size_t UserPropertyValueMaxLength = 36;  ///< in UTF-16 units

    void LogEvent(std::string_view eventName) override { firebase->LogEvent(eventName); }
    void LogEvent(std::string_view eventName, const Parameters& parameters) override {
        firebase->LogEvent(eventName, parameters);
    }
    void LogEventOnce(std::string_view eventName) override { firebase->LogEventOnce(eventName); }
    void SetConsent(bool hasConsent) override { firebase->SetConsent(hasConsent); }
    void SetUserId(const std::string& userID) override { firebase->SetUserId(userID); }
    void SetUserPropertyString(const std::string& name, const NullableString& propertyString) override;
    // The connection multiplies by 1000 for the plug-in: 1800 seconds are passed as 1800000.
    void SetSessionTimeoutDuration(int64_t seconds) { firebase->SetSessionTimeoutDuration(seconds); }
    NullableString AppInstanceId() const override { return firebase->AppInstanceId(); }
    void SetAppInstanceId(NullableString value) override { firebase->SetAppInstanceId(std::move(value)); }

    bool HasConsent() const override { return firebase->HasConsent(); }
    // Handlers added here are attached to the connection's own signal, not to this service.
    Signal<bool>& HasConsentChanged() override { return firebase->HasConsentChanged(); }

    static void Describe(TypeBuilder<FirebaseService>& type);

protected:
    void Initialize() override { firebase->Initialize(); }
    void Deinitialize() override { firebase->Deinitialize(); }

private:
    std::shared_ptr<AndroidFirebase> firebase = Analytics.Get();
};

}  // namespace Veltrane::Firebase
