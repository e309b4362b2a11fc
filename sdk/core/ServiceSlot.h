#pragma once

#include <atomic>
#include <memory>
#include <source_location>
#include <string_view>

#include "platform/core/Signal.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane {

/// The SDK starts when somebody first reaches for a member of the facade.
class FirstUse {
public:
    static void Tell() {
        if (!isTold) Begin();
    }
    static void Forget() { isTold = false; }  ///< the next one is the first again

private:
    static void Begin();
    static inline std::atomic<bool> isTold = false;
};

/// A service's place, found by its C++ type. Every slot enters itself into one list, so a module that adds a
/// service declares the slot beside its interface and nothing else:
///
///     namespace Core {
///     inline Veltrane::ServiceSlot<Veltrane::Analytics::IAnalyticsService> Analytics;
///     }
class ServiceSlotBase {
public:
    ServiceSlotBase(const ServiceSlotBase&) = delete;
    ServiceSlotBase& operator=(const ServiceSlotBase&) = delete;

    static ServiceSlotBase* First() { return first; }
    ServiceSlotBase* Next() const { return next; }
    std::string_view CppTypeName() const { return cppTypeName; }  ///< "Veltrane::Audio::IAudioService"

    /// The pointer is one to the slot's type.
    void Set(std::shared_ptr<void> value) { service = std::move(value); }

protected:
    explicit ServiceSlotBase(std::string_view cppTypeName)
        : service(), next(first), cppTypeName(cppTypeName) {
        first = this;
    }
    /// The service stays: what it needs is gone by the end of the process.
    ~ServiceSlotBase() {}

    void* Find() const {
        FirstUse::Tell();
        return service.get();
    }

private:
    static inline ServiceSlotBase* first = nullptr;

    union {
        std::shared_ptr<void> service;
    };
    ServiceSlotBase* next;
    std::string_view cppTypeName;
};

/// Reads like a pointer, none while the service is absent. The type may be known by name only.
template <class T>
class ServiceSlot : public ServiceSlotBase {
public:
    ServiceSlot() : ServiceSlotBase(OwnTypeName()) {}

    T* Get() const { return static_cast<T*>(Find()); }
    operator T*() const { return Get(); }
    T* operator->() const { return Get(); }

private:
    /// As it stands in this function's own name: "… [with T = Veltrane::Audio::IAudioService]".
    static constexpr std::string_view OwnTypeName() {
        std::string_view function = std::source_location::current().function_name();
        constexpr std::string_view mark = "T = ";
        function.remove_prefix(function.find(mark) + mark.size());
        return function.substr(0, function.find_first_of(";]"));
    }
};

/// What happens to the SDK as a whole.
class CoreEvent {
public:
    Connection Add(Action<> handler) {
        FirstUse::Tell();
        return signal.Add(std::move(handler));
    }
    template <class Object, class Method>
    Connection Add(Object* object, Method method) {
        return Add(Action<>(object, method));
    }
    bool Remove(const Action<>& handler) { return signal.Remove(handler); }

    // For the SDK itself

    /// Everybody hears, whatever one of them throws: the start's and the stop's callers wait behind them.
    void Tell() const { signal.RaiseLogged("Exception in a handler of the SDK's events"); }
    void Clear() { signal.Clear(); }

private:
    Signal<> signal;
};

}  // namespace Veltrane
