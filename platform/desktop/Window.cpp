#include "platform/desktop/Window.h"

#include <SDL.h>
#include <cmath>
#include <csignal>
#include <epoxy/gl.h>
#include <pthread.h>
#include <stdexcept>
#include <sys/prctl.h>
#include <thread>
#include <utility>

#include "platform/app/App.h"
#include "platform/canvas/Canvas.h"
#include "platform/core/Clock.h"
#include "platform/core/EngineLog.h"
#include "platform/core/Text.h"
#include "platform/desktop/CanvasPainter.h"
#include "platform/desktop/DisplayErrors.h"
#include "platform/desktop/MeshPainter.h"
#include "platform/desktop/SpritePainter.h"
#include "platform/desktop/Surface.h"
#include "platform/desktop/WindowInput.h"
#include "platform/device/Device.h"
#include "platform/network/Links.h"
#include "platform/render/Camera.h"
#include "platform/render/Scenery.h"

namespace platform {
namespace {

[[noreturn]] void Refuse(const std::string& what) { throw std::runtime_error(what + ": " + SDL_GetError()); }

/// Whether a window of this size and its title bar fit on the first display, beside the desktop's panels.
bool FitsOnDisplay(int width, int height) {
    constexpr int TitleBar = 40;  // at most, in pixels
    SDL_Rect place;
    return SDL_GetDisplayUsableBounds(0, &place) != 0 || (width <= place.w && height + TitleBar <= place.h);
}

/// Owns the system's window and its OpenGL context.
struct SystemWindow {
    SystemWindow(const std::string& title, Window::Place place, int width, int height);
    ~SystemWindow() { Close(); }
    SystemWindow(const SystemWindow&) = delete;
    SystemWindow& operator=(const SystemWindow&) = delete;

    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;

private:
    void Open(const std::string& title, Window::Place place, int width, int height);
    void Close();
};

SystemWindow::SystemWindow(const std::string& title, Window::Place place, int width, int height) {
    try {
        Open(title, place, width, height);
    } catch (...) {
        Close();
        throw;
    }
}

void SystemWindow::Open(const std::string& title, Window::Place place, int width, int height) {
    auto isOffscreen = place == Window::Place::Offscreen;
    if (isOffscreen) {
        SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
        // Without this hint, SDL turns Ctrl+C and `kill` into a request to quit. They must end the program at
        // once, without the work that it does at a normal end, such as writing a screenshot.
        SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    }
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");  // otherwise long composed texts are cut off
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");  // otherwise a touch is also reported as a mouse click
    if (SDL_Init(SDL_INIT_VIDEO) != 0) Refuse("There is no display");
    if (!isOffscreen && SDL_GetCurrentVideoDriver() == std::string("offscreen")) {
        throw std::runtime_error("There is no display.");
    }

    DisplayErrors endNothing;
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    auto isMaximized = !isOffscreen && !FitsOnDisplay(width, height);
    window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                              SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI |
                                  (isMaximized ? SDL_WINDOW_MAXIMIZED : 0));
    if (window) context = SDL_GL_CreateContext(window);
    if (context) return;
    auto error = Format("The game needs a graphics driver with OpenGL 3.3, and the display has none: {0}",
                        SDL_GetError());
    Close();  // otherwise Ctrl+C and `kill` would have no effect while the message is open
    // Players who start the game by its icon don't see what it writes to the terminal.
    if (!isOffscreen) {
        // SDL shows the message in a child process. Let that end, too, when the game is killed.
        pthread_atfork(nullptr, nullptr, [] { prctl(PR_SET_PDEATHSIG, SIGTERM); });
        SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title.c_str(), error.c_str(), nullptr);
    }
    throw std::runtime_error(error);
}

void SystemWindow::Close() {
    if (context) SDL_GL_DeleteContext(context);
    if (window) SDL_DestroyWindow(std::exchange(window, nullptr));
    SDL_Quit();
}

int RefreshRateOf(SDL_Window* window) {
    constexpr int Usual = 60;
    SDL_DisplayMode mode;
    auto isKnown = SDL_GetWindowDisplayMode(window, &mode) == 0 && mode.refresh_rate > 0;
    return isKnown ? mode.refresh_rate : Usual;
}

/// Returns Low if the OpenGL driver draws with the processor instead of a graphics card. Such drivers are
/// recognised by their names.
PictureQuality FittingQuality() {
    std::string_view driver = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    for (auto slow : {"llvmpipe", "softpipe", "SwiftShader", "Software Rasterizer"}) {
        if (driver.find(slow) != driver.npos) return PictureQuality::Low;
    }
    return PictureQuality::High;
}

}  // namespace

