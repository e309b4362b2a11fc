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
        uint64_t seen = 0;  ///< Canvases::ChangeCount() when it last looked what it is over

        void MoveTo(Vector2 position);
        void Hover(SceneObject* object);
        void Press(EventSystem& events);
        void Drag(const EventSystem& events);
        void Release(bool mayClick);
    };
    /// Shared with whoever is telling of it: a handler may switch the module off.
    using TouchHandle = std::shared_ptr<Touch>;

    TouchHandle TouchOf(int id, Vector2 position);
    void WorkMouse();
    void WorkPointer(EventSystem& events, const Pointer& pointer);

    std::vector<TouchHandle> touches;
};

}  // namespace platform
