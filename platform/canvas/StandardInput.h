#pragma once

#include "platform/canvas/EventSystem.h"

namespace platform {

/// The mouse, fingers and keys of Input.
class StandardInput : public InputModule {
public:
    void Work(EventSystem& events) override;
    void LetGo(EventSystem& events) override;
    bool IsPointerOver() const override;

private:
    struct Touch {
        PointerEvent event;
        std::vector<Ref<SceneObject>> hovered;  ///< what it is over, and everything above that
        Ref<SceneObject> clickable;             ///< gets the click when it is released there
        bool isDown = false;
    };

    Touch& TouchOf(int id);
    void WorkPointer(EventSystem& events, Touch& touch, const Pointer& pointer);
    void WorkMouse();
    void Move(Touch& touch, Vector2 position);
    void Hover(Touch& touch, SceneObject* over);
    void Press(EventSystem& events, Touch& touch);
    void Drag(EventSystem& events, Touch& touch);
    void Release(Touch& touch, bool clicks);
    void WorkKeys(EventSystem& events);

    std::vector<Touch> touches;
    uint64_t canvasesSeen = 0;
};

}  // namespace platform
