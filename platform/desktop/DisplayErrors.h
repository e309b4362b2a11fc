#pragma once

namespace platform {

/// While one exists, what the X server refuses doesn't end the program: without a driver for OpenGL it
/// refuses already what SDL tries on the way to a window. There is one at a time.
class DisplayErrors {
public:
    DisplayErrors();
    ~DisplayErrors();
    DisplayErrors(const DisplayErrors&) = delete;
    DisplayErrors& operator=(const DisplayErrors&) = delete;
};

}  // namespace platform
