/*
 * Forwards each request to the object that RemoteConfigBridge shares with the handler of the SDK's
 * start. The service has no state of its own, so values fetched before it exists are available at
 * once.
 */
#pragma once

#include "sdk/services/remote/AndroidFirebaseRemoteConfig.h"

namespace Veltrane::Firebase {

/// Makes the remote values of RemoteConfigBridge available as a service.
class FirebaseRemoteConfigService : public CoreService, public IFirebaseRemoteConfigService {
public:
    // The signals belong to the shared object, so connections made here aren't tied to the life of
    // this service.
    Signal<>& FirebaseRemoteConfigInitializedSuccessful() override {
        return remote->FirebaseRemoteConfigInitializedSuccessful;
    }
    Signal<Values&>& RemoteConfigLoadingSucceeded() override { return remote->RemoteConfigLoadingSucceeded; }
    Signal<>& RemoteConfigLoadingFailed() override { return remote->RemoteConfigLoadingFailed; }
    Signal<const Values&, const std::vector<std::string>&>& RemoteConfigUpdated() override {
        return remote->RemoteConfigUpdated;
    }
    bool IsRemoteConfigInitialized() const override { return remote->IsInitialized(); }
    bool IsRemoteConfigLoaded() const override { return remote->IsRemoteConfigLoaded(); }
    // Also true while a fetch still waits for the user's consent.
    bool IsFetching() const override { return remote->IsFetching(); }
    Values& RemoteConfig() override { return remote->RemoteConfig(); }
    void FetchRemoteConfig() override { remote->FetchRemoteConfig(); }
    void FetchRemoteConfig(std::function<void(const Values&)> successCallback,
                           std::function<void()> failCallback) override {
        remote->FetchRemoteConfig(std::move(successCallback), std::move(failCallback));
    }
    Task<const Values*> FetchRemoteConfigAsync() override { return remote->FetchRemoteConfigAsync(); }

    static void Describe(TypeBuilder<FirebaseRemoteConfigService>& type);

protected:
    // Does nothing if the SDK's start has already initialized the shared object. The signal isn't
    // raised again then, so check IsRemoteConfigInitialized() before waiting for it.
    void Initialize() override { remote->Initialize(); }
    // Cancels a running fetch for all its requesters, but keeps the values.
    void Deinitialize() override { remote->Deinitialize(); }

private:
    std::shared_ptr<AndroidFirebaseRemoteConfig> remote = RemoteConfigBridge.Get();
};

}  // namespace Veltrane::Firebase
