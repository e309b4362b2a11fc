#pragma once

#include "sdk/ui/FocusableWindow.h"

namespace Veltrane::UI {

/// A window that locks all other visible windows, from the start of its show to the end of its hide. Only HUD
/// windows in the layer OverModal still take input.
class ModalWindow : public FocusableWindow {
public:
    int HierarchyPower() const override { return 4; }
    int RenderLayer() const override { return 4; }
    using FocusableWindow::Enable;
    void Enable(const EnableArgs& args) override;

protected:
    void ExecuteShow(const ShowArgs& args) override;
    void HideSuccessful(const HideArgs& args) override;
    bool IsLocked() const override;

private:
    friend class Hierarchy;
    bool holdsLock = false;
};

}  // namespace Veltrane::UI
