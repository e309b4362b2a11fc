/*
 * Gives a test a running application and a window that is drawn off the screen, with helpers to
 * fill the world and read back colours. PixelAt draws a new frame for each call, so two readings
 * come from two frames, and reading is also what makes the painter notice changes.
 */
#pragma once

#include <SDL.h>
#include <gtest/gtest.h>

#include "platform/desktop/Window.h"
#include "platform/render/Camera.h"
#include "platform/render/MeshView.h"
#include "tests/support/TestApp.h"

namespace platform {

inline constexpr Color Red{1, 0, 0, 1}, Green{0, 1, 0, 1}, Blue{0, 0, 1, 1}, White{1, 1, 1, 1};

/// An application in an invisible window of 80 by 60 pixels.
class WindowFixture : public testing::Test {
protected:
    // Prepare sets the screen size before the window is built from it. This relies on app being
    // declared before window.
    WindowFixture() : window(Prepare(app), "Test", Window::Place::Offscreen) {}

    ~WindowFixture() override {
        // Members are destroyed after this body, so the window still exists here and its errors
        // can be asked for.
        auto wrongCall = reinterpret_cast<unsigned (*)()>(SDL_GL_GetProcAddress("glGetError"));
        EXPECT_EQ(wrongCall(), 0u) << "The graphics driver refused something.";
    }

    static App& Prepare(App& app) {
        Screen::Current().Resize(80, 60);
        return app;
    }

    Color PixelAt(int x, int fromTop) {
        window.Draw();
        auto picture = window.LastFrame();
        // Rows run from the top with four bytes per pixel: (40, 30) starts at byte (30 * 80 + 40)
        // * 4 = 9760.
        auto pixel = picture->Pixels().subspan(size_t(fromTop * picture->Width() + x) * 4, 4);
        return {pixel[0] / 255.0f, pixel[1] / 255.0f, pixel[2] / 255.0f, pixel[3] / 255.0f};
    }

    /// The pixel's colour with each channel rounded to 0 or 1, so that lighting makes no difference.
    Color HueAt(int x, int fromTop) {
        auto pixel = PixelAt(x, fromTop);
        return {std::round(pixel.red), std::round(pixel.green), std::round(pixel.blue), pixel.alpha};
    }

    static void AddCamera() { World::Current().Create("Camera")->Add<Camera>()->background = Blue; }
    static MeshView* AddMesh(Shape shape, const Vector3& position, const Color& color) {
        auto object = World::Current().Create("Mesh");
        object->SetPosition(position);
        auto view = object->Add<MeshView>();
        view->shape = shape;
        view->color = color;
        return view;
    }

    TestApp app;
    Window window;
};

}  // namespace platform
