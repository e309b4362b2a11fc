#pragma once

#include <string>
#include <string_view>

#include "platform/core/OrderedMap.h"
#include "platform/core/Value.h"
#include "sdk/core/CoreService.h"

namespace Veltrane::Firebase {

/// Sends what happens in the game to the analytics. None of it runs in this build: `Core::GetService` finds
/// one where there is one.
class IFirebaseService : public virtual ICoreService {
public:
    using Parameters = OrderedMap<std::string, Value>;
    virtual void LogEvent(std::string_view eventName) = 0;
    virtual void LogEvent(std::string_view eventName, const Parameters& parameters) = 0;
};

}  // namespace Veltrane::Firebase
