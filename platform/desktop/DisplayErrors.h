#pragma once

namespace platform {

/// While an object of this class exists, errors of the X server are ignored; otherwise they end the program.
/// Needed because SDL causes such errors when it opens a window without an OpenGL driver. Only one object may
/// exist at a time.
class DisplayErrors {
public:
    DisplayErrors();
    ~DisplayErrors();
    DisplayErrors(const DisplayErrors&) = delete;
    DisplayErrors& operator=(const DisplayErrors&) = delete;
};

}  // namespace platform
