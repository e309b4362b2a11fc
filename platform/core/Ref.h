#pragma once

#include <atomic>
#include <cassert>
#include <cstddef>
#include <cstdint>
#include <type_traits>
#include <utility>

namespace platform {

/// Shared by an object and all WeakRefs to it. It tells the WeakRefs whether the object still exists, even
/// after the object's memory is freed.
struct Lifeline {
    std::atomic<int32_t> holders{1};
    std::atomic<bool> isCut{false};

    void LetGo() {
        if (holders.fetch_sub(1, std::memory_order_acq_rel) == 1) delete this;
    }
};

/// Base class of scene objects and components. They can be destroyed while there are still references to
/// them: from then on every Ref and WeakRef reads as null. The memory is freed with the last Ref. A
/// constructor must not create a Ref to its own object, because the end of that Ref would delete the object.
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
    mutable Lifeline* lifeline = nullptr;  ///< created with the first WeakRef
};

template <class T>
class WeakRef;

/// A reference to a scene object or component. T is its class or an interface that it implements. It reads as
/// null when the target is destroyed, but keeps the target's memory. Held() returns a destroyed target, too:
/// its plain fields can still be read.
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
    /// Like Get(), but works for every T, even an interface that doesn't derive from Object.
    Object* GetObject() const { return *this ? const_cast<Object*>(holder) : nullptr; }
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

/// A reference like Ref that doesn't keep the target's memory. Components use it for members that refer to
/// other objects: two objects that refer to each other by WeakRef are still freed. Create it on the main
/// thread only.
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

/// Returns the object, or null if it is destroyed. Its memory must still be kept by a Ref.
template <class T>
T* Living(T* object) {
    return object && !object->IsDestroyed() ? object : nullptr;
}

}  // namespace platform
