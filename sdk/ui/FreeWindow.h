#pragma once

#include "sdk/ui/FocusableWindow.h"

namespace Veltrane::UI {

/// Focusable but outside the history; gives the focus back as soon as it begins to hide.
class FreeWindow : public FocusableWindow {
public:
    using FocusableWindow::Hide;
    void Hide(const HideArgs& args) override {
        args->UnfocusAtStart = true;
        FocusableWindow::Hide(args);
    }
};

}  // namespace Veltrane::UI
