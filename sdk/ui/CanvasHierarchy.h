#pragma once

#include <list>
#include <memory>

#include "sdk/ui/Hierarchy.h"
#include "sdk/ui/WindowCanvas.h"
#include "sdk/util/ObjectPools.h"

namespace Veltrane::UI {

/// The Hierarchy for windows with different canvas configurations. Neighbours in render order that have the
/// same configuration share a canvas. Here are four windows and their canvases, with sorting orders:
///
///     windows    A(main)  B(main)  H(hud)  C(main)
///     canvases   [   main 0    ]  [hud 10] [main 20]
///
/// When a window of another configuration is shown between A and B, their canvas is split in two. When it
/// hides, the two are merged again. Hidden windows lie on a "parked" canvas, one for each configuration.
/// Unused canvases are kept in pools.
class CanvasHierarchy : public Hierarchy {
public:
    CanvasHierarchy(IWindowsPools& pools, SceneObject& root, UIConfigNode& config, WindowEvents& events);
    ~CanvasHierarchy() override;

    void AssignWindow(Window& window) override { Park(window); }
    void WindowWasHidden(Window& window) override;

protected:
    void SortWindow(Window& window, int index) override;
    void RemoveWindowInternal(Window& window) override;
    void FitCanvases() override;

private:
    class CanvasObjectPool;
    struct SortedCanvas {
        std::shared_ptr<WindowCanvas> canvas;
        std::string key;
        std::vector<Window*> windows;  ///< all windows on the canvas, in render order
    };

    void AddConfiguration(const std::string& key, const CanvasConfiguration& configuration);
    std::string CanvasKeyOf(const Window& window) const;
    void Park(Window& window);
    /// Index of the canvas's first window in VisibleWindows().
    int FirstIndex(const SortedCanvas& sorted) const;
    int LastIndex(const SortedCanvas& sorted) const;
    SortedCanvas& CreateCanvas(const std::string& key);
    void MoveWindowToCanvas(Window& window, SortedCanvas& target, int index);
    void RemoveWindowFromCanvas(Window& window);
    void SplitCanvas(SortedCanvas& sorted, int index);
    void SortCanvases();
    void MergeCanvases();

    SceneObject& root;
    OrderedMap<std::string, std::shared_ptr<CanvasObjectPool>> canvasPools;
    OrderedMap<std::string, std::shared_ptr<WindowCanvas>> parkedCanvases;
    std::list<SortedCanvas> canvases;  ///< the canvases in use, in render order
};

}  // namespace Veltrane::UI
