#pragma once

#include <utility>

#include "game/base/Namespaces.h"
#include "platform/core/Signal.h"

namespace Game {

/// What outlives scenes, but not the application: reloading a mission keeps it, a restart begins anew. A test
/// that makes an application after another says so with ResetAll().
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

/// A static field that reads and is set like its value:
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

/// An event of a class. Whoever listens as an object of a scene does so with Add(this, ...): see Signal.
template <class... Args>
class StaticEvent : public StaticState, public Signal<Args...> {
private:
    void Reset() override { Signal<Args...>::Clear(); }
};

}  // namespace Game
