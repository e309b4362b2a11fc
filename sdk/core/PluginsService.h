#pragma once

#include <string>
#include <string_view>

#include "platform/core/Signal.h"
#include "sdk/core/CoreService.h"
#include "sdk/core/ServiceSlot.h"

namespace Veltrane::Plugins {

class ISystem {
public:
    virtual ~ISystem() = default;
    Signal<> EnableAllTouches;
    Signal<> DisableAllTouches;
};

class ITracking {
public:
    virtual ~ITracking() = default;
    virtual void LogEvent(std::string_view eventName) = 0;
};

/// Values from a server.
class IConfig {
public:
    virtual ~IConfig() = default;
    virtual std::string GetParameter(std::string_view key, std::string_view defaultValue) = 0;
    Signal<> NewConfigDownloaded;
};

/// The device's native plug-ins. A program may bring such a service; the SDK has none of its own and asks no
/// more than this.
class IPluginsService : public virtual ICoreService {
public:
    virtual ISystem& System() = 0;
    virtual ITracking& Tracking() = 0;
    virtual IConfig& Config() = 0;
    Signal<> Initialized;

    static void Describe(TypeBuilder<IPluginsService>& type);
};

}  // namespace Veltrane::Plugins

namespace Core {
inline Veltrane::ServiceSlot<Veltrane::Plugins::IPluginsService> Plugins;
}
