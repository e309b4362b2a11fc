#pragma once

#include "sdk/ui/FocusableWindow.h"

namespace Veltrane::UI {

/// A focusable window that isn't part of the back history. It loses the focus as soon as it begins to hide.
class FreeWindow : public FocusableWindow {
public:
    using FocusableWindow::Hide;
    void Hide(const HideArgs& args) override {
        args->UnfocusAtStart = true;
        FocusableWindow::Hide(args);
    }
};

}  // namespace Veltrane::UI
