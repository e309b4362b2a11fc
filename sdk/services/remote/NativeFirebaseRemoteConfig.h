#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "sdk/services/IFirebaseRemoteConfigService.h"
#include "sdk/services/remote/FirebaseAsyncFetchOperation.h"

namespace Veltrane::Firebase {

/// What the native side delivers: a fetch's result, or what the server has changed since.
struct FetchData {
    bool Fetched = false;  ///< with new values; all of them are among the changed ones then
    std::vector<std::pair<std::string, std::string>> ChangedEntries;
    std::vector<std::string> RemovedKeys;
};

/// The remote values and the one fetch of them that runs at a time. It is there before the services are, and
/// keeps its values when they stop. Main thread only; a platform's bridge to the native side extends it.
///
///     Fetch ── consent is awaited, if the configuration says so ── native side ── values, or a failure
class NativeFirebaseRemoteConfig {
public:
    using Values = RemoteValues;
    using Keys = std::vector<std::string>;

    virtual ~NativeFirebaseRemoteConfig() = default;

    Signal<> FirebaseRemoteConfigInitializedSuccessful;
    Signal<Values&> RemoteConfigLoadingSucceeded;
    Signal<> RemoteConfigLoadingFailed;
    Signal<const Values&, const Keys&> RemoteConfigUpdated;

    bool IsInitialized() const { return isInitialized; }
    bool IsRemoteConfigLoaded() const { return !remoteConfig.empty(); }
    bool IsFetching() const { return asyncFetchOperation && !asyncFetchOperation->IsCompleted(); }
    Values& RemoteConfig() { return remoteConfig; }

    void FetchRemoteConfig();
    void FetchRemoteConfig(std::function<void(const Values&)> successCallback,
                           std::function<void()> failCallback);
    Task<const Values*> FetchRemoteConfigAsync();

    void Initialize();  ///< once the native side has confirmed, another one does nothing
    void Deinitialize();

protected:
    virtual void OnInitialize() = 0;
    virtual void OnDeinitialize() = 0;
    virtual void NativeFetchCall() = 0;

    // For the bridge to tell
    void OnInitializeSucceeded();
    void OnFetchSucceeded(const FetchData& data);
    void OnFetchFailed(const std::string& error);
    void OnValuesUpdated(const FetchData& data);

private:
    using Operation = std::shared_ptr<FirebaseAsyncFetchOperation>;

    Operation PrepareOperation();
    void StartWhenAllowed();
    void StartFetch();
    void WaitForConsent();
    bool TakeFetched(const FetchData& data);
    void Cancel();

    Operation asyncFetchOperation;  ///< the running one, or the last
    Values remoteConfig;
    bool isStarted = false;
    bool isInitialized = false;  ///< the native side has confirmed
    bool isWaitingForConsent = false;
    ScopedConnection quitting, coreStarted, consentChanged;
};

}  // namespace Veltrane::Firebase
