#pragma once

namespace Veltrane::UI {

/// A window that decides itself what the device's back button does while it is focused, or lies over the
/// focused one.
class IBackRequestHandler {
public:
    virtual ~IBackRequestHandler() = default;
    virtual void ProcessBackRequest() = 0;
};

/// What the facade asks of the window manager for the back button.
class IFocusedWindows {
public:
    virtual ~IFocusedWindows() = default;
    virtual IBackRequestHandler* FocusedBackRequestHandler()
        const = 0;  ///< none when the window doesn't decide
    virtual void HideFocusedWindow() = 0;
};

}  // namespace Veltrane::UI
