#pragma once

#include <utility>

#include "game/base/Namespaces.h"
#include "platform/core/Signal.h"

namespace Game {

/// Base of static variables that keep their value when another scene is loaded, but not after a restart
/// of the program. A test that creates several applications, one after the other, calls ResetAll()
/// between them.
class StaticState {
public:
    StaticState(const StaticState&) = delete;
    StaticState& operator=(const StaticState&) = delete;

    static void ResetAll() {
        for (auto state = first; state; state = state->next) state->Reset();
    }

protected:
    StaticState() : next(std::exchange(first, this)) {}
    virtual void Reset() = 0;

private:
    static inline StaticState* first = nullptr;
    StaticState* next;
};

/// A static variable that can be used like a plain T:
///
///     static inline Static<bool> IsGamePaused{false};
template <class T>
class Static : public StaticState {
public:
    Static(T value = {}) : initial(value), value(std::move(value)) {}
    Static& operator=(T given) {
        value = std::move(given);
        return *this;
    }
    operator const T&() const { return value; }
    T& operator*() { return value; }
    T* operator->() { return &value; }

private:
    void Reset() override { value = initial; }
    const T initial;
    T value;
};

/// A static event. Components must add their handlers by Add(this, …), which removes them when the
/// component is destroyed. See Signal.
template <class... Args>
class StaticEvent : public StaticState, public Signal<Args...> {
private:
    void Reset() override { Signal<Args...>::Clear(); }
};

}  // namespace Game
