#pragma once

namespace Veltrane::UI {

/// Implemented by windows that handle the device's back button themselves. A window gets the request while it
/// is focused, or if it is a HudWindow above the focused one.
class IBackRequestHandler {
public:
    virtual ~IBackRequestHandler() = default;
    virtual void ProcessBackRequest() = 0;
};

/// The part of the window service that Core::RequestBack() uses.
class IFocusedWindows {
public:
    virtual ~IFocusedWindows() = default;
    /// The window that gets the next back request. Null if neither the focused window nor a HudWindow above
    /// it is an IBackRequestHandler.
    virtual IBackRequestHandler* FocusedBackRequestHandler() const = 0;
    virtual void HideFocusedWindow() = 0;
};

}  // namespace Veltrane::UI
