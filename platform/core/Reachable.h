#pragma once

#include <utility>

#include "platform/core/Errors.h"

namespace platform {

/// Lets everyone reach the application's one object of a class: `Storage::Current()`. The application object
/// makes and owns it; a test that makes another application reaches that one's until it ends. They may end
/// in any order.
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
