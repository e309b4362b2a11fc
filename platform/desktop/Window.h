#pragma once

#include <memory>
#include <string>

#include "platform/pictures/Picture.h"

namespace platform {

class App;

/// The window of an application: draws its frames and passes the window's events on to it. Use it like this:
///
///     Window window(app, "Veltrane");
///     while (!app.IsQuitting()) {
///         window.ReadEvents();
///         app.BeginFrame();
///         window.Draw();
///         app.EndFrame();
///     }
class Window {
public:
    enum class Place {
        Desktop,    ///< a normal window, at first with the size of the application's Screen
        Offscreen,  ///< draws into memory: without a display, input or frame limit
    };

    /// Throws std::runtime_error if there is no display or no driver for OpenGL 3.3.
    Window(App& app, const std::string& title, Place place = Place::Desktop);
    ~Window();

    /// Handles the events since the last call. If the window is minimized, waits until it is restored. In a
    /// multiplayer game it doesn't wait, because the other players would lose the connection.
    void ReadEvents();
    void Draw();  ///< draws a frame and waits until it is time for the next one
    std::shared_ptr<Picture> LastFrame() const;  ///< a copy, for screenshots

private:
    struct Parts;
    std::unique_ptr<Parts> parts;
};

}  // namespace platform
