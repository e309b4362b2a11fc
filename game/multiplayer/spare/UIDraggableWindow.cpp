#include "game/multiplayer/spare/UIDraggableWindow.h"

#include <limits>

#include "platform/core/TypeSource.h"

namespace Game {

void UIDraggableWindow::Describe(TypeBuilder<UIDraggableWindow>& type) {
    type.Field<&UIDraggableWindow::_canvas>();
}

void UIDraggableWindow::OnPress(PointerEvent&) {
    Owner().SetPlaceAmongSiblings(std::numeric_limits<int>::max());
}

void UIDraggableWindow::OnDrag(PointerEvent& event) {
    if (!_canvas || !_rectTransform) return;
    auto by = event.moved * (1 / _canvas->PixelsPerUnit());
    _rectTransform->SetAnchoredPosition(_rectTransform->AnchoredPosition() + by);
}

void RegisterUIDraggableWindow(TypeRegistry& types) {
    AddComponent<UIDraggableWindow>(types, "Game.UIDraggableWindow");
}

}  // namespace Game
