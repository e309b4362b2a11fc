#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "sdk/services/IFirebaseRemoteConfigService.h"
#include "sdk/services/remote/FirebaseAsyncFetchOperation.h"

namespace Veltrane::Firebase {

/// Data from the platform's plug-in: the result of a fetch, or a later change by the server.
struct FetchData {
    /// True if a fetch brought new values. ChangedEntries then has all values, not only the changed ones.
    bool Fetched = false;
    std::vector<std::pair<std::string, std::string>> ChangedEntries;
    std::vector<std::string> RemovedKeys;
};

/// Keeps the remote values and fetches them. It can be used before any service exists, and keeps the values
/// when the services stop. A derived class connects it to the platform's plug-in. Main thread only.
///
/// Only one fetch runs at a time. If delayFetchUntilConsent is set, the fetch first waits for the user's
/// consent. Then NativeFetchCall() asks the plug-in, which answers with OnFetchSucceeded() or
/// OnFetchFailed().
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

    void Initialize();  ///< does nothing if IsInitialized()
    void Deinitialize();

protected:
    virtual void OnInitialize() = 0;
    virtual void OnDeinitialize() = 0;
    virtual void NativeFetchCall() = 0;

    // The derived class calls these with the plug-in's answers
    void OnInitializeSucceeded();
    /// Pass std::nullopt if the plug-in's data can't be read: the fetch then fails.
    void OnFetchSucceeded(const std::optional<FetchData>& data);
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

    Operation asyncFetchOperation;  ///< the running or the last fetch; null before the first
    Values remoteConfig;
    bool isStarted = false;      ///< Initialize() was called
    bool isInitialized = false;  ///< the plug-in has confirmed the initialization
    bool isWaitingForConsent = false;
    ScopedConnection quitting, coreStarted, consentChanged;
};

}  // namespace Veltrane::Firebase