struct Window::Parts {
    Parts(App& app, const std::string& title, Place place);

    void Take(const SDL_Event& event);
    void TakeWindowEvent(const SDL_WindowEvent& event);
    void ToggleFullScreen();
    void UpdateScreenSize();
    void FollowSleepSetting();
    void WaitForNextFrame();
    void PaintWorld(int width, int height);

    App& app;
    Place place;
    SystemWindow system;
    WindowInput input;
    Surface world, shown;  ///< the 3D world in its own resolution, and the finished frame
    PictureQuality quality;
    std::optional<MeshPainter> meshes;  ///< for the current quality; null until there is something to draw
    SpritePainter sprites;
    PictureTextures textures;
    CanvasPainter canvases;
    DrawList list;
    bool isMinimized = false;
    bool isMaximized = false;  ///< in full-screen mode: whether the window was maximized before
    int coveredFrames = 0;
    double nextFrame = 0;  ///< earliest time of the next frame, in seconds of real time
    ScopedConnection browser;
};

Window::Parts::Parts(App& app, const std::string& title, Place place)
    : app(app),
      place(place),
      system(title, place, Screen::Current().Width(), Screen::Current().Height()),
      input(system.window) {
    if (place == Place::Desktop) {
        SDL_GL_SetSwapInterval(1);
        // SDL reports only changes of the focus, and the window may open without it.
        app.NotifyFocus(SDL_GetKeyboardFocus() == system.window);
        browser = Device::Current().OpeningWebAddress.Add([](const std::string& address) {
            if (SDL_OpenURL(address.c_str()) != 0)
                EngineLog::Warning("No browser opens " + address + ": " + SDL_GetError());
        });
    }
    Scenery::Current().quality = FittingQuality();
    UpdateScreenSize();
}

void Window::Parts::UpdateScreenSize() {
    if (place == Place::Offscreen) return;  // keeps the size that the application chose
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(system.window, &width, &height);
    if (width > 0 && height > 0) Screen::Current().Resize(width, height);
    // Note for F11 whether the window is maximized: SDL forgets this when the window is minimized.
    auto flags = SDL_GetWindowFlags(system.window);
    if (!(flags & SDL_WINDOW_FULLSCREEN)) isMaximized = (flags & SDL_WINDOW_MAXIMIZED) != 0;
    float dotsPerInch = 0;
    if (SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(system.window), &dotsPerInch, nullptr, nullptr) == 0) {
        Screen::Current().dotsPerInch = dotsPerInch;
    }
}

void Window::Parts::Take(const SDL_Event& event) {
    auto isPress =
        event.type == SDL_KEYDOWN || event.type == SDL_MOUSEBUTTONDOWN || event.type == SDL_FINGERDOWN;
    // Not every window system reports the focus of a window that has it from the beginning.
    if (isPress) app.NotifyFocus(true);
    switch (event.type) {
        case SDL_QUIT:
            app.Quit();
            break;
        case SDL_WINDOWEVENT:
            TakeWindowEvent(event.window);
            break;
        case SDL_KEYDOWN:
            if (event.key.keysym.sym == SDLK_F11 && event.key.repeat == 0) ToggleFullScreen();
            input.Take(event);
            break;
        default:
            input.Take(event);
            break;
    }
}

void Window::Parts::TakeWindowEvent(const SDL_WindowEvent& event) {
    switch (event.event) {
        case SDL_WINDOWEVENT_SIZE_CHANGED:
            UpdateScreenSize();
            break;
        case SDL_WINDOWEVENT_LEAVE:
            input.LeaveWindow();
            break;
        case SDL_WINDOWEVENT_FOCUS_GAINED:
            app.NotifyFocus(true);
            break;
        case SDL_WINDOWEVENT_FOCUS_LOST:
            app.NotifyFocus(false);
            break;
        case SDL_WINDOWEVENT_MINIMIZED:
            if (!isMinimized) app.NotifyPause(true);
            isMinimized = true;
            break;
        case SDL_WINDOWEVENT_RESTORED:
            if (isMinimized) app.NotifyPause(false);
            isMinimized = false;
            break;
        default:
            break;
    }
}

