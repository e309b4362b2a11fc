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

/// Access to the SDK: its configuration, and one service of each kind.
///
///     if (Core::Audio) Core::Audio->Play("click");
///
/// The SDK starts by itself on the first access to any member, unless the configuration turns this off. Main
/// thread only, except for SharedServices(), ShareService(), and adding and removing event handlers.
///
/// Each service's member is declared beside its interface: Core::Audio in sdk/audio/IAudioService.h.
namespace Core {

/// Null after the SDK has stopped, or if the configuration can't be read.
inline Veltrane::ServiceSlot<Veltrane::Config> Config;

/// All services in the order of their start, including those that failed to start.
std::span<Veltrane::ICoreService* const> Services();

/// The first service that is a T, or null. It may have failed to start: see ICoreService::IsInitialized().
template <class T>
T* GetService() {
    for (auto service : Services()) {
        if (auto found = dynamic_cast<T*>(service)) return found;
    }
    return nullptr;
}

template <class T>
[[deprecated("GetModule is obsolete. Use GetService instead.")]]
T* GetModule() {
    return GetService<T>();
}

/// Like Services() and GetService(), but for any thread: a service isn't destroyed while someone holds such a
/// pointer to it.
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

/// Starts the SDK. If it is already starting or started, does nothing and never calls `callback`.
void Initialize(std::function<void(bool succeeded)> callback = nullptr);
/// Shuts down the state service, destroys all objects in Scene(), then stops all services.
void Deinitialize(std::function<void()> callback = nullptr);
/// For use by the SDK itself: only stops the services. If `clearServiceInstances` is false, members such as
/// Core::Audio keep pointing to the stopped services.
void ShutDown(bool clearServiceInstances, std::function<void()> callback = nullptr);

inline Veltrane::CoreEvent WillInitialize;
inline Veltrane::CoreEvent InitializationSucceeded;
inline Veltrane::CoreEvent InitializationFailed;
inline Veltrane::CoreEvent WillDeinitialize;
inline Veltrane::CoreEvent Deinitialized;

/// The scene for objects that the SDK creates.
std::shared_ptr<platform::Scene> Scene();

/// Handles the device's back button. The focused window gets the request if it is an IBackRequestHandler, or
/// else the state service. If there is neither, the focused window is hidden.
void RequestBack();

/// For tests: forgets everything, including the configuration and the log's settings, as if the process had
/// just started. From then on, only `serviceTypes` are searched for services, or all types if it is empty.
void Reset(std::vector<const platform::Type*> serviceTypes = {});

}  // namespace Core
