#pragma once

#include <exception>
#include <string>

#include "platform/core/TypeOf.h"
#include "sdk/core/CoreService.h"

namespace Veltrane::Firebase {

/// Adds information to the crash reports that are sent to the vendor.
class IFirebaseCrashlyticsService : public virtual ICoreService {
public:
    virtual void SetCustomKey(const std::string& key, const std::string& value) = 0;
    virtual void SetCustomKey(const std::string& key, int32_t value) = 0;
    virtual void SetCustomKey(const std::string& key, float value) = 0;
    virtual void SetCustomKey(const std::string& key, bool value) = 0;
    void SetCustomKey(const std::string& key, const char* value) { SetCustomKey(key, std::string(value)); }
    virtual void LogMessage(const std::string& message) = 0;
    virtual void SetUserId(const std::string& identifier) = 0;
    /// Obsolete: writes to the game's log and sends nothing.
    virtual void LogException(const std::exception& ex) = 0;
    virtual void LogException(const std::string& exceptionMessage) = 0;
    virtual void SetCrashlyticsCollectionEnabled(bool enabled) = 0;

    static void Describe(TypeBuilder<IFirebaseCrashlyticsService>& type);
};

}  // namespace Veltrane::Firebase
