#pragma once

#include <utility>

#include "platform/core/Errors.h"

namespace platform {

/// Base of classes with one object per application, which any code gets by `Current()`, for example
/// `Storage::Current()`. Most of these objects are created and owned by App. If there are several,
/// `Current()` returns the newest, as in a test that creates a second App. They may be destroyed in any
/// order.
template <class T>
class Reachable {
public:
    static T& Current() {
        if (!current) throw NotSupportedError("There is no application object.");
        return *static_cast<T*>(current);
    }
    static bool Exists() { return current != nullptr; }

    Reachable(const Reachable&) = delete;
    Reachable& operator=(const Reachable&) = delete;

protected:
    Reachable() : before(std::exchange(current, this)) {}
    ~Reachable() {
        auto place = &current;
        while (*place != this) place = &(*place)->before;
        *place = before;
    }

private:
    static inline Reachable* current = nullptr;
    Reachable* before;
};

}  // namespace platform
