#pragma once

#include <functional>
#include <memory>

#include "platform/core/Signal.h"
#include "sdk/log/Namespaces.h"

namespace platform {
template <class T>
class TypeBuilder;
}

namespace Veltrane {

/// What the start-up asks of every service.
class ICoreServiceBase {
public:
    ICoreServiceBase() = default;
    ICoreServiceBase(const ICoreServiceBase&) = delete;
    ICoreServiceBase& operator=(const ICoreServiceBase&) = delete;
    virtual ~ICoreServiceBase() = default;
    virtual bool IsInitialized() const = 0;
    virtual void InitializeService() = 0;
    virtual void DeinitializeService() = 0;
};

/// Marks a service type. Service interfaces extend it virtually, so that a service is one ICoreService
/// however many of them it implements.
class ICoreService : public virtual ICoreServiceBase {};

class IAsyncCoreService : public virtual ICoreService {
public:
    Signal<> WillInitialize;
    Signal<> InitializationSucceeded;
    Signal<> InitializationFailed;
    Signal<> WillDeinitialize;
    Signal<> Deinitialized;
};

/// A service that is ready when its Initialize() returns.
class CoreService : public virtual ICoreService {
public:
    bool IsInitialized() const final { return isInitialized; }
    void InitializeService() final;
    void DeinitializeService() final;

protected:
    virtual void Initialize() = 0;
    virtual void Deinitialize() = 0;

private:
    bool isInitialized = false;
};

/// A service that calls back when it has started or stopped, at once or later. Only the first call counts. A
/// service that drops the callback without calling it has failed to start, or has stopped.
class AsyncCoreService : public virtual IAsyncCoreService {
public:
    bool IsInitialized() const final { return isInitialized; }
    void InitializeService() final;
    void DeinitializeService() final;

protected:
    virtual void Initialize(std::function<void(bool succeeded)> callback) = 0;
    virtual void Deinitialize(std::function<void()> callback) = 0;

private:
    struct Question {};

    std::shared_ptr<Question> open;  ///< what the service has yet to answer
    bool isInitialized = false;
};

}  // namespace Veltrane
