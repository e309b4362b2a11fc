#pragma once

#include <cstdint>

#include "platform/core/Signal.h"
#include "sdk/log/Namespaces.h"

namespace Veltrane {

/// Counts who needs something to stay locked. Main thread only: it is no thread lock.
class Semaphore {
public:
    void Raise();    ///< the first holder locks it
    void Release();  ///< the last one unlocks it; without a holder it is a programming error

    int32_t Value() const { return value; }
    bool IsLocked() const { return value != 0; }
    bool IsUnlocked() const { return value == 0; }

    Signal<> Locked;
    Signal<> Unlocked;

private:
    int32_t value = 0;
};

}  // namespace Veltrane
