#pragma once

#include "platform/canvas/EventSystem.h"

namespace platform {

/// Turns the mouse, fingers and keys of Input into calls of the handlers in PointerEvent.h.
class StandardInput : public InputModule {
public:
    void Work(EventSystem& events) override;
    void LetGo(EventSystem& events) override;
    bool IsPointerOver() const override;

private:
    struct Touch {
        PointerEvent event;
        std::vector<Ref<SceneObject>> hovered;  ///< the object under the pointer and all objects above it
        Ref<SceneObject> clickable;             ///< gets the click if the pointer is released over it
        bool isDown = false;
        /// Canvases::ChangeCount() when `hovered` was last updated. If it has changed, `hovered` is updated
        /// even if the pointer hasn't moved.
        uint64_t seen = 0;

        void MoveTo(Vector2 position);
        void Hover(SceneObject* object);
        void Press(EventSystem& events);
        void Drag(const EventSystem& events);
        void Release(bool mayClick);
    };
    /// Shared, because a handler that a Touch calls may disable this module, which clears `touches`.
    using TouchHandle = std::shared_ptr<Touch>;

    TouchHandle TouchOf(int id, Vector2 position);
    void WorkMouse();
    void WorkPointer(EventSystem& events, const Pointer& pointer);

    std::vector<TouchHandle> touches;
};

}  // namespace platform
