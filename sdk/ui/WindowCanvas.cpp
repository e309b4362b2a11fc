/*
 * Builds a canvas object with a child that holds the windows, and insets that child to the safe
 * area. The constructor creates both objects before it calls Fit(), which can be repeated whenever
 * the screen changes.
 */
#include "sdk/ui/WindowCanvas.h"

#include "platform/canvas/Raycaster.h"
#include "platform/canvas/Rectangle.h"
#include "platform/scene/World.h"

namespace Veltrane::UI {

WindowCanvas::WindowCanvas(SceneObject& parent, const CanvasConfiguration& configuration,
                           const UIConfigNode& config)
    : configuration(configuration), config(config) {
    auto object = World::Current().Create("Canvas " + configuration.name, &parent);
    object->SetLayer(config.uiLayer);
    canvas = object->Add<platform::Canvas>();
    if (configuration.graphicRaycaster) object->Add<Raycaster>();
    windowsRoot = World::Current().Create("SafeArea", object);
    windowsRoot->SetLayer(config.uiLayer);
    Fit();
}

void WindowCanvas::Fit() {
    if (!canvas) return;
    auto fit = CalculateSafeArea(configuration, config);
    isShrank = fit.isShrunk;
    canvas->SetScaling(fit.scaling);

    auto& rectangle = Rectangle::Of(*windowsRoot);
    // The safe area isn't mirrored with the layout, because the notch stays on its side.
    rectangle.SetMirroring(false, true);
    rectangle.SetAnchors({0, 0}, {1, 1});
    // The anchors lie in the parent's corners, so the offsets act as margins, and the upper ones
    // are negated to point inwards: horizontal (40, 20) and vertical (30, 10) give (40, 10) and
    // (-20, -30).
    rectangle.SetOffsets({fit.horizontal.x, fit.vertical.y}, {-fit.horizontal.y, -fit.vertical.x});
}

}  // namespace Veltrane::UI
