#pragma once

#include <gtest/gtest.h>

#include "platform/canvas/Canvas.h"
#include "platform/canvas/Image.h"
#include "platform/canvas/Raycaster.h"
#include "platform/canvas/Rectangle.h"
#include "tests/support/TestApp.h"

namespace platform {

/// A screen of 1280 × 720 with one canvas on it, one unit a pixel.
class CanvasFixture : public testing::Test {
protected:
    CanvasFixture() { Font::SetDefault(Font::MakeTestFont()); }

    static Canvas* MakeCanvas(const std::string& name, SceneObject* parent = nullptr) {
        auto object = World::Current().Create(name, parent);
        object->Add<Raycaster>();
        return object->Add<Canvas>();
    }

    /// Creates an object with a T. `place` is relative to the lower left corner of the parent.
    template <class T>
    static T* Make(const std::string& name, SceneObject* parent, const Rect& place) {
        auto object = World::Current().Create(name, parent);
        auto& rectangle = Rectangle::Of(*object);
        rectangle.SetAnchors({0, 0});
        rectangle.SetOffsets({place.x, place.y}, {place.Right(), place.Top()});
        return object->Add<T>();
    }
    static Image* MakeImage(const std::string& name, SceneObject* parent, const Rect& place,
                            Color color = {}) {
        auto image = Make<Image>(name, parent, place);
        image->SetColor(color);
        return image;
    }

    /// Sets a field that only scene files set, and that has no setter.
    template <class T, class Value>
    static void Author(T& component, std::string_view field, const Value& value) {
        component.SetEnabled(false);
        *static_cast<Value*>(TypeOf<T>().FindField(field)->In(&component)) = value;
        component.SetEnabled(true);
    }

    DrawList& Draw() {
        Canvases::Current().Draw(list);
        return list;
    }
    /// The rectangle around the vertices of a quad; empty if there is no such quad.
    Rect Quad(size_t index) {
        if (list.vertices.size() < (index + 1) * 4) return {};
        auto first = list.vertices.begin() + static_cast<ptrdiff_t>(index) * 4;
        auto [left, right] = std::minmax_element(
            first, first + 4, [](auto& a, auto& b) { return a.position.x < b.position.x; });
        auto [bottom, top] = std::minmax_element(
            first, first + 4, [](auto& a, auto& b) { return a.position.y < b.position.y; });
        return {left->position.x, bottom->position.y, right->position.x - left->position.x,
                top->position.y - bottom->position.y};
    }

    TestApp app;
    Canvas* canvas = MakeCanvas("Canvas");
    SceneObject* root = &canvas->Owner();
    DrawList list;
};

}  // namespace platform
