/*
 * Keeps the order of the canvas's children in step with VisibleWindows(), and tells the base class
 * whether the canvas is shrunk.
 */
#include "sdk/ui/TransformHierarchy.h"

namespace Veltrane::UI {

TransformHierarchy::TransformHierarchy(IWindowsPools& pools, SceneObject& root, UIConfigNode& config,
                                       WindowEvents& events)
    : Hierarchy(pools, config, events), rootCanvas(root, config.mainCanvas, config) {
    // The base class is constructed before rootCanvas, so it can't get this value earlier.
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
    // Index 0 has no window below it, hence null.
    PlaceAbove(index > 0 ? VisibleWindows()[static_cast<size_t>(index) - 1] : nullptr, window);
}

void TransformHierarchy::WindowWasHidden(Window& window) {
    // Must come before size() is read: of three visible windows two remain, so the hidden one gets
    // place 2, after 0 and 1.
    RemoveVisibleWindow(window);
    if (!window.Owner().IsEnding())
        window.Owner().SetPlaceAmongSiblings(static_cast<int>(VisibleWindows().size()));
    Hierarchy::WindowWasHidden(window);
}

}  // namespace Veltrane::UI
