#include "platform/canvas/Canvases.h"

#include <algorithm>

#include "platform/canvas/Canvas.h"

// How a change of a graphic reaches the screen:
//
//     The graphic's setter sets a flag in the CanvasChanges that it shares with its canvas:
//     `look`, `places` or `parts`.
//              │
//     Canvases::Draw() reads the flags of each canvas:
//              ├─> `parts` is set:     Canvas::CollectParts() searches the objects below the canvas again
//              ├─> any flag is set:    Canvas::Renew() computes its triangles again
//              └─> no flag is set:     its triangles stay as they are

namespace platform {

void Canvases::Update() {
    if (std::exchange(isStale, false)) {
        std::vector<Canvas*> now;
        for (auto canvas : enabled) {
            canvas->Rank();
            if (canvas->HasOwnPicture() && !canvas->isHidden) now.push_back(canvas);
        }
        std::ranges::sort(now, {}, [](Canvas* canvas) -> auto& { return canvas->rank; });
        if (now != shown) ++version;
        shown = std::move(now);
    }
    auto isMoved = [](Canvas* canvas) {
        return canvas->isOutermost && canvas->fittedPose != canvas->Owner().PoseVersion();
    };
    if (std::ranges::none_of(shown, [&](auto canvas) {
            return isMoved(canvas) || canvas->changes->HavePartsChanged() ||
                   canvas->changes->HavePlacesChanged();
        }))
        return;
    // A copy, because handlers of Rectangle::Resized may disable or destroy canvases
    std::vector<Ref<Canvas>> all(shown.begin(), shown.end());
    auto forEach = [&](auto work) {
        for (auto& canvas : all) {
            if (canvas && canvas->IsActive()) work(canvas.Get());
        }
    };
    forEach([&](Canvas* canvas) {
        if (isMoved(canvas)) canvas->Fit();
        if (canvas->changes->HavePartsChanged()) canvas->CollectParts();
    });
    forEach([](Canvas* canvas) { canvas->changes->parts = false; });
    forEach([](Canvas* canvas) {
        if (canvas->changes->HavePlacesChanged()) canvas->ArrangeStacks();
    });
}

void Canvases::Draw(DrawList& list) {
    Update();
    for (auto canvas : shown) {
        if (!canvas->changes->look && !canvas->changes->HavePlacesChanged()) continue;
        canvas->Renew();
        ++version;
    }
    for (auto canvas : shown) canvas->changes->look = canvas->changes->places = false;

    if (list.version == version) return;
    list.version = version;
    list.Clear();
    for (auto canvas : shown) list.Add(canvas->drawList);
}

Graphic* Canvases::TouchedAt(Vector2 pixel) {
    Update();
    for (auto canvas = shown.rbegin(); canvas != shown.rend(); ++canvas) {
        if (!(*canvas)->feelsTouches) continue;
        if (auto graphic = (*canvas)->ShownGraphicAt(pixel)) return graphic;
    }
    return nullptr;
}

}  // namespace platform
