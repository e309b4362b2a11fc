#pragma once

#include <atomic>
#include <memory>
#include <source_location>
#include <string_view>

#include "platform/core/Signal.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane {

/// Starts the SDK on the first access to a member of Core. All members call StartOnce() on each access.
class FirstUse {
public:
    static void StartOnce() {
        if (!hasBegun) Begin();
    }
    static void Forget() { hasBegun = false; }  ///< the next access starts the SDK again

private:
    static void Begin();
    static inline std::atomic<bool> hasBegun = false;
};

/// Holds the running service of one interface type. Each slot adds itself to a global list, in which
/// CoreInitializer finds it by the type's C++ name. So a module that adds a service only has to declare a
/// slot beside its interface:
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
    std::string_view CppTypeName() const { return cppTypeName; }  ///< like "Veltrane::Audio::IAudioService"

    /// `value` must point to an object of the slot's type, or be null.
    void Set(std::shared_ptr<void> value) { service = std::move(value); }

protected:
    explicit ServiceSlotBase(std::string_view cppTypeName)
        : service(), next(first), cppTypeName(cppTypeName) {
        first = this;
    }
    /// Doesn't destroy the service: at the end of the process, the objects that it needs are already gone.
    ~ServiceSlotBase() {}

    void* Find() const {
        FirstUse::StartOnce();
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

/// Can be used like a pointer to the service. It is null while there is no service. T may be an incomplete
/// type.
template <class T>
class ServiceSlot : public ServiceSlotBase {
public:
    ServiceSlot() : ServiceSlotBase(OwnTypeName()) {}

    T* Get() const { return static_cast<T*>(Find()); }
    operator T*() const { return Get(); }
    T* operator->() const { return Get(); }

private:
    /// The name of T, cut out of this function's own name: "… [with T = Veltrane::Audio::IAudioService]".
    static constexpr std::string_view OwnTypeName() {
        std::string_view function = std::source_location::current().function_name();
        constexpr std::string_view mark = "T = ";
        function.remove_prefix(function.find(mark) + mark.size());
        return function.substr(0, function.find_first_of(";]"));
    }
};

/// An event of the SDK as a whole, for example Core::InitializationSucceeded. Any thread may add and remove
/// handlers.
class CoreEvent {
public:
    Connection Add(Action<> handler) {
        FirstUse::StartOnce();
        return signal.Add(std::move(handler));
    }
    template <class Object, class Method>
    Connection Add(Object* object, Method method) {
        return Add(Action<>(object, method));
    }
    bool Remove(const Action<>& handler) { return signal.Remove(handler); }

    // Only for use by the SDK itself

    /// Calls all handlers. Exceptions are only logged, so that the start or stop of the SDK continues.
    void Raise() const { signal.RaiseLogged("Exception in a handler of the SDK's events"); }
    void Clear() { signal.Clear(); }

private:
    Signal<> signal;
};

}  // namespace Veltrane
