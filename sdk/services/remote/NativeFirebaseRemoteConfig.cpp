/*
 * Runs the fetches of remote values and stores what they bring. All requests get the current
 * operation from PrepareOperation() and go through StartWhenAllowed(), which asks the plug-in at
 * once or waits for consent first. The plug-in's answer is stored in remoteConfig before the
 * operation ends, so the requesters already see the new values. Changes that the server sends
 * later take a separate path: they alter remoteConfig directly and raise RemoteConfigUpdated,
 * without an operation.
 */
#include "sdk/services/remote/NativeFirebaseRemoteConfig.h"

#include <algorithm>

#include "platform/core/MainThread.h"
#include "platform/device/Device.h"
#include "sdk/config/Config.h"
#include "sdk/core/Core.h"
#include "sdk/log/Log.h"
#include "sdk/services/IConsentService.h"
#include "sdk/services/IFirebaseService.h"
#include "sdk/services/remote/FirebaseRemoteConfigConfigNode.h"

namespace Veltrane::Firebase {

using Configuration::FirebaseRemoteConfigConfigNode;
using FetchStatus = FirebaseAsyncFetchOperation::FetchStatus;

namespace {

constexpr std::string_view ClassName = "AndroidFirebaseRemoteConfig";
constexpr std::string_view ListenerError = "Error after a fetch of remote values: ";

void LogStep(std::string_view step) { Log::InfoFormat("{0} {1}.", ClassName, step); }

// Without a configuration there is no delay, because this code can be used before the core has
// loaded one.
bool DelaysFetchUntilConsent() {
    return Core::Config &&
           Core::Config->GetConfigNode<FirebaseRemoteConfigConfigNode>()->delayFetchUntilConsent;
}

}  // namespace

void NativeFirebaseRemoteConfig::Initialize() {
    if (isInitialized) return;
    quitting = Device::Current().Quitting.Add(this, &NativeFirebaseRemoteConfig::Cancel);
    // Set before OnInitialize(), since the plug-in may answer during that call and answers are
    // ignored while this is false.
    isStarted = true;
    OnInitialize();
}

void NativeFirebaseRemoteConfig::Deinitialize() {
    // Ends a running fetch first, so that nobody waits for a plug-in that is about to be
    // disconnected. remoteConfig isn't cleared, so IsRemoteConfigLoaded() can stay true.
    Cancel();
    quitting.Disconnect();
    isStarted = isInitialized = false;
    OnDeinitialize();
}

void NativeFirebaseRemoteConfig::Cancel() {
    // A fetch that waits for consent is still Ready, and Cancel() leaves it alone.
    if (asyncFetchOperation) asyncFetchOperation->Cancel();
}

/// Called when the plug-in is ready. Ignored if Deinitialize() was called in the meantime: the plug-in
/// answers again after the next Initialize().
void NativeFirebaseRemoteConfig::OnInitializeSucceeded() {
    LogStep("OnInitializeSucceeded");
    if (!isStarted) return;
    isInitialized = true;
    FirebaseRemoteConfigInitializedSuccessful.RaiseLogged("Error as remote values could be fetched: ");
}

// Fetching the remote values

NativeFirebaseRemoteConfig::Operation NativeFirebaseRemoteConfig::PrepareOperation() {
    // An operation that is Ready or Running is shared. Two requests in a row get the same object,
    // and the plug-in is asked once.
    if (!IsFetching()) asyncFetchOperation = std::make_shared<FirebaseAsyncFetchOperation>();
    return asyncFetchOperation;
}

void NativeFirebaseRemoteConfig::FetchRemoteConfig(std::function<void(const Values&)> successCallback,
                                                   std::function<void()> failCallback) {
    LogStep("FetchRemoteConfig");
    auto operation = PrepareOperation();
    // The callbacks are added before the start, because the operation can fail within
    // StartWhenAllowed(), for example if no service knows the consent.
    if (successCallback) operation->Succeeded.Add(std::move(successCallback));
    if (failCallback) operation->Failed.Add(std::move(failCallback));
    StartWhenAllowed();
}

void NativeFirebaseRemoteConfig::FetchRemoteConfig() {
    LogStep("FetchRemoteConfig");
    auto fetch = FetchRemoteConfigAsync();
    // Each call waits for the shared task on its own, so two calls during one fetch raise the
    // loading signal twice.
    fetch.WhenDone([this, fetch] {
        if (fetch.HasFailed()) return;  // cancelled, because the application quits
        if (fetch.Result()) {
            LogStep("OnFirebaseRemoteConfigFetchSuccessful");
            RemoteConfigLoadingSucceeded.RaiseLogged(ListenerError, remoteConfig);
        } else {
            LogStep("OnFirebaseRemoteConfigFetchFailed");
            RemoteConfigLoadingFailed.RaiseLogged(ListenerError);
        }
    });
}

Task<const NativeFirebaseRemoteConfig::Values*> NativeFirebaseRemoteConfig::FetchRemoteConfigAsync() {
    auto operation = PrepareOperation();
    StartWhenAllowed();
    // Uses the local pointer: a callback during the start may have begun another fetch and
    // replaced the member.
    return operation->Result();
}

void NativeFirebaseRemoteConfig::StartWhenAllowed() {
    // A Running operation needs no second start. While the consent is awaited the status is still
    // Ready, so the flag keeps a second request from waiting twice.
    if (asyncFetchOperation->Status() != FetchStatus::Ready || isWaitingForConsent) return;
    Log::InfoFormat("{0} Called {1}.", ClassName, "FetchRemoteConfigAsync");
    if (DelaysFetchUntilConsent()) return WaitForConsent();
    StartFetch();
}

/// A fetch without an answer fails after 60 seconds. Otherwise all later fetches would wait for it.
void NativeFirebaseRemoteConfig::StartFetch() {
    constexpr float LongestWait = 60;  // seconds
    asyncFetchOperation->Start([this] { NativeFetchCall(); });
    // The timer remembers its own operation and not the member. If one fetch ends after 5 seconds
    // and another starts at 50, the first timer at 60 can't end the second fetch.
    MainThread::Current().PostAfter(LongestWait, [started = std::weak_ptr(asyncFetchOperation)] {
        if (auto operation = started.lock()) operation->SignalFail();
    });
}

void NativeFirebaseRemoteConfig::WaitForConsent() {
    isWaitingForConsent = true;
    auto start = [this] {
        isWaitingForConsent = false;
        StartFetch();
    };
    if (!Core::IsInitialized()) {  // the service that knows the consent isn't available yet
        coreStarted = Core::InitializationSucceeded.Add([this] {
            coreStarted.Disconnect();
            WaitForConsent();
        });
        return;
    }
    auto consumer = dynamic_cast<Privacy::IConsentConsumer*>(Core::GetService<IFirebaseService>());
    if (!consumer) {  // without the analytics service, the consent stays unknown
        // Cleared before the failure is signalled. A callback may request a new fetch at once, and
        // that one would never start if the flag were still set.
        isWaitingForConsent = false;
        return asyncFetchOperation->SignalFail();
    }
    if (consumer->HasConsent()) return start();
    Log::WarningFormat("{0} Waiting for consent. Fetch will be started when consent is granted.", ClassName);
    consentChanged = consumer->HasConsentChanged().Add([this, start](bool hasConsent) {
        // A refusal leaves the connection in place, so a later consent still starts the fetch.
        if (!hasConsent) return;
        consentChanged.Disconnect();
        start();
    });
}

void NativeFirebaseRemoteConfig::OnFetchSucceeded(const std::optional<FetchData>& data) {
    LogStep("OnFetchSucceeded");
    // The values are taken before the operation is looked at. An answer after the time limit thus
    // still updates them, although the operation ignores the late success.
    auto isUsable = data && TakeFetched(*data);
    if (!asyncFetchOperation) return;
    if (isUsable) {
        asyncFetchOperation->SignalSuccess(remoteConfig);
    } else {
        asyncFetchOperation->SignalFail();
    }
}

/// Replaces the values by fetched ones. Returns false if there are none. If nothing has changed on the
/// server, keeps the values and returns true.
bool NativeFirebaseRemoteConfig::TakeFetched(const FetchData& data) {
    LogStep("ParseDataFromResult");
    // If nothing is loaded yet, even an answer without news goes on, and its entries are used if
    // it has some.
    if (!data.Fetched && IsRemoteConfigLoaded()) return true;
    Values values;
    // Collected separately, so that keys missing from the answer disappear, while an empty answer
    // leaves the old values untouched. If a key occurs twice, the last value counts.
    for (auto& [key, value] : data.ChangedEntries) values[key] = value;
    if (values.empty()) return false;
    remoteConfig = std::move(values);
    return true;
}

void NativeFirebaseRemoteConfig::OnFetchFailed(const std::string& error) {
    Log::ErrorFormat("{0} {1}.", ClassName, "OnFetchFailed");
    if (!error.empty()) Log::Error(error);
    if (asyncFetchOperation) asyncFetchOperation->SignalFail();
}

void NativeFirebaseRemoteConfig::OnValuesUpdated(const FetchData& data) {
    Keys keys;
    // Names a key once, even if it was both changed and removed. With "a" and "b" changed and "b"
    // removed, the listeners get the keys "a" and "b", but only "a" still has a value.
    auto add = [&keys](const std::string& key) {
        if (std::ranges::count(keys, key) == 0) keys.push_back(key);
    };
    for (auto& [key, value] : data.ChangedEntries) {
        remoteConfig[key] = value;
        add(key);
    }
    for (auto& key : data.RemovedKeys) {
        remoteConfig.Remove(key);
        add(key);
    }
    RemoteConfigUpdated.RaiseLogged("Error after a change of remote values: ", remoteConfig, keys);
}

}  // namespace Veltrane::Firebase