void Window::Parts::ToggleFullScreen() {
    auto isFull = (SDL_GetWindowFlags(system.window) & SDL_WINDOW_FULLSCREEN) != 0;
    SDL_SetWindowFullscreen(system.window, isFull ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
    if (isFull && isMaximized) SDL_MaximizeWindow(system.window);
}

void Window::Parts::FollowSleepSetting() {
    auto staysAwake = Screen::Current().sleepTimeout == Screen::SleepNever;
    if (staysAwake == !SDL_IsScreenSaverEnabled()) return;
    if (staysAwake) {
        SDL_DisableScreenSaver();
    } else {
        SDL_EnableScreenSaver();
    }
}

/// Limits the frame rate. Usually the driver already waits for the display's next refresh (vsync), but not
/// every driver does, and the application can ask for fewer frames.
void Window::Parts::WaitForNextFrame() {
    // If the application asks for no frame rate, the limit is the display's refresh rate times this factor.
    // With a factor of 1, this wait could end too late for the next refresh.
    constexpr double Spare = 1.2;
    auto wanted = Clock::Current().TargetFrameRate();
    auto rate = wanted > 0 ? wanted : RefreshRateOf(system.window) * Spare;
    auto now = Clock::Current().RealTime();
    if (nextFrame > now) std::this_thread::sleep_for(std::chrono::duration<double>(nextFrame - now));
    nextFrame = std::max(nextFrame, now) + 1 / rate;
}

void Window::Parts::PaintWorld(int width, int height) {
    auto& scenery = Scenery::Current();
    auto camera = scenery.CurrentCamera();
    auto background = camera ? camera->background : Color{0, 0, 0, 1};
    auto isEmpty = scenery.Meshes().empty() && scenery.All<Particles>().empty() &&
                   scenery.All<PictureView>().empty() && !scenery.CurrentSky();
    // While a loading screen or the like covers the world, the world is still drawn now and then. So its
    // meshes and textures are already on the graphics card when the cover vanishes.
    constexpr int Seldom = 30;  // a covered world is drawn in one of so many frames
    coveredFrames = scenery.covers.Any() ? coveredFrames + 1 : 0;
    if (!camera || isEmpty || coveredFrames % Seldom != 0) {
        glBindFramebuffer(GL_FRAMEBUFFER, shown.Frame());
        glClearColor(background.red, background.green, background.blue, 1);
        glClear(GL_COLOR_BUFFER_BIT);
        return;
    }
    if (!meshes || quality != scenery.quality) {
        quality = scenery.quality;
        meshes.emplace(quality);
    }
    auto size = scenery.worldResolution.value_or(Vector2{float(width), float(height)});
    auto samples = quality == PictureQuality::Low ? 0 : 4;
    auto isCopied = samples > 0 || scenery.worldResolution;
    auto& surface = isCopied ? world : shown;
    if (isCopied) world.Resize(std::max(int(size.x), 1), std::max(int(size.y), 1), samples);
    meshes->Paint(scenery, *camera, surface);
    sprites.Paint(scenery, *camera, textures);
    if (isCopied) world.CopyTo(shown.Frame(), width, height);
}

Window::Window(App& app, const std::string& title, Place place)
    : parts(std::make_unique<Parts>(app, title, place)) {}

Window::~Window() = default;

void Window::ReadEvents() {
    SDL_Event event;
    parts->input.ApplySettings();
    while (SDL_PollEvent(&event)) parts->Take(event);
    auto mayWait = [&] { return parts->isMinimized && !parts->app.IsQuitting() && !Links::AnyAreOpen(); };
    while (mayWait() && SDL_WaitEvent(&event)) parts->Take(event);
}

void Window::Draw() {
    if (parts->isMinimized) return parts->WaitForNextFrame();
    auto width = Screen::Current().Width(), height = Screen::Current().Height();
    parts->textures.DeleteExpired();
    parts->shown.Resize(width, height, 0);
    parts->PaintWorld(width, height);
    Canvases::Current().Draw(parts->list);
    glBindFramebuffer(GL_FRAMEBUFFER, parts->shown.Frame());
    glViewport(0, 0, width, height);
    parts->canvases.Paint(parts->list, parts->textures, width, height);
    // Without a display, nothing limits the frame rate. So wait until the driver has drawn the frame,
    // otherwise unfinished frames would pile up.
    if (parts->place == Place::Offscreen) return glFinish();

    parts->shown.CopyTo(0, width, height);
    SDL_GL_SwapWindow(parts->system.window);
    parts->FollowSleepSetting();
    parts->WaitForNextFrame();
}

std::shared_ptr<Picture> Window::LastFrame() const { return parts->shown.Read(); }

}  // namespace platform
