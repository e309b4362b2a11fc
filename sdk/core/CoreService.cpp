/*
 * Wraps the start and stop steps of derived classes in state checks. A synchronous service flips
 * its flag once the step has returned. An asynchronous one makes a token per request; the callback
 * or its loss, whichever comes first, spends the token, updates the flag and raises the closing
 * signal. A newer request replaces the token, which silences the older one.
 */
#include "sdk/core/CoreService.h"

#include "platform/core/MainThread.h"
#include "platform/core/TypeOf.h"
#include "platform/core/TypeRegistry.h"
#include "sdk/log/Log.h"

namespace Veltrane {
namespace {

/// Start of the log message when a handler of a service's events throws an exception. The service starts or
/// stops all the same.
constexpr std::string_view ListenerError = "Error in a handler of a service's events: ";

void WarnInitialized(const ICoreServiceBase& service) {
    Log::WarningFormat("Cannot initialize service of type '{0}'. It's already initialized.",
                       RuntimeTypeOf(service).FullName());
}

void WarnNotInitialized(const ICoreServiceBase& service) {
    Log::WarningFormat("Cannot deinitialize service of type '{0}'. It is not initialized.",
                       RuntimeTypeOf(service).FullName());
}

/// Returns a pointer to capture in a callback. When the last copy of that callback is destroyed, `call` runs
/// in the next frame.
std::shared_ptr<void> WhenDropped(std::function<void()> call) {
    // A shared_ptr made from nullptr and a deleter still runs that deleter when its last copy
    // goes.
    return {nullptr, [call = std::move(call)](void*) {
                if (MainThread::Exists()) MainThread::Current().Post(call);
            }};
}

}  // namespace

void CoreService::InitializeService() {
    if (isInitialized) return WarnInitialized(*this);
    Initialize();
    // Set last, so a service whose Initialize() throws stays uninitialized.
    isInitialized = true;
}

void CoreService::DeinitializeService() {
    if (!isInitialized) return WarnNotInitialized(*this);
    Deinitialize();
    isInitialized = false;
}

void AsyncCoreService::InitializeService() {
    if (isInitialized) return WarnInitialized(*this);
    open = std::make_shared<Question>();
    std::weak_ptr asked = open;
    WillInitialize.RaiseLogged(ListenerError);
    auto answer = [this, asked](bool succeeded) {
        // Also true once the service is destroyed, because it owns the token; `this` is not
        // touched then.
        if (asked.expired()) return;
        // Precedes the signal, so handlers see the final state and can already request a stop.
        open = nullptr;
        isInitialized = succeeded;
        (succeeded ? InitializationSucceeded : InitializationFailed).RaiseLogged(ListenerError);
    };
    auto dropped = [this, asked, answer] {
        if (asked.expired()) return;
        Log::ErrorFormat("Service of type '{0}' has failed to start: it dropped its callback uncalled.",
                         RuntimeTypeOf(*this).FullName());
        answer(false);
    };
    try {
        Initialize([answer, debt = WhenDropped(dropped)](bool succeeded) { answer(succeeded); });
    } catch (...) {
        // Spends the token now, so the dropped callback finds it gone in the next frame and the
        // failure is reported once.
        answer(false);
        throw;
    }
}

void AsyncCoreService::DeinitializeService() {
    // During a pending start this ends the start's token, so its late answer is ignored.
    // isInitialized is still false then, and the warning branch runs.
    open = std::make_shared<Question>();
    auto finish = [this, asked = std::weak_ptr(open)] {
        if (asked.expired()) return;
        open = nullptr;
        isInitialized = false;
        Deinitialized.RaiseLogged(ListenerError);
    };
    if (isInitialized) {
        WillDeinitialize.RaiseLogged(ListenerError);
        Deinitialize([finish, debt = WhenDropped(finish)] { finish(); });
    } else {
        WarnNotInitialized(*this);
        finish();  // also raises Deinitialized, because the caller may be waiting for it
    }
}

void RegisterCoreService(TypeRegistry& types) {
    types.AddInterface<ICoreServiceBase>("Veltrane.ICoreServiceBase");
    types.AddInterface<ICoreService, ICoreServiceBase>("Veltrane.ICoreService");
    types.AddInterface<IAsyncCoreService, ICoreService>("Veltrane.IAsyncCoreService");
    types.Add<CoreService, ICoreService>("Veltrane.CoreService");
    types.Add<AsyncCoreService, IAsyncCoreService>("Veltrane.AsyncCoreService");
}

}  // namespace Veltrane
