#pragma once

#include <functional>
#include <memory>
#include <span>
#include <vector>

#include "platform/core/Task.h"
#include "sdk/config/Config.h"
#include "sdk/core/CoreConfigNodes.h"
#include "sdk/core/RemoteConfigHandler.h"
#include "sdk/core/ServiceOrder.h"

namespace Veltrane::Initialization {

/// Starts the services one after the other, each when the previous one is ready, and stops them in reverse
/// order. Also sets and clears the service members of Core, for example Core::Audio.
class CoreInitializer {
public:
    bool IsInitialized() const { return isInitialized; }
    bool IsInitializing() const { return isInitializing; }

    /// Reads the configuration unless it is already loaded. Throws FormatError if it is damaged.
    void InitializeLocalConfig();
    const ServicesFacadeConfigNode& FacadeNode();

    /// Call it only if the SDK is neither started nor starting.
    void Initialize(std::function<void(bool succeeded)> callback);
    void Deinitialize(bool clearServiceInstances, std::function<void()> callback);

    /// All services in the order of their start, including those that failed to start.
    std::span<ICoreService* const> Services() const { return running; }
    std::vector<std::shared_ptr<ICoreService>> SharedServices() const;  ///< any thread may call it

    /// For tests: destroys all services and forgets the configuration. From then on, only these types are
    /// searched for services, or all types if the list is empty.
    void Reset(std::vector<const Type*> serviceTypes);

private:
    Task<> Start(std::function<void(bool succeeded)> callback);
    Task<bool> StartLogged();
    Task<bool> StartAll();
    Task<bool> StartServices();
    Task<bool> StartRemoteConfigHandler();
    Task<bool> HasReported(Task<> report);
    Task<bool> StartServiceLogged(CoreServiceInitializer& initializer);
    Task<bool> StartService(CoreServiceInitializer& initializer);
    void CreateServiceInstance(CoreServiceInitializer& initializer);

    Task<> Stop(bool clearServiceInstances, std::function<void()> callback);
    Task<> StopServices(bool onlyRunning);
    Task<> StopService(ICoreService& service);
    Task<> StopRemoteConfigHandler();
    void ForgetRunning();
    void ForgetServices(bool clearServiceInstances);

    std::vector<const Type*> serviceTypes;  ///< types that are searched for services; if empty, all types
    std::shared_ptr<Config> config;
    std::shared_ptr<ServicesFacadeConfigNode> facadeNode;
    std::shared_ptr<IRemoteConfigHandler> remoteConfigHandler;
    /// The services in the order of their start.
    std::vector<CoreServiceInitializer> coreServiceInitializers;
    std::vector<ICoreService*> running;
    mutable SpinLock sharedLock;
    std::vector<std::shared_ptr<ICoreService>> shared;  ///< services for other threads; guarded by sharedLock
    /// Ends a patch's trial if the player closes the program before the SDK has started, see StartService().
    ScopedConnection closing;
    bool isInitialized = false;
    bool isInitializing = false;
    bool isDeinitializing = false;
    int resets = 0;  ///< number of calls of Reset(); a start or stop that began before the last call gives up
};

}  // namespace Veltrane::Initialization
