#pragma once

#include "sdk/core/CoreService.h"
#include "sdk/core/PluginsContract.h"
#include "sdk/core/ServiceSlot.h"

namespace Veltrane::Plugins {

/// Gives access to the device's native plug-ins. The SDK has no implementation: a program may provide one.
/// System(), Tracking() and Config() are required, the other parts are optional.
class IPluginsService : public virtual ICoreService {
public:
    virtual ISystem& System() = 0;
    virtual ITracking& Tracking() = 0;
    virtual IConfig& Config() = 0;
    // These parts may be missing: then the pointer is null
    virtual IAds* Ads() { return nullptr; }
    virtual ISocial* Social() { return nullptr; }
    virtual IPushNotification* PushNotification() { return nullptr; }
    virtual ILocalNotification* LocalNotification() { return nullptr; }
    virtual IGameServices* GameServices() { return nullptr; }
    virtual IPrivacy* Privacy() { return nullptr; }

    /// Whether the player is in the game itself, the main menu or the store. The game sets it for its
    /// plug-ins.
    Native::GameState GameState() const { return gameState; }
    virtual void SetGameState(Native::GameState value) { gameState = value; }
    Signal<> Initialized;

    static void Describe(TypeBuilder<IPluginsService>& type);

private:
    Native::GameState gameState = Native::GameState::Gameplay;
};

}  // namespace Veltrane::Plugins

namespace Core {
inline Veltrane::ServiceSlot<Veltrane::Plugins::IPluginsService> Plugins;
}
