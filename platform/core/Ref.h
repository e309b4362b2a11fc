#pragma once

#include <atomic>
#include <cassert>
#include <cstddef>
#include <cstdint>
#include <type_traits>
#include <utility>

namespace platform {

/// Tells those who hold no memory of an object whether it is still there.
struct Lifeline {
    std::atomic<int32_t> holders{1};
    std::atomic<bool> isCut{false};

    void LetGo() {
        if (holders.fetch_sub(1, std::memory_order_acq_rel) == 1) delete this;
    }
};

/// What the running program can destroy while others still refer to it: scene objects, components.
/// Its memory lives as long as somebody holds a Ref; from its destruction on every Ref reads as none. Its
/// constructor must make no Ref to it: that would be the first and the last one.
class Object {
public:
    Object() = default;
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;
    virtual ~Object() { CutLifeline(); }

    bool IsDestroyed() const { return destroyed.load(std::memory_order_relaxed); }

    void Hold() const { holders.fetch_add(1, std::memory_order_relaxed); }
    void LetGo() const {
        if (holders.fetch_sub(1, std::memory_order_acq_rel) == 1) delete this;
    }

protected:
    void MarkDestroyed() {
        destroyed.store(true, std::memory_order_relaxed);
        CutLifeline();
    }

private:
    template <class T>
    friend class WeakRef;

    Lifeline& HeldLifeline() const {
        if (!lifeline) lifeline = new Lifeline;
        lifeline->holders.fetch_add(1, std::memory_order_relaxed);
        return *lifeline;
    }
    void CutLifeline() {
        if (!lifeline) return;
        lifeline->isCut.store(true, std::memory_order_relaxed);
        std::exchange(lifeline, nullptr)->LetGo();
    }

    mutable std::atomic<int32_t> holders{0};
    std::atomic<bool> destroyed{false};
    mutable Lifeline* lifeline = nullptr;  ///< made for the first WeakRef
};

template <class T>
class WeakRef;

/// Refers to a scene object or component, as its class or as an interface that it implements.
/// True while the target exists. `Held()` still reaches the plain fields of a destroyed one.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* target) : target(target), holder(ObjectOf(target)) {
        if (holder) holder->Hold();
    }
    Ref(const Ref& other) : target(other.target), holder(other.holder) {
        if (holder) holder->Hold();
    }
    Ref(Ref&& other) noexcept
        : target(std::exchange(other.target, nullptr)), holder(std::exchange(other.holder, nullptr)) {}
    template <class U>
        requires(std::is_convertible_v<U*, T*> && !std::is_same_v<U, T>)
    Ref(const Ref<U>& other) : Ref(static_cast<T*>(other.Held())) {}
    ~Ref() {
        if (holder) holder->LetGo();
    }
    Ref& operator=(Ref other) noexcept {
        std::swap(target, other.target);
        std::swap(holder, other.holder);
        return *this;
    }

    explicit operator bool() const { return holder && !holder->IsDestroyed(); }
    T* Get() const { return *this ? target : nullptr; }
    T* Held() const { return target; }
    Object* GetObject() const { return *this ? const_cast<Object*>(holder) : nullptr; }  ///< whatever T is
    T* operator->() const { return target; }
    T& operator*() const { return *target; }
    operator T*() const { return Get(); }

private:
    friend class WeakRef<T>;

    static const Object* ObjectOf(T* target) {
        if constexpr (std::is_convertible_v<T*, const Object*>) {
            return target;
        } else {
            return dynamic_cast<const Object*>(target);
        }
    }

    T* target = nullptr;
    const Object* holder = nullptr;
};

/// Refers to a scene object or component as Ref does, but keeps no memory. This is what a component remembers
/// others by while it runs: those who know each other need no farewell. Made on the main thread only.
template <class T>
class WeakRef {
public:
    WeakRef() = default;
    WeakRef(std::nullptr_t) {}
    WeakRef(T* other) {
        auto object = Ref<T>::ObjectOf(other);
        if (!object || object->IsDestroyed()) return;
        target = other;
        lifeline = &object->HeldLifeline();
    }
    WeakRef(const WeakRef& other) : target(other.target), lifeline(other.lifeline) {
        if (lifeline) lifeline->holders.fetch_add(1, std::memory_order_relaxed);
    }
    WeakRef(WeakRef&& other) noexcept
        : target(std::exchange(other.target, nullptr)), lifeline(std::exchange(other.lifeline, nullptr)) {}
    template <class U>
        requires std::is_convertible_v<U*, T*>
    WeakRef(const Ref<U>& other) : WeakRef(static_cast<T*>(other.Get())) {}
    ~WeakRef() {
        if (lifeline) lifeline->LetGo();
    }
    WeakRef& operator=(WeakRef other) noexcept {
        std::swap(target, other.target);
        std::swap(lifeline, other.lifeline);
        return *this;
    }

    explicit operator bool() const { return lifeline && !lifeline->isCut.load(std::memory_order_relaxed); }
    T* Get() const { return *this ? target : nullptr; }
    T* operator->() const {
        assert(*this);
        return target;
    }
    T& operator*() const { return *operator->(); }
    operator T*() const { return Get(); }

private:
    T* target = nullptr;
    Lifeline* lifeline = nullptr;
};

/// A pointer that may lead to a destroyed object, read as none when it does.
template <class T>
T* Living(T* object) {
    return object && !object->IsDestroyed() ? object : nullptr;
}

}  // namespace platform
