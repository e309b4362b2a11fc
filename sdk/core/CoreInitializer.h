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

/// Starts the services one after the other, each when the one before is ready, and stops them in reverse.
/// Fills the facade's slots on the way.
class CoreInitializer {
public:
    bool IsInitialized() const { return isInitialized; }
    bool IsInitializing() const { return isInitializing; }

    void InitializeLocalConfig();  ///< once is enough until the stop; throws FormatError for a damaged one
    const ServicesFacadeConfigNode& FacadeNode();

    /// Only while neither started nor starting.
    void Initialize(std::function<void(bool succeeded)> callback);
    void Deinitialize(bool clearServiceInstances, std::function<void()> callback);

    /// In the order of their start, those that failed too.
    std::span<ICoreService* const> Services() const { return running; }
    std::vector<std::shared_ptr<ICoreService>> SharedServices() const;  ///< from any thread

    /// Lets go of everything; only these types count as services from now on, without any all.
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

    std::vector<const Type*> serviceTypes;  ///< empty: all
    std::shared_ptr<Config> config;
    std::shared_ptr<ServicesFacadeConfigNode> facadeNode;
    std::shared_ptr<IRemoteConfigHandler> remoteConfigHandler;
    std::vector<CoreServiceInitializer> coreServiceInitializers;  ///< in the order of their start
    std::vector<ICoreService*> running;
    mutable SpinLock sharedLock;
    std::vector<std::shared_ptr<ICoreService>> shared;  ///< the same for other threads
    bool isInitialized = false;
    bool isInitializing = false;
    bool isDeinitializing = false;
    int resets = 0;
};

}  // namespace Veltrane::Initialization
