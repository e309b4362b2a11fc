/*
 * Counts raises against releases and signals only when the count leaves zero or returns to it, so
 * nested raises stay silent.
 */
#include "sdk/util/Semaphore.h"

#include <stdexcept>

#include "sdk/json/Exceptions.h"

namespace Veltrane {

void Semaphore::Raise() {
    if (++value == 1) Locked.Raise();
}

void Semaphore::Release() {
    if (value == 0) {
        Exceptions::Throw(std::runtime_error("Semaphore exception: Value is 0 when trying to release"));
        return;
    }
    if (--value == 0) Unlocked.Raise();
}

}  // namespace Veltrane
