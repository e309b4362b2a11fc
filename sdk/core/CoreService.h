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

/// The methods by which the SDK starts and stops a service.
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

/// Base of all service interfaces. They must derive from it virtually: a class can implement several service
/// interfaces, but must contain only one ICoreService.
class ICoreService : public virtual ICoreServiceBase {};

/// A service whose start and stop can take several frames. Its signals report when they end.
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

/// A service whose start and stop can take several frames. Initialize() and Deinitialize() must call their
/// callback when they are done. Only the first call has an effect. If the callback is destroyed without being
/// called, the start has failed, or the stop is done.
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

    /// Exists from the call of Initialize() or Deinitialize() until its callback is called. The callback
    /// holds a weak_ptr to this object, and does nothing if the object is gone. So only its first call has an
    /// effect.
    std::shared_ptr<Question> open;
    bool isInitialized = false;
};

}  // namespace Veltrane
