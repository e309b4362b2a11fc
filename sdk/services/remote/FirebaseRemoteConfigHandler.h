#pragma once

#include "sdk/core/RemoteConfigHandler.h"
#include "sdk/services/remote/AndroidFirebaseRemoteConfig.h"

namespace Veltrane::Firebase {

/// Fetches the remote values at each start of the SDK. One of them is a patch for the configuration, which is
/// applied as soon as it arrives. The services wait for the patch before they start if waitForRemoteConfig is
/// set and delayFetchUntilConsent isn't.
class FirebaseRemoteConfigHandler : public Initialization::IRemoteConfigHandler,
                                    public std::enable_shared_from_this<FirebaseRemoteConfigHandler> {
public:
    bool IsAwaitable() const override { return !FetchDelayedUntilConsentObtained(); }
    bool FetchDelayedUntilConsentObtained() const;
    void Initialize(std::function<void()> configDownloadedCallback) override;
    void Deinitialize(std::function<void()> callback) override;
    static void ApplyPatchFromRemoteConfig(const std::string& diff);  ///< does nothing if `diff` is empty

private:
    void GiveUpWaitingLater();
    void Fetch();
    void Finish();

    std::shared_ptr<AndroidFirebaseRemoteConfig> remote = RemoteConfigBridge.Get();
    std::string coreDiffKey;
    std::function<void()> coreConfigPatchingCompletedCallback;
    ScopedConnection ready;
};

}  // namespace Veltrane::Firebase
