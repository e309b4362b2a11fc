#pragma once

#include <functional>
#include <string>

#include "platform/core/OrderedMap.h"
#include "sdk/core/CoreService.h"

namespace Veltrane::Firebase {

/// Values that come from a server, by their keys.
class IFirebaseRemoteConfigService : public virtual ICoreService {
public:
    using Values = OrderedMap<std::string, std::string>;
    /// Exactly one of the two is called, on the main thread, when the fetch ends; a running one is joined.
    virtual void FetchRemoteConfig(std::function<void(const Values&)> successCallback,
                                   std::function<void()> failCallback) = 0;
};

}  // namespace Veltrane::Firebase
