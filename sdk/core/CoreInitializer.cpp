#include "sdk/core/CoreInitializer.h"

#include <algorithm>

#include "platform/core/CppName.h"
#include "platform/core/TypeRegistry.h"
#include "platform/device/Device.h"
#include "sdk/config/ConfigTools.h"
#include "sdk/core/Core.h"
#include "sdk/json/Exceptions.h"
#include "sdk/json/ReflectionUtility.h"
#include "sdk/log/Log.h"

// Steps of a start:
//
//     1. Stop what a failed start has left running.
//     2. Read the configuration.
//     3. Start the remote configuration handler.
//     4. Find the services and sort them by their dependencies.
//     5. Create all services.
//     6. Initialise one service after the other, each when the previous one is ready.
//
// If a start with a configuration patch fails, it is repeated once without the patch.
//
// A stop deinitialises the services in reverse order, then the remote configuration handler. The objects are
// destroyed in the next frame, because the stop may have continued inside a callback from one of them.

namespace Veltrane::Initialization {
namespace {

/// Finds the member of Core for this type by its C++ name. The name in the type registry can be different.
/// Returns null if there is no such member.
ServiceSlotBase* SlotOf(const Type& identifyingType) {
    auto name = platform::CppNameOf(identifyingType.CppType());
    auto slot = ServiceSlotBase::First();
    while (slot && slot->CppTypeName() != name) slot = slot->Next();
    return slot;
}

void DestroyNextFrame(std::shared_ptr<void> object) {
    MainThread::Current().Post([object = std::move(object)] {});
}

/// Returns a pointer for other threads. Even if one of them releases it last, the service is destroyed on the
/// main thread.
std::shared_ptr<ICoreService> EndingOnMainThread(ICoreService* service, std::shared_ptr<void> instance) {
    return {service, [instance = std::move(instance)](ICoreService*) mutable {
                if (MainThread::Exists() && !MainThread::Current().IsHere())
                    DestroyNextFrame(std::move(instance));
            }};
}

/// Returns a task that ends when the service has started or has failed to start. Its result is true if the
/// start succeeded.
Task<bool> StartReportOf(IAsyncCoreService& service) {
    TaskSource<bool> outcome;
    service.InitializationSucceeded.Add([outcome] { outcome.Succeed(true); });
    service.InitializationFailed.Add([outcome] { outcome.Succeed(false); });
    return outcome.Task();
}

Task<> StopReportOf(IAsyncCoreService& service) {
    TaskSource<> end;
    service.Deinitialized.Add([end] { end.Succeed(); });
    return end.Task();
}

/// If `report` isn't done after 10 seconds, logs a warning, so that the log tells what the SDK is waiting
/// for, and calls `whenLate`.
template <class T>
void WarnIfLate(const Task<T>& report, std::string_view action, const std::string& who,
                std::function<void()> whenLate = nullptr) {
    constexpr int Seconds = 10;
    if (report.IsDone()) return;
    auto warning =
        Format("The SDK has been waiting for {0} seconds for '{1}' to {2}. It hasn't called back yet.",
               Seconds, who, action);
    MainThread::Current().PostAfter(Seconds, [report, warning, whenLate = std::move(whenLate)] {
        if (report.IsDone()) return;
        Log::Warning(warning);
        if (whenLate) whenLate();
    });
}

}  // namespace

void CoreInitializer::InitializeLocalConfig() {
    if (config) return;
    config = ConfigTools::LoadConfig();
    Core::Config.Set(config);
    closing = Device::Current().Quitting.Add([this] { ConfigTools::AbandonTrial(isInitializing); });
}

const ServicesFacadeConfigNode& CoreInitializer::FacadeNode() {
    if (!facadeNode) {
        facadeNode = config->GetConfigNode<ServicesFacadeConfigNode>();
    }
    return *facadeNode;
}

// Starting the services

void CoreInitializer::Initialize(std::function<void(bool succeeded)> callback) {
    isInitializing = true;  // set this before the event, because its handlers may call Core::Initialize()
    Core::WillInitialize.Raise();
    Start(std::move(callback)).Detach();
}

Task<> CoreInitializer::Start(std::function<void(bool succeeded)> callback) {
    auto begunAfter = resets;
    auto succeeded = co_await StartLogged();
    if (begunAfter == resets && !succeeded && ConfigTools::SuspendPatch()) {
        Log::Warning("The SDK starts again without the config patch.");
        succeeded = co_await StartLogged();
        if (succeeded) ConfigTools::RefusePatch();
    }
    if (begunAfter != resets) co_return;
    Log::InfoFormat("'Core' initialization finished with {0}.", succeeded ? "success" : "failure");
    isInitializing = false;
    isInitialized = succeeded;
    closing.Disconnect();
    callback(succeeded);
}

Task<bool> CoreInitializer::StartLogged() {
    auto begunAfter = resets;
    try {
        co_return co_await StartAll();
    } catch (const std::exception& error) {
        if (begunAfter == resets) {
            Log::ErrorFormat("Exception while initializing services:\n{0}", error.what());
        }
        co_return false;
    }
}

Task<bool> CoreInitializer::StartAll() {
    co_await StopServices(true);
    co_await StopRemoteConfigHandler();
    ForgetServices(true);

    InitializeLocalConfig();
    auto hasWaited = co_await StartRemoteConfigHandler();
    auto services = StartServices();
    if (!hasWaited && Core::Plugins && !ConfigTools::IsConfigFileUnchanged()) {
        Core::Plugins->Tracking().LogEvent("core_config_hash_mismatch");
    }
    auto succeeded = co_await services;
    co_return succeeded;
}

/// Starts the handler that the configuration names. If the configuration says so, also waits until the
/// handler has fetched the remote configuration, and returns true.
Task<bool> CoreInitializer::StartRemoteConfigHandler() {
    auto type = ReflectionUtility::GetTypeIncludingFormerNames(FacadeNode().remoteConfigHandlerTypeName);
    if (!type || !type->IsAssignableTo(TypeOf<IRemoteConfigHandler>())) co_return false;
    remoteConfigHandler = ReflectionUtility::CreateAs<IRemoteConfigHandler>(*type);
    auto handler = remoteConfigHandler;
    Core::RemoteConfigHandler.Set(remoteConfigHandler);

    if (!handler->IsAwaitable() || !FacadeNode().waitForRemoteConfig) {
        handler->Initialize(nullptr);
        co_return false;
    }
    TaskSource<> ready;
    auto waiting = ready.Task();
    handler->Initialize([ready = std::move(ready)] { ready.Succeed(); });
    WarnIfLate(waiting, "fetch remote values", type->FullName());
    std::optional<TrialPause> pause;
    if (!waiting.IsDone()) pause.emplace();
    auto hasReported = co_await HasReported(waiting);
    if (!hasReported) Log::Error("The remote configuration was given up: the SDK starts without it.");
    co_return true;
}

/// Waits until the remote configuration handler has called its callback. Returns false if the handler has
/// destroyed the callback without calling it, so that the SDK doesn't wait forever.
Task<bool> CoreInitializer::HasReported(Task<> report) {
    auto begunAfter = resets;
    try {
        co_await report;
        co_return true;
    } catch (const TaskCancelled&) {
        if (begunAfter != resets) throw;
    }
    co_return false;
}

Task<bool> CoreInitializer::StartServices() {
    Exceptions::Initialize(config->GetPropertyTree(DiagnosticsConfig::ConfigKey));
    auto found =
        FindServicesInOrder(serviceTypes.empty() ? TypeRegistry::Instance().All() : serviceTypes, *config);
    if (!found) co_return false;
    coreServiceInitializers = std::move(*found);
    for (auto& initializer : coreServiceInitializers) CreateServiceInstance(initializer);

    for (auto& initializer : coreServiceInitializers) {
        auto succeeded = co_await StartServiceLogged(initializer);
        auto name = initializer.serviceType->FullName();
        Log::InfoFormat("Initialize service of type '{0}'", name);
        if (succeeded || !initializer.FailsCoreInitialization()) continue;
        if (std::ranges::count(FacadeNode().ignoredInitializationFailureTypes, name) > 0) continue;
        Log::ErrorFormat("Core initialization failed. Service that failed to initialize is '{0}'", name);
        co_return false;
    }
    co_return true;
}

void CoreInitializer::CreateServiceInstance(CoreServiceInitializer& initializer) {
    auto& type = *initializer.serviceType;
    auto& identifyingType = *initializer.serviceIdentifyingType;
    auto instance = type.Create();
    auto identified = type.Cast(instance.get(), identifyingType);
    if (!identified) {
        Exceptions::Throw(std::runtime_error(
            Format("'{0}' is not an implementation of '{1}'. Invalid 'Services Facade Config'.",
                   type.FullName(), identifyingType.FullName())));
        return;
    }
    initializer.service = static_cast<ICoreService*>(type.Cast(instance.get(), TypeOf<ICoreService>()));
    initializer.instance = instance;
    running.push_back(initializer.service);
    if (auto slot = SlotOf(identifyingType)) slot->Set(std::shared_ptr<void>(instance, identified));
    std::lock_guard hold(sharedLock);
    shared.push_back(EndingOnMainThread(initializer.service, instance));
}

/// Starts a service. If it throws an exception, logs that and returns false, so that the other services can
/// still start.
Task<bool> CoreInitializer::StartServiceLogged(CoreServiceInitializer& initializer) {
    auto begunAfter = resets;
    try {
        co_return co_await StartService(initializer);
    } catch (const std::exception& error) {
        if (begunAfter != resets) throw;
        Log::ErrorFormat("Exception while initializing services:\n{0}", error.what());
        Log::ErrorFormat("The exception was thrown by service '{0}'.", initializer.serviceType->FullName());
    }
    co_return false;
}

Task<bool> CoreInitializer::StartService(CoreServiceInitializer& initializer) {
    auto service = initializer.service;
    if (!service) co_return false;
    auto name = initializer.serviceIdentifyingType->Name();
    auto asyncService = dynamic_cast<IAsyncCoreService*>(service);
    if (!asyncService) {
        Log::InfoFormat("Will initialize service synchronously: {0}", name);
        service->InitializeService();
        co_return service->IsInitialized();
    }
    Log::InfoFormat("Will initialize service asynchronously: {0}", name);
    auto outcome = StartReportOf(*asyncService);
    service->InitializeService();
    // If the start hangs, the player can only close the program. The patch may be the reason, so its trial
    // must not end then: the next start has to refuse it.
    auto goOnWithTrial = [this] { closing.Disconnect(); };
    WarnIfLate(outcome, "start", initializer.serviceType->FullName(), goOnWithTrial);
    auto succeeded = co_await outcome;
    co_return succeeded;
}

// Stopping the services

void CoreInitializer::Deinitialize(bool clearServiceInstances, std::function<void()> callback) {
    auto refuse = [&](std::string_view reason) {
        Log::Warning(reason);
        callback();
    };
    if (!isInitialized) return refuse("Cannot start deinitialization process until Core is initialized.");
    if (isDeinitializing) {
        return refuse(
            "Core is being deinitialized. Cannot start another deinitialization process until current one "
            "is finished.");
    }
    isDeinitializing = true;
    Stop(clearServiceInstances, std::move(callback)).Detach();
}

Task<> CoreInitializer::Stop(bool clearServiceInstances, std::function<void()> callback) {
    Log::Info("Deinitializing Core class of type 'Core'");
    co_await StopServices(false);
    co_await StopRemoteConfigHandler();
    ForgetServices(clearServiceInstances);
    config->ClearWeakReferences();
    config = nullptr;
    facadeNode = nullptr;
    Core::Config.Set(nullptr);
    isInitialized = isDeinitializing = false;
    callback();
}

Task<> CoreInitializer::StopServices(bool onlyRunning) {
    auto begunAfter = resets;
    for (size_t i = coreServiceInitializers.size(); i-- > 0;) {
        auto service = coreServiceInitializers[i].service;
        if (onlyRunning && !(service && service->IsInitialized())) continue;
        Log::InfoFormat("Deinitialize service of type '{0}'",
                        coreServiceInitializers[i].serviceType->FullName());
        if (!service) continue;
        try {
            co_await StopService(*service);
        } catch (const std::exception& error) {
            if (begunAfter != resets) throw;
            Log::ErrorFormat("Exception while deinitializing services:\n{0}", error.what());
        }
    }
}

Task<> CoreInitializer::StopService(ICoreService& service) {
    auto asyncService = dynamic_cast<IAsyncCoreService*>(&service);
    if (!asyncService) {
        service.DeinitializeService();
        co_return;
    }
    auto end = StopReportOf(*asyncService);
    service.DeinitializeService();
    WarnIfLate(end, "stop", RuntimeTypeOf(service).FullName());
    co_await end;
}

Task<> CoreInitializer::StopRemoteConfigHandler() {
    if (!remoteConfigHandler) co_return;
    TaskSource<> end;
    auto waiting = end.Task();
    remoteConfigHandler->Deinitialize([end = std::move(end)] { end.Succeed(); });
    WarnIfLate(waiting, "stop", RuntimeTypeOf(*remoteConfigHandler).FullName());
    co_await HasReported(waiting);
    Core::RemoteConfigHandler.Set(nullptr);
    DestroyNextFrame(std::exchange(remoteConfigHandler, nullptr));
}

void CoreInitializer::ForgetServices(bool clearServiceInstances) {
    for (auto& initializer : coreServiceInitializers) {
        auto slot = SlotOf(*initializer.serviceIdentifyingType);
        if (slot && clearServiceInstances) slot->Set(nullptr);
        DestroyNextFrame(std::move(initializer.instance));
    }
    coreServiceInitializers.clear();
    ForgetRunning();
}

void CoreInitializer::ForgetRunning() {
    running.clear();
    // Declared before `hold`, so that the services are destroyed after the lock is released: their
    // destructors may call SharedServices(), which takes the lock.
    std::vector<std::shared_ptr<ICoreService>> ending;
    std::lock_guard hold(sharedLock);
    ending.swap(shared);
}

std::vector<std::shared_ptr<ICoreService>> CoreInitializer::SharedServices() const {
    std::lock_guard hold(sharedLock);
    return shared;
}

void CoreInitializer::Reset(std::vector<const Type*> types) {
    ++resets;
    for (auto slot = ServiceSlotBase::First(); slot; slot = slot->Next()) slot->Set(nullptr);
    ForgetRunning();
    std::exchange(coreServiceInitializers, {});  // destroys the services and cancels tasks that wait for them
    remoteConfigHandler = nullptr;
    facadeNode = nullptr;
    config = nullptr;
    closing.Disconnect();
    isInitialized = isInitializing = isDeinitializing = false;
    serviceTypes = std::move(types);
}

}  // namespace Veltrane::Initialization
