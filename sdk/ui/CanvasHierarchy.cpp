/*
 * Spreads the visible windows, in render order, over a list of canvases taken from one pool per
 * configuration. SortWindow puts a window on a canvas of its own configuration and splits a
 * foreign canvas that lies across its index; Park takes the window off again. Both end in
 * SortCanvases, which orders the list, merges neighbours with the same key and numbers the rest.
 * Positions are computed anew from VisibleWindows(), so that list must be up to date before a
 * sort.
 */
#include "sdk/ui/CanvasHierarchy.h"

#include <algorithm>

#include "platform/canvas/Raycaster.h"
#include "platform/scene/World.h"
#include "sdk/log/Log.h"

namespace Veltrane::UI {
namespace {

const std::string MainCanvasKey = "main";
constexpr int UnusedOrder = -1;
constexpr uint32_t CanvasesAtStart = 3;  // how many are created in advance for each canvas configuration

}  // namespace

class CanvasHierarchy::CanvasObjectPool : public BaseObjectPool<std::shared_ptr<WindowCanvas>> {
public:
    CanvasObjectPool(SceneObject& parent, const CanvasConfiguration& configuration,
                     const UIConfigNode& config)
        : parent(parent), configuration(configuration), config(config) {}

protected:
    std::shared_ptr<WindowCanvas> CreateElement() override {
        auto canvas = std::make_shared<WindowCanvas>(parent, configuration, config);
        canvas->Canvas().SetOrder(UnusedOrder);
        if (canvas->IsShrank()) canvas->Object().SetName(canvas->Object().Name() + " (Shrank)");
        return canvas;
    }
    void DestroyElement(const std::shared_ptr<WindowCanvas>& canvas) override { canvas->Object().Destroy(); }
    void OnObjectReturned(const std::shared_ptr<WindowCanvas>& canvas) override {
        canvas->Canvas().SetOrder(UnusedOrder);
    }

private:
    SceneObject& parent;
    CanvasConfiguration configuration;
    const UIConfigNode& config;
};

CanvasHierarchy::CanvasHierarchy(IWindowsPools& pools, SceneObject& root, UIConfigNode& config,
                                 WindowEvents& events)
    : Hierarchy(pools, config, events), root(root) {
    // The main canvas comes first: an alternative with the same name is then rejected as a
    // duplicate, and CanvasKeyOf() has a key to fall back on.
    AddConfiguration(MainCanvasKey, config.mainCanvas);
    for (auto& configuration : config.alternativeCanvases)
        AddConfiguration(configuration.name, configuration);
    SetShrankToSafeArea((*parkedCanvases.Find(MainCanvasKey))->IsShrank());
}

CanvasHierarchy::~CanvasHierarchy() = default;

void CanvasHierarchy::AddConfiguration(const std::string& key, const CanvasConfiguration& configuration) {
    if (canvasPools.Contains(key)) {
        Log::ErrorFormat("There is a duplicate Canvas under '{0}' name in the Config Node.", key);
        return;
    }
    auto pool = std::make_shared<CanvasObjectPool>(root, configuration, Config());
    canvasPools.Add(key, pool);
    pool->Populate(CanvasesAtStart);

    // Taken from the pool and never released, so it isn't in `canvases` and SortCanvases() doesn't
    // renumber it.
    auto parked = pool->Get();
    parked->Object().SetName(Format("Canvas - {0}(inactive)", key));
    if (auto raycaster = parked->Object().Find<Raycaster>()) raycaster->Destroy();
    if (Config().disableInactiveCanvas) parked->Object().SetActive(false);
    parkedCanvases.Add(key, parked);
}

void CanvasHierarchy::FitCanvases() {
    for (auto [key, parked] : parkedCanvases) parked->Fit();
    for (auto [key, pool] : canvasPools) pool->ForEach([](auto& canvas) { canvas->Fit(); });
    SetShrankToSafeArea((*parkedCanvases.Find(MainCanvasKey))->IsShrank());
}

// Returns only keys that are in both maps, which is why callers use the result of Find()
// unchecked.
std::string CanvasHierarchy::CanvasKeyOf(const Window& window) const {
    if (window.alternativeCanvas.empty()) return MainCanvasKey;
    if (canvasPools.Contains(window.alternativeCanvas)) return window.alternativeCanvas;
    Log::WarningFormat("The canvas {0} can't be found. Make sure it is defined in config.",
                       window.alternativeCanvas);
    return MainCanvasKey;
}

void CanvasHierarchy::Park(Window& window) {
    auto& parked = *parkedCanvases.Find(CanvasKeyOf(window));
    if (!window.useWindowPool && !window.Owner().IsEnding())
        window.Owner().SetParent(&parked->WindowsRoot(), false);
    // Runs after SetParent(), because a canvas that loses its last window goes back to the pool
    // and shouldn't take the window's object along.
    RemoveWindowFromCanvas(window);
    SortCanvases();
    window.SetCanvas(&parked->Canvas());
}

void CanvasHierarchy::RemoveWindowInternal(Window& window) { Park(window); }

void CanvasHierarchy::WindowWasHidden(Window& window) {
    // Must come before Park(), whose SortCanvases() computes canvas positions from the visible
    // windows.
    RemoveVisibleWindow(window);
    Park(window);
    Hierarchy::WindowWasHidden(window);
}

// Sorting windows onto canvases

int CanvasHierarchy::FirstIndex(const SortedCanvas& sorted) const {
    if (sorted.windows.empty()) return 0;
    auto& visible = VisibleWindows();
    auto found = std::find(visible.begin(), visible.end(), sorted.windows.front());
    return found == visible.end() ? -1 : static_cast<int>(found - visible.begin());
}

int CanvasHierarchy::LastIndex(const SortedCanvas& sorted) const {
    // Relies on the windows of a canvas being neighbours in the visible list: three windows from
    // index 2 end at 4.
    return FirstIndex(sorted) + std::max(static_cast<int>(sorted.windows.size()) - 1, 0);
}

void CanvasHierarchy::SortWindow(Window& window, int index) {
    auto key = CanvasKeyOf(window);
    RemoveWindowFromCanvas(window);
    for (auto& sorted : canvases) {
        auto first = FirstIndex(sorted), last = LastIndex(sorted);
        // The + 1 lets a window join at the end of a canvas. With windows at 0 and 1, index 2
        // still fits, but index 3 doesn't.
        if (sorted.key == key && first <= index && index <= last + 1) {
            MoveWindowToCanvas(window, sorted, index);
            SortCanvases();
            return;
        }
        if (sorted.key != key && first <= index && index <= last) {
            if (index > first) SplitCanvas(sorted, index);
            break;
        }
    }
    MoveWindowToCanvas(window, CreateCanvas(key), index);
    SortCanvases();
}

void CanvasHierarchy::SplitCanvas(SortedCanvas& sorted, int index) {
    // A canvas that starts at 4 and is split at 5 keeps one window. The others move to the new
    // canvas, with indices after that of the inserted window.
    auto keep = static_cast<size_t>(index - FirstIndex(sorted));
    auto& second = CreateCanvas(sorted.key);
    while (sorted.windows.size() > keep) {
        auto& window = *sorted.windows[keep];
        sorted.windows.erase(sorted.windows.begin() + static_cast<ptrdiff_t>(keep));
        MoveWindowToCanvas(window, second, ++index);
    }
}

CanvasHierarchy::SortedCanvas& CanvasHierarchy::CreateCanvas(const std::string& key) {
    return canvases.emplace_back(SortedCanvas{(*canvasPools.Find(key))->Get(), key, {}});
}

void CanvasHierarchy::MoveWindowToCanvas(Window& window, SortedCanvas& target, int index) {
    if (!window.Owner().IsEnding()) window.Owner().SetParent(&target.canvas->WindowsRoot(), false);
    // Turns the index in the visible list into a place on the canvas: index 6 on a canvas that
    // starts at 4 gives place 2. The caller must already have taken the window off its old canvas.
    auto wanted = target.windows.empty() ? 0 : index - FirstIndex(target);
    auto place = std::clamp(wanted, 0, static_cast<int>(target.windows.size()));
    target.windows.insert(target.windows.begin() + place, &window);
    PlaceAbove(place > 0 ? target.windows[static_cast<size_t>(place) - 1] : nullptr, window);
    window.SetCanvas(&target.canvas->Canvas());
}

void CanvasHierarchy::RemoveWindowFromCanvas(Window& window) {
    for (auto sorted = canvases.begin(); sorted != canvases.end(); ++sorted) {
        if (std::erase(sorted->windows, &window) == 0) continue;
        // FirstIndex() would report 0 for an empty canvas, so it is released at once. The erase
        // invalidates the iterator, hence the return right after it.
        if (sorted->windows.empty()) {
            (*canvasPools.Find(sorted->key))->Release(sorted->canvas);
            canvases.erase(sorted);
        }
        return;
    }
}

void CanvasHierarchy::SortCanvases() {
    // Sorting has to precede merging, which compares only neighbours. Numbering comes last, so
    // merged canvases leave no gaps.
    canvases.sort([&](auto& a, auto& b) { return FirstIndex(a) < FirstIndex(b); });
    MergeCanvases();
    int place = 0;
    for (auto& sorted : canvases) {
        sorted.canvas->Canvas().SetOrder(place * Config().orderInLayerRelativeDistance);
        // Sibling places start at 1, but orders start at 0: with a distance of 10, the third
        // canvas gets order 20 and place 3.
        sorted.canvas->Object().SetPlaceAmongSiblings(++place);
    }
}

void CanvasHierarchy::MergeCanvases() {
    for (auto sorted = canvases.begin(); sorted != canvases.end(); ++sorted) {
        // `next` is fetched again after each erase, which invalidates it. A run of equal keys thus
        // collapses into one canvas.
        for (auto next = std::next(sorted); next != canvases.end() && next->key == sorted->key;
             next = std::next(sorted)) {
            // MoveWindowToCanvas() doesn't remove a window from its source, so the list is taken
            // out first. LastIndex() grows with each move, which keeps the windows in order.
            for (auto window : std::exchange(next->windows, {})) {
                MoveWindowToCanvas(*window, *sorted, LastIndex(*sorted) + 1);
            }
            (*canvasPools.Find(next->key))->Release(next->canvas);
            canvases.erase(next);
        }
    }
}

}  // namespace Veltrane::UI
