#pragma once

#include "sdk/ui/Hierarchy.h"
#include "sdk/ui/WindowCanvas.h"

namespace Veltrane::UI {

/// The Hierarchy that keeps all windows on one canvas. The order of the canvas's children is the render
/// order.
class TransformHierarchy : public Hierarchy {
public:
    TransformHierarchy(IWindowsPools& pools, SceneObject& root, UIConfigNode& config, WindowEvents& events);

    void AssignWindow(Window& window) override;
    void WindowWasHidden(Window& window) override;

protected:
    void SortWindow(Window& window, int index) override;
    void FitCanvases() override;

private:
    WindowCanvas rootCanvas;
};

}  // namespace Veltrane::UI
