#include "sdk/ui/TransformHierarchy.h"

namespace Veltrane::UI {

TransformHierarchy::TransformHierarchy(IWindowsPools& pools, SceneObject& root, UIConfigNode& config)
    : Hierarchy(pools, config), rootCanvas(root, config.mainCanvas, config) {
    SetShrankToSafeArea(rootCanvas.IsShrank());
}

void TransformHierarchy::FitCanvases() {
    rootCanvas.Fit();
    SetShrankToSafeArea(rootCanvas.IsShrank());
}

void TransformHierarchy::AssignWindow(Window& window) {
    window.Owner().SetParent(&rootCanvas.WindowsRoot(), false);
    window.SetCanvas(&rootCanvas.Canvas());
}

void TransformHierarchy::SortWindow(Window& window, int index) {
    window.Owner().SetPlaceAmongSiblings(index);
}

void TransformHierarchy::WindowWasHidden(Window& window) {
    RemoveVisibleWindow(window);
    if (!window.IsDestroyed())
        window.Owner().SetPlaceAmongSiblings(static_cast<int>(VisibleWindows().size()));
    Hierarchy::WindowWasHidden(window);
}

}  // namespace Veltrane::UI
