#pragma once

#include <cstdint>

#include "platform/core/Signal.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane {

/// Something that is locked as long as Raise() was called more often than Release(). Main thread only: it
/// doesn't synchronize threads.
class Semaphore {
public:
    void Raise();  ///< the first call locks the semaphore
    /// Unlocks the semaphore when it was called as often as Raise(). Calling it while the semaphore isn't
    /// locked is an error.
    void Release();

    int32_t Value() const { return value; }
    bool IsLocked() const { return value != 0; }
    bool IsUnlocked() const { return value == 0; }

    Signal<> Locked;
    Signal<> Unlocked;

private:
    int32_t value = 0;
};

}  // namespace Veltrane
