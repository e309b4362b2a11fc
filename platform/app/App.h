#pragma once

#include <chrono>
#include <filesystem>
#include <memory>
#include <string>

#include "platform/audio/Audio.h"
#include "platform/canvas/EventSystem.h"
#include "platform/core/MainThread.h"
#include "platform/core/Random.h"
#include "platform/device/Device.h"
#include "platform/device/Screen.h"
#include "platform/files/Files.h"
#include "platform/input/Input.h"
#include "platform/resources/Resources.h"
#include "platform/scene/World.h"
#include "platform/storage/Storage.h"
#include "platform/web/Web.h"

namespace platform {

/// What an application is made of. The defaults make one that runs on this machine.
struct AppSetup {
    std::unique_ptr<TimeSource> time = std::make_unique<SystemTime>();
    std::optional<uint64_t> randomSeed;
    DeviceFacts device = Device::ReadFacts();
    FileRoots roots;
    std::filesystem::path assets = "assets";
    std::filesystem::path storageFile;  ///< empty: in memory
    int screenWidth = 1280, screenHeight = 720;
};

/// The application object: everything that the program may ask of the world outside goes through what it
/// owns. Each part is reached by its own class, `Storage::Current()`. Making a new one on the same files is a
/// restart.
class App : public Reachable<App> {
public:
    explicit App(AppSetup setup);
    ~App();

    /// Load hooks, each raised once, in this order, on the main thread.
    Signal<> ProgramLoaded;
    Signal<> BeforeFirstScene;
    Signal<> AfterFirstScene;  ///< its objects are created and enabled, not yet started

    /// Raises the hooks around loading the first scene. False when that failed.
    bool Start(const std::string& firstScene);
    void BeginFrame();  ///< input, time, the world up to the drawing
    void EndFrame();
    void Quit(int withExitCode = 0) {
        isQuitting = true;
        exitCode = withExitCode;
    }
    bool IsQuitting() const { return isQuitting; }
    int ExitCode() const { return exitCode; }
    void TellPause(bool isPaused);
    void TellFocus(bool hasFocus);

private:
    void TellQuit();

    struct Parts;
    std::unique_ptr<Parts> parts;
    bool isQuitting = false, isQuitTold = false;
    int exitCode = 0;
};

}  // namespace platform
