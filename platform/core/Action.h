#pragma once

#include <functional>
#include <memory>
#include <type_traits>
#include <typeinfo>
#include <utility>

#include "platform/core/Ref.h"

namespace platform {

/// A callback that can be compared: two actions are equal when they call the same method of the same object,
/// or the same free function. An action made from a lambda equals only its own copies.
///
/// An action that is made with a scene object or component does nothing once that object is destroyed. It
/// still runs while the object is inactive. It doesn't keep the object alive. Objects of other classes must
/// outlive the action.
template <class... Args>
class Action {
public:
    Action() = default;
    Action(std::nullptr_t) {}

    /// `function` is a method of T, or a function that takes the object and Args, or only Args.
    template <class T, class Function>
    Action(T* object, Function function)
        : target(std::make_shared<Bound<T, Function>>(object, std::move(function))) {}

    template <class Function>
        requires(!std::is_same_v<std::remove_cvref_t<Function>, Action> &&
                 !std::is_same_v<std::remove_cvref_t<Function>, std::nullptr_t> &&
                 std::is_invocable_v<std::decay_t<Function>&, Args...>)
    Action(Function&& function) {
        // An empty std::function or a null pointer makes an empty action. Lambdas are never empty.
        using Given = std::remove_cvref_t<Function>;
        if constexpr (std::is_pointer_v<Given> || std::is_member_pointer_v<Given> ||
                      requires { function.operator bool(); }) {
            if (!function) return;
        }
        target = std::make_shared<Closure<std::decay_t<Function>>>(std::forward<Function>(function));
    }

    /// Don't call an empty action. The called function may replace or destroy this action.
    void operator()(Args... args) const {
        auto running = target;
        running->Call(std::forward<Args>(args)...);
    }
    explicit operator bool() const { return target != nullptr; }
    /// True when the object that the action was made with is destroyed, so that the action never runs again.
    bool IsInert() const { return target && target->IsInert(); }

    friend bool operator==(const Action& a, const Action& b) {
        if (a.target == b.target) return true;
        return a.target && b.target && a.target->Equals(*b.target);
    }

private:
    struct Target {
        virtual ~Target() = default;
        virtual void Call(Args... args) = 0;
        virtual bool Equals(const Target&) const { return false; }
        virtual bool IsInert() const { return false; }
    };

    template <class T, class Function>
    struct Bound final : Target {
        using Pointer = std::conditional_t<std::is_base_of_v<Object, T>, WeakRef<T>, T*>;

        Bound(T* object, Function function) : object(object), living(object), function(std::move(function)) {}
        void Call(Args... args) override {
            if (!living) return;
            if constexpr (std::is_invocable_v<Function&, T&, Args...>) {
                std::invoke(function, *object, std::forward<Args>(args)...);
            } else {
                function(std::forward<Args>(args)...);
            }
        }
        bool Equals(const Target& other) const override {
            if constexpr (std::is_member_function_pointer_v<Function>) {
                if (typeid(other) != typeid(Bound)) return false;
                auto& bound = static_cast<const Bound&>(other);
                return bound.object == object && bound.function == function;
            } else {
                return false;
            }
        }
        bool IsInert() const override { return !living; }

        T* object;
        Pointer living;
        Function function;
    };

    template <class Function>
    struct Closure final : Target {
        explicit Closure(Function function) : function(std::move(function)) {}
        void Call(Args... args) override { std::invoke(function, std::forward<Args>(args)...); }
        bool Equals(const Target& other) const override {
            if constexpr (std::is_pointer_v<Function>) {
                return typeid(other) == typeid(Closure) &&
                       static_cast<const Closure&>(other).function == function;
            } else {
                return false;
            }
        }
        Function function;
    };

    std::shared_ptr<Target> target;
};

}  // namespace platform
