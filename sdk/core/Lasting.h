#pragma once

#include <memory>
#include <utility>

namespace Veltrane {

/// Base of Lasting, so that Core::Reset() can destroy all such objects.
class LastingState {
public:
    LastingState(const LastingState&) = delete;
    LastingState& operator=(const LastingState&) = delete;

    static void ForgetAll() {
        for (auto state = first; state; state = state->next) state->Forget();
    }

protected:
    LastingState() : next(std::exchange(first, this)) {}
    virtual void Forget() = 0;

private:
    static inline LastingState* first = nullptr;
    LastingState* next;
};

/// An object that survives stops and restarts of the SDK. Services use it for what they must remember, for
/// example the connection to a vendor's library, which can't be stopped:
///
///     inline Lasting<AndroidFirebase> bridge;
///
/// The object is created on first access and destroyed by Core::Reset(). Main thread only. Code that keeps a
/// pointer to the object must use a std::weak_ptr.
template <class T>
class Lasting : public LastingState {
public:
    const std::shared_ptr<T>& Get() {
        if (!object) object = new std::shared_ptr<T>(std::make_shared<T>());
        return *object;
    }
    T& operator*() { return *Get(); }
    T* operator->() { return Get().get(); }

private:
    void Forget() override { delete std::exchange(object, nullptr); }

    /// A plain pointer, because the object must not be destroyed at the end of the process: what it uses is
    /// already gone then.
    std::shared_ptr<T>* object = nullptr;
};

}  // namespace Veltrane
