#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "platform/core/OrderedMap.h"
#include "platform/core/TypeOf.h"
#include "platform/core/Value.h"
#include "sdk/core/CoreService.h"

namespace Veltrane::Firebase {

/// Sends events of the game to the analytics.
class IFirebaseService : public virtual ICoreService {
public:
    using Parameters = OrderedMap<std::string, Value>;

    // Any thread may call the LogEvent() functions
    virtual void LogEvent(std::string_view eventName) = 0;
    virtual void LogEvent(std::string_view eventName, const Parameters& parameters) = 0;

    /// Sends the event only if this installation of the game hasn't sent it before.
    virtual void LogEventOnce(std::string_view eventName) = 0;
    virtual void SetConsent(bool hasConsent) = 0;
    virtual void SetUserId(const std::string& userID) = 0;
    /// Null clears the property. Values are cut off after 36 UTF-16 units.
    virtual void SetUserPropertyString(const std::string& name, const NullableString& propertyString) = 0;
    /// The analytics' id for this installation; null until it is known.
    virtual NullableString AppInstanceId() const = 0;
    virtual void SetAppInstanceId(NullableString value) = 0;

    static void Describe(TypeBuilder<IFirebaseService>& type);
};

}  // namespace Veltrane::Firebase
