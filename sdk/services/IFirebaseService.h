#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "platform/core/OrderedMap.h"
#include "platform/core/TypeOf.h"
#include "platform/core/Value.h"
#include "sdk/core/CoreService.h"

namespace Veltrane::Firebase {

/// Sends what happens in the game to the analytics.
class IFirebaseService : public virtual ICoreService {
public:
    using Parameters = OrderedMap<std::string, Value>;

    virtual void LogEvent(std::string_view eventName) = 0;  ///< from any thread, like the next
    virtual void LogEvent(std::string_view eventName, const Parameters& parameters) = 0;
    virtual void LogEventOnce(std::string_view eventName) = 0;  ///< in the life of this installation
    virtual void SetConsent(bool hasConsent) = 0;
    virtual void SetUserId(const std::string& userID) = 0;
    /// None clears the property. Long values are cut.
    virtual void SetUserPropertyString(const std::string& name, const NullableString& propertyString) = 0;
    /// Under which the analytics know this installation; none until they have told.
    virtual NullableString AppInstanceId() const = 0;
    virtual void SetAppInstanceId(NullableString value) = 0;

    static void Describe(TypeBuilder<IFirebaseService>& type);
};

}  // namespace Veltrane::Firebase
