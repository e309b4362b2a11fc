#pragma once

#include "platform/canvas/EventSystem.h"
#include "platform/canvas/Image.h"
#include "platform/canvas/Raycaster.h"
#include "sdk/controls/RegisterTypes.h"
#include "sdk/events/RegisterTypes.h"
#include "tests/sdk/ui/UITest.h"

namespace Veltrane::UI {

/// Controls on a canvas of the screen's size. Tests use them through simulated touches and keys.
class ControlsTest : public UITest {
protected:
    ControlsTest() {
        auto& types = TypeRegistry::Instance();
        Events::RegisterEventTypes(types);
        RegisterControlTypes(types);
        canvas.Add<Canvas>();
        canvas.Add<Raycaster>();
        Frame();
    }

    void Frame() { app.Advance(20ms); }

    /// Creates an object that receives touches. `position` is relative to the middle of the canvas, in its
    /// units.
    SceneObject& Place(const char* name, Vector2 position, Vector2 size, SceneObject* parent = nullptr) {
        auto object = World::Current().Create(name, parent ? parent : &canvas);
        object->Add<Image>();
        auto& rectangle = Rectangle::Of(*object);
        rectangle.SetSize(size);
        rectangle.SetAnchoredPosition(position);
        return *object;
    }

    static Vector2 OnScreen(SceneObject& object, Vector2 share = {0.5f, 0.5f}) {
        auto corners = Rectangle::Of(object).Corners();
        return {corners[0].x + (corners[2].x - corners[0].x) * share.x,
                corners[0].y + (corners[2].y - corners[0].y) * share.y};
    }
    void Tap(SceneObject& object, Vector2 share = {0.5f, 0.5f}) {
        platform::Input::Current().PointerDown(OnScreen(object, share));
        platform::Input::Current().PointerUp(OnScreen(object, share));
        Frame();
        Frame();
    }
    void Strike(Key key) {
        platform::Input::Current().Tap(key);
        Frame();
    }

    SceneObject& canvas = *World::Current().Create("Canvas");
};

}  // namespace Veltrane::UI
