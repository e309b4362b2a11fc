#pragma once

#include "game/base/Namespaces.h"
#include "platform/canvas/Canvas.h"
#include "platform/canvas/PointerEvent.h"
#include "platform/canvas/Rectangle.h"

namespace Game {

/// A window that the player can drag with the pointer. Pressing it brings it to the front.
class UIDraggableWindow : public Component, public PressHandler, public DragHandler {
public:
    static void Describe(TypeBuilder<UIDraggableWindow>& type);

    Ref<Canvas> _canvas;
    WeakRef<Rectangle> _rectTransform;

    void OnCreate() override { _rectTransform = Find<Rectangle>(); }
    void OnPress(PointerEvent& event) override;
    void OnDragPrepare(PointerEvent& event) override { event.needsDragStart = false; }
    void OnDrag(PointerEvent& event) override;
};

}  // namespace Game
