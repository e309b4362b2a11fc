#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/scene/AuthoredCalls.h"

namespace Game {

/// A button in the world: an object with a Collider that the player presses.
class ColliderButton : public Component {
public:
    static void Describe(TypeBuilder<ColliderButton>& type);

    bool useEventSystem = false;           ///< ignores presses on a control that covers the button
    bool disableObjectOnGameplay = false;  ///< has no effect
    float maxTimeToClick = 0.5f;  ///< seconds; a press that lasts longer raises no event; 0: no limit
    std::vector<Ref<SceneObject>> onDownObjects;
    AuthoredCalls OnButtonDown, OnButtonUp, OnButtonUpAsButton;
    bool canMouseUp = false, canMouseUpAsButton = false;
    double clickTime = 0;

    void OnCreate() override;
    void OnFrame() override;

private:
    bool IsUnder(Vector2 pixel) const;
    void Press(Vector2 pixel);
    void ShowDown(bool isDown);
    void RaiseUp(bool& isAllowed, const AuthoredCalls& event);

    bool isPressed = false;
    Vector2 pressedAt;  ///< where the finger was put down, in pixels
};

}  // namespace Game
