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

/// Values that come from a server, by their keys. Main thread only. There is one map of them for the life of
/// the program: who keeps it sees what arrives later.
class IFirebaseRemoteConfigService : public virtual ICoreService {
public:
    using Values = RemoteValues;

    virtual Signal<>& FirebaseRemoteConfigInitializedSuccessful() = 0;
    virtual Signal<Values&>&
    RemoteConfigLoadingSucceeded() = 0;                 ///< only for FetchRemoteConfig() without calls
    virtual Signal<>& RemoteConfigLoadingFailed() = 0;  ///< the same
    /// The server has changed values by itself; with the keys of those that are new, different or gone.
    virtual Signal<const Values&, const std::vector<std::string>&>& RemoteConfigUpdated() = 0;

    virtual bool IsRemoteConfigInitialized() const = 0;  ///< values can be fetched
    virtual bool IsRemoteConfigLoaded() const = 0;       ///< there is at least one
    virtual bool IsFetching() const = 0;                 ///< also while the fetch waits for consent
    virtual Values& RemoteConfig() = 0;

    // Each joins the fetch that is running.
    virtual void FetchRemoteConfig() = 0;
    /// Exactly one of the two is called when the fetch ends, none when it is cancelled.
    virtual void FetchRemoteConfig(std::function<void(const Values&)> successCallback,
                                   std::function<void()> failCallback) = 0;
    /// None when it failed or was cancelled.
    virtual Task<const Values*> FetchRemoteConfigAsync() = 0;

    static void Describe(TypeBuilder<IFirebaseRemoteConfigService>& type);
};

}  // namespace Veltrane::Firebase
