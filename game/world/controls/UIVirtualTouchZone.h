#pragma once

#include <optional>

#include "game/base/Namespaces.h"
#include "platform/canvas/PointerEvent.h"
#include "platform/canvas/Rectangle.h"
#include "platform/scene/AuthoredCalls.h"

namespace Game {

class UIVirtualJoystick;

/// An area that feels in which direction a finger is pulled, wherever it was put down. A mouse has no edge to
/// be pulled against: it tells how far it has moved.
class UIVirtualTouchZone : public Component, public PressHandler, public ReleaseHandler, public DragHandler {
public:
    static void Describe(TypeBuilder<UIVirtualTouchZone>& type);

    Ref<Rectangle> containerRect, handleRect;
    bool dontDisableHandle = false;  ///< while nobody touches it
    bool clampToMagnitude = false;
    float magnitudeMultiplier = 1;
    bool invertXOutputValue = false, invertYOutputValue = false;
    Vector2 pointerDownPosition, currentPointerPosition;  ///< in the container
    AuthoredCalls touchZoneOutputEvent;                   ///< with a Vector2
    AuthoredCalls mouseOutputEvent;                       ///< with a Vector2, in heights of the screen
    Ref<UIVirtualJoystick> joystickInside;                ///< gets the same touches
    Vector3 initHandlePosition;

    void OnPress(PointerEvent& event) override;
    void OnRelease(PointerEvent& event) override;
    void OnDragPrepare(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;

    void OnStart() override;
    void OnDisable() override;

private:
    Vector2 PlaceOf(const PointerEvent& event) const;
    Vector2 Inverted(Vector2 way) const;
    void Rest();

    std::optional<int> finger;  ///< that is heard: the last one put down, for others may just rest there
};

}  // namespace Game
