#pragma once

#include <utility>

#include "platform/core/Errors.h"

namespace platform {

/// Lets everyone reach the application's one object of a class: `Storage::Current()`. The application object
/// makes and owns it; a test that makes another application reaches that one's until it ends.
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
    ~Reachable() { current = before; }

private:
    static inline Reachable* current = nullptr;
    Reachable* before;
};

}  // namespace platform
