#pragma once

#include "sdk/core/RemoteConfigHandler.h"
#include "sdk/services/remote/AndroidFirebaseRemoteConfig.h"

namespace Veltrane::Firebase {

/// Fetches the remote values at each start of the SDK. One of them is a patch of the configuration, which is
/// in force before any service starts when the start waits for it, else from its arrival on.
class FirebaseRemoteConfigHandler : public Initialization::IRemoteConfigHandler,
                                    public std::enable_shared_from_this<FirebaseRemoteConfigHandler> {
public:
    bool IsAwaitable() const override { return !FetchDelayedUntilConsentObtained(); }
    bool FetchDelayedUntilConsentObtained() const;
    void Initialize(std::function<void()> configDownloadedCallback) override;
    void Deinitialize(std::function<void()> callback) override;
    static void ApplyPatchFromRemoteConfig(const std::string& diff);  ///< an empty one changes nothing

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
