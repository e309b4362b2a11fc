#pragma once

#include <optional>

#include "game/base/Namespaces.h"
#include "platform/canvas/PointerEvent.h"
#include "platform/canvas/Rectangle.h"
#include "platform/scene/AuthoredCalls.h"

namespace Game {

class UIVirtualJoystick;

/// An area of the screen in which the player looks around. For a finger it tells the direction from where the
/// finger was put down, as a joystick does. For a mouse it tells how far the mouse has moved.
class UIVirtualTouchZone : public Component, public PressHandler, public ReleaseHandler, public DragHandler {
public:
    static void Describe(TypeBuilder<UIVirtualTouchZone>& type);

    Ref<Rectangle> containerRect, handleRect;
    bool dontDisableHandle = false;  ///< keeps the handle visible while the zone isn't touched
    bool clampToMagnitude = false;   ///< has no effect
    float magnitudeMultiplier = 1;
    bool invertXOutputValue = false, invertYOutputValue = false;
    Vector2 pointerDownPosition, currentPointerPosition;  ///< in the container's coordinates
    /// Runs with a Vector2: the direction from where the finger was put down to where it is now.
    AuthoredCalls touchZoneOutputEvent;
    /// Runs with a Vector2: the mouse's movement, in heights of the screen. If this is empty, the mouse is
    /// treated as a finger.
    AuthoredCalls mouseOutputEvent;
    Ref<UIVirtualJoystick> joystickInside;  ///< joystick that gets the same touches as this zone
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

    std::optional<int> finger;  ///< id of the last finger put down; others are ignored
};

}  // namespace Game
