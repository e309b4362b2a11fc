#pragma once

#include <memory>
#include <string>

#include "platform/pictures/Picture.h"

namespace platform {

class App;

/// Shows an application and passes on to it what happens to the window:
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
        Desktop,    ///< as large as the screen of the application asks for; the player can resize it
        Offscreen,  ///< needs no display, takes no input, waits for nothing
    };

    /// Throws std::runtime_error when there is no display, or none that can draw.
    Window(App& app, const std::string& title, Place place = Place::Desktop);
    ~Window();

    /// Takes as long as the window is minimized, unless the game is shared: others would lose it.
    void ReadEvents();
    void Draw();  ///< and waits for the display
    std::shared_ptr<Picture> LastFrame() const;

private:
    struct Parts;
    std::unique_ptr<Parts> parts;
};

}  // namespace platform
