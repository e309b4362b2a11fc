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
}

/// The SDK as everybody sees it: one configuration, one of each service.
///
///     if (Core::Audio) Core::Audio->Play("click");
///
/// It starts by itself when somebody first reaches for any member, unless the configuration forbids it. Main
/// thread only, but for adding and removing handlers.
///
/// The services' own members stand beside their interfaces: Core::Audio in sdk/audio/IAudioService.h.
namespace Core {

inline Veltrane::ServiceSlot<Veltrane::Config> Config;  ///< none before the start and after the stop

/// In the order of their start, those that failed too.
std::span<Veltrane::ICoreService* const> Services();

/// The first running service that is a T, or none.
template <class T>
T* GetService() {
    for (auto service : Services()) {
        if (auto found = dynamic_cast<T*>(service)) return found;
    }
    return nullptr;
}

/// The same from any thread: it lives for as long as somebody holds it, at least.
std::vector<std::shared_ptr<Veltrane::ICoreService>> SharedServices();
template <class T>
std::shared_ptr<T> ShareService() {
    for (auto& service : SharedServices()) {
        if (auto found = std::dynamic_pointer_cast<T>(service)) return found;
    }
    return nullptr;
}

bool IsInitialized();
bool IsInitializing();
bool IsDeinitializing();
bool IsShuttingDown();

/// Does nothing, and never calls back, while the SDK is starting or started.
void Initialize(std::function<void(bool succeeded)> callback = nullptr);
void Deinitialize(std::function<void()> callback = nullptr);
/// Stops without the state service and leaves the SDK's scene. For the SDK itself.
void ShutDown(bool clearServiceInstances, std::function<void()> callback = nullptr);

inline Veltrane::CoreEvent WillInitialize;
inline Veltrane::CoreEvent InitializationSucceeded;
inline Veltrane::CoreEvent InitializationFailed;
inline Veltrane::CoreEvent WillDeinitialize;
inline Veltrane::CoreEvent Deinitialized;

/// Where the SDK's own objects live.
std::shared_ptr<platform::Scene> Scene();

/// The device's back button: the focused window takes it, or the game's state, or the window goes.
void RequestBack();

/// Drops everything, the logger and the configuration too, as if the process began anew. Only these types are
/// looked at for services then; none: all. For tests.
void Reset(std::vector<const platform::Type*> serviceTypes = {});

}  // namespace Core
