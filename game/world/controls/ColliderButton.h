#pragma once

#include <vector>

#include "game/base/Namespaces.h"
#include "platform/scene/AuthoredCalls.h"

namespace Game {

/// A thing in the world that one can press.
class ColliderButton : public Component {
public:
    static void Describe(TypeBuilder<ColliderButton>& type);

    bool useEventSystem = false;  ///< what lies on the screen covers it
    bool disableObjectOnGameplay = false;
    float maxTimeToClick = 0.5f;  ///< seconds; 0: any time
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
    Vector2 pressedAt;  ///< pixels
};

}  // namespace Game
