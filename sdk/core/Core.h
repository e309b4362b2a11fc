#pragma once

#include <functional>
#include <memory>
#include <span>
#include <vector>

#include "sdk/core/CoreService.h"
#include "sdk/core/ServiceSlot.h"

namespace platform {
class Scene;
class Type;
}  // namespace platform

namespace Veltrane {
class Config;
class IActivityService;
class ILoggerConfiguratorService;
namespace Assets {
class IAssetsService;
}
namespace Audio {
class IAudioService;
}
namespace Data {
class IDataService;
}
namespace Host {
class IBehaviourHostService;
}
namespace Initialization {
class IRemoteConfigHandler;
}
namespace Input {
class IInputService;
}
namespace Localization {
class ILocalizationService;
}
namespace Plugins {
class IPluginsService;
}
namespace States {
class IStateService;
}
namespace UI {
class IUIService;
}
}  // namespace Veltrane

/// The SDK as everybody sees it: one configuration, one of each service.
///
///     if (Core::Audio) Core::Audio->Play("click");
///
/// It starts by itself when somebody first reaches for any member, unless the configuration forbids it. Main
/// thread only, but for adding and removing handlers.
class Core {
public:
    // Each reads as none while there is no such thing, the configuration before the start and after the stop.
    static inline Veltrane::ServiceSlot<Veltrane::Config> Config;
    static inline Veltrane::ServiceSlot<Veltrane::Data::IDataService> Data;
    static inline Veltrane::ServiceSlot<Veltrane::Host::IBehaviourHostService> BehaviourHost;
    static inline Veltrane::ServiceSlot<Veltrane::IActivityService> Activity;
    static inline Veltrane::ServiceSlot<Veltrane::States::IStateService> States;
    static inline Veltrane::ServiceSlot<Veltrane::Input::IInputService> Input;
    static inline Veltrane::ServiceSlot<Veltrane::Assets::IAssetsService> Assets;
    static inline Veltrane::ServiceSlot<Veltrane::Audio::IAudioService> Audio;
    static inline Veltrane::ServiceSlot<Veltrane::Localization::ILocalizationService> Localization;
    static inline Veltrane::ServiceSlot<Veltrane::Plugins::IPluginsService> Plugins;
    static inline Veltrane::ServiceSlot<Veltrane::UI::IUIService> UI;
    static inline Veltrane::ServiceSlot<Veltrane::ILoggerConfiguratorService> LoggerConfigurator;
    static inline Veltrane::ServiceSlot<Veltrane::Initialization::IRemoteConfigHandler> RemoteConfigHandler;

    /// The first running service that is a T, in the order of their start, or none.
    template <class T>
    static T* GetService() {
        for (auto service : Services()) {
            if (auto found = dynamic_cast<T*>(service)) return found;
        }
        return nullptr;
    }

    static bool IsInitialized();
    static bool IsInitializing();
    static bool IsDeinitializing();
    static bool IsShuttingDown();

    /// Does nothing, and never calls back, while the SDK is starting or started.
    static void Initialize(std::function<void(bool succeeded)> callback = nullptr);
    static void Deinitialize(std::function<void()> callback = nullptr);
    /// Stops without the state service and leaves the SDK's scene. For the SDK itself.
    static void ShutDown(bool clearServiceInstances, std::function<void()> callback = nullptr);

    static inline Veltrane::CoreEvent WillInitialize;
    static inline Veltrane::CoreEvent InitializationSucceeded;
    static inline Veltrane::CoreEvent InitializationFailed;
    static inline Veltrane::CoreEvent WillDeinitialize;
    static inline Veltrane::CoreEvent Deinitialized;

    /// Where the SDK's own objects live.
    static std::shared_ptr<platform::Scene> Scene();

    /// The device's back button: the focused window takes it, or the game's state, or the window goes.
    static void RequestBack();

    /// Drops everything, the logger and the configuration too, as if the process began anew. Only these types
    /// are looked at for services then; none: all. For tests.
    static void Reset(std::vector<const platform::Type*> serviceTypes = {});

    static void Describe(platform::TypeBuilder<Core>& type);

private:
    friend class Veltrane::FirstUse;
    static void TryInitializeAutomatically();
    static void Tell(const Veltrane::CoreEvent& event);
    static void Stop(bool clearServiceInstances, std::function<void()> callback);
    static std::span<Veltrane::ICoreService* const> Services();
};
