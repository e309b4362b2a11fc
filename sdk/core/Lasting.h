#pragma once

#include <memory>
#include <utility>

namespace Veltrane {

/// Something that outlives stops and starts of the SDK, and ends with Core::Reset().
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

/// What a service has to know of the time before its last start, mostly of a vendor's kit that never stops:
///
///     inline Lasting<AndroidFirebase> bridge;
///
/// Made when somebody first asks for it; main thread only. Others hold a std::weak_ptr.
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

    std::shared_ptr<T>* object = nullptr;  ///< not destroyed by the end of the process: all else is gone then
};

}  // namespace Veltrane
