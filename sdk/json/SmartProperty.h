#pragma once

#include <atomic>
#include <cmath>
#include <memory>
#include <string>
#include <type_traits>

#include "platform/core/Signal.h"
#include "platform/core/Text.h"
#include "platform/core/TypeOf.h"
#include "platform/core/Value.h"
#include "sdk/json/ContentContainer.h"
#include "sdk/json/DateTimeText.h"
#include "sdk/json/ValueText.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane {

/// Access to a SmartProperty without knowing the type of its value.
class ISmartProperty {
public:
    static void Describe(TypeBuilder<ISmartProperty>& type) {
        type.FormerlyKnownAs("Veltrane.Data.ISmartProperty");
    }

    virtual ~ISmartProperty() = default;
    virtual platform::Value UntypedValue() const = 0;
    virtual void SetUntypedValue(const platform::Value& value) = 0;  ///< throws InvalidCast for another type
    virtual Signal<ISmartProperty&>& UntypedValueChanged() = 0;
    virtual std::string ToString() const = 0;
};

/// Read-only access to a SmartProperty.
template <class T>
class IReadonlySmartProperty : public IContentUpdateNotifier<T> {
public:
    virtual const T& Value() const = 0;
};

/// A value with signals for its changes. Setting an equal value raises no signal. A change first raises
/// ValueChanged(), then ValueChangedFrom(), then UntypedValueChanged(). The signals are created when they are
/// first used.
template <class T>
class SmartProperty : public ISmartProperty, public IReadonlySmartProperty<T> {
public:
    static void Describe(TypeBuilder<SmartProperty>& type) {
        type.Field("storedValue", &SmartProperty::storedValue)
            // Without an assembly (module name), this matches stored names with any assembly.
            .FormerlyKnownAs("Veltrane.SmartProperty");
    }

    SmartProperty() = default;
    explicit SmartProperty(T value) : storedValue(std::move(value)) {}
    SmartProperty(const SmartProperty&) = delete;
    SmartProperty& operator=(const SmartProperty&) = delete;
    ~SmartProperty() override {
        if (auto lists = listeners.load()) lists->Abandon();
    }

    const T& Value() const final { return storedValue; }
    void SetValue(T value) {
        if (IsSame(storedValue, value)) return;
        auto previous = std::exchange(storedValue, std::move(value));
        SendUpdateEvent(previous);
    }

    Signal<const T&>& ValueChanged() final { return Listeners().changed; }
    /// Arguments: the new and the previous value.
    Signal<const T&, const T&>& ValueChangedFrom() { return Listeners().changedFrom; }
    Signal<ISmartProperty&>& UntypedValueChanged() override { return Listeners().untyped; }

    platform::Value UntypedValue() const override { return platform::Value(storedValue); }
    void SetUntypedValue(const platform::Value& value) override { SetValue(value.As<T>()); }
    std::string ToString() const override;

    /// Sets the value without raising signals. Returns true if it changed; call SendUpdateEvent() afterwards.
    bool Update(T value) {
        if (IsSame(storedValue, value)) return false;
        storedValue = std::move(value);
        return true;
    }
    /// Raises the signals for a change. If a listener changes the value again, all signals for the second
    /// change are raised before the listener continues. The remaining signals for the first change follow
    /// later, with the latest value.
    /// Listeners may destroy the property. Exceptions from listeners are logged.
    void SendUpdateEvent(const T& previous) {
        ValueChange();
        auto lists = listeners.load(std::memory_order_acquire);
        if (!lists) return;
        T value = storedValue;
        typename ListenerLists::Raising raising(*lists);
        constexpr std::string_view error = "Error after a change of a value: ";
        lists->changed.RaiseLogged(error, value);
        if (!lists->isAbandoned) value = storedValue;
        lists->changedFrom.RaiseLogged(error, value, previous);
        lists->untyped.RaiseLogged(error, *this);
    }

protected:
    virtual void ValueChange() {}  ///< called before any signal is raised

    T storedValue{};

private:
    struct ListenerLists {
        Signal<const T&> changed;
        Signal<const T&, const T&> changedFrom;
        Signal<ISmartProperty&> untyped;
        int raisings = 0;
        bool isAbandoned = false;  ///< the property was destroyed; the last Raising deletes the lists

        void Abandon() {
            untyped.Clear();  // this signal would pass the destroyed property to its handlers
            isAbandoned = true;
            if (raisings == 0) delete this;
        }
        /// Keeps the lists alive while signals are raised.
        struct Raising {
            explicit Raising(ListenerLists& lists) : lists(lists) { ++lists.raisings; }
            ~Raising() {
                if (--lists.raisings == 0 && lists.isAbandoned) delete &lists;
            }
            ListenerLists& lists;
        };
    };

    static bool IsSame(const T& a, const T& b) {
        if constexpr (std::is_floating_point_v<T>) {
            if (std::isnan(a) && std::isnan(b)) return true;
        }
        return a == b;
    }

    ListenerLists& Listeners() {
        auto lists = listeners.load(std::memory_order_acquire);
        if (lists) return *lists;
        auto made = new ListenerLists();
        if (listeners.compare_exchange_strong(lists, made)) return *made;
        delete made;
        return *lists;
    }

    std::atomic<ListenerLists*> listeners{nullptr};
};

template <class T>
std::string SmartProperty<T>::ToString() const {
    if constexpr (std::is_same_v<T, NullableString>) {
        return storedValue.value_or("null");
    } else if constexpr (std::is_enum_v<T> || std::is_same_v<T, platform::Value>) {
        return ValueText(storedValue);
    } else if constexpr (std::is_constructible_v<FormatArgument, const T&>) {
        return Format("{0}", storedValue);
    } else if constexpr (std::is_same_v<T, DateTime> || std::is_same_v<T, TimeSpan>) {
        return ToText(storedValue);
    } else {
        return TypeOf<T>().FullName();
    }
}

/// The type of the properties in a PropertyTree.
using TextProperty = SmartProperty<NullableString>;

}  // namespace Veltrane
