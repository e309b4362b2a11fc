#pragma once

#include <atomic>
#include <cstddef>
#include <cstdint>
#include <type_traits>
#include <utility>

namespace platform {

/// What the running program can destroy while others still refer to it: scene objects, components.
/// Its memory lives as long as somebody holds a Ref; from its destruction on every Ref reads as none. Its
/// constructor must make no Ref to it: that would be the first and the last one.
class Object {
public:
    Object() = default;
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;
    virtual ~Object() = default;

    bool IsDestroyed() const { return destroyed.load(std::memory_order_relaxed); }

    void Hold() const { holders.fetch_add(1, std::memory_order_relaxed); }
    void LetGo() const {
        if (holders.fetch_sub(1, std::memory_order_acq_rel) == 1) delete this;
    }

protected:
    void MarkDestroyed() { destroyed.store(true, std::memory_order_relaxed); }

private:
    mutable std::atomic<int32_t> holders{0};
    std::atomic<bool> destroyed{false};
};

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

/// A pointer that may lead to a destroyed object, read as none when it does.
template <class T>
T* Living(T* object) {
    return object && !object->IsDestroyed() ? object : nullptr;
}

}  // namespace platform
