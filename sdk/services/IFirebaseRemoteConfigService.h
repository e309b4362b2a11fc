#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/core/OrderedMap.h"
#include "platform/core/Signal.h"
#include "platform/core/Task.h"
#include "platform/core/TypeOf.h"
#include "sdk/core/CoreService.h"

namespace Veltrane::Firebase {

using RemoteValues = OrderedMap<std::string, std::string>;

/// Texts that are stored under keys on a server. Main thread only. References to RemoteConfig() stay valid
/// until the application ends, and show values that arrive later.
class IFirebaseRemoteConfigService : public virtual ICoreService {
public:
    using Values = RemoteValues;

    virtual Signal<>& FirebaseRemoteConfigInitializedSuccessful() = 0;
    // These two signals are only raised for the FetchRemoteConfig() without callbacks
    virtual Signal<Values&>& RemoteConfigLoadingSucceeded() = 0;
    virtual Signal<>& RemoteConfigLoadingFailed() = 0;
    /// Raised when the server sends changed values by itself, without a call of FetchRemoteConfig(). The
    /// second argument contains the keys of all new, changed and removed values.
    virtual Signal<const Values&, const std::vector<std::string>&>& RemoteConfigUpdated() = 0;

    virtual bool IsRemoteConfigInitialized() const = 0;  ///< true when values can be fetched
    virtual bool IsRemoteConfigLoaded() const = 0;       ///< true when there is at least one value
    virtual bool IsFetching() const = 0;                 ///< also true while the fetch waits for consent
    virtual Values& RemoteConfig() = 0;

    // If a fetch is already running, these functions use its result and don't start another one.
    virtual void FetchRemoteConfig() = 0;
    /// One of the callbacks is called when the fetch ends. If the fetch is cancelled, neither is called.
    virtual void FetchRemoteConfig(std::function<void(const Values&)> successCallback,
                                   std::function<void()> failCallback) = 0;
    /// The result is null if the fetch failed or was cancelled.
    virtual Task<const Values*> FetchRemoteConfigAsync() = 0;

    static void Describe(TypeBuilder<IFirebaseRemoteConfigService>& type);
};

}  // namespace Veltrane::Firebase
