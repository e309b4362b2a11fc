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

/// Settings for creating an App. The defaults use the machine's real time and device properties.
struct AppSetup {
    explicit AppSetup(ProgramFacts program) : program(std::move(program)) {}

    ProgramFacts program;
    std::unique_ptr<TimeSource> time = std::make_unique<SystemTime>();
    std::optional<uint64_t> randomSeed;  ///< if empty, random numbers differ in each run
    DeviceFacts device = Device::ReadFacts(program.packageId);
    FileRoots roots;
    std::filesystem::path assets = "assets";
    std::filesystem::path storageFile;  ///< the file of Storage; if empty, it keeps its data only in memory
    int screenWidth = 1280, screenHeight = 720;
};

/// The application object. It owns the platform's services, such as Clock, Storage, Audio and World, which
/// any code gets by their class, for example `Storage::Current()`. Creating a new App with the same files is
/// like restarting the program.
class App : public Reachable<App> {
public:
    explicit App(AppSetup setup);
    ~App();

    /// Raised by Start(), in this order: the first two before it loads the scene, the third after that.
    Signal<> ProgramLoaded;
    Signal<> BeforeFirstScene;
    Signal<> AfterFirstScene;  ///< the scene's objects are created and enabled; OnStart comes later

    /// Loads the first scene and raises the signals above. Returns false if the scene can't be loaded.
    bool Start(const std::string& firstScene);
    void BeginFrame();  ///< call before drawing: updates input, clock, scenes, cameras and sounds
    void EndFrame();    ///< call after drawing: ends the frame, for example destroys objects that are due
    /// Asks the program's main loop to end, see IsQuitting().
    void Quit(int withExitCode = 0) {
        isQuitting = true;
        exitCode = withExitCode;
    }
    bool IsQuitting() const { return isQuitting; }
    int ExitCode() const { return exitCode; }
    /// Call when the window is minimised or restored. A pause silences the sounds and saves Storage.
    void NotifyPause(bool isPaused);
    void NotifyFocus(bool hasFocus);

private:
    void NotifyQuit();

    struct Parts;
    std::unique_ptr<Parts> parts;
    bool isQuitting = false, isQuitTold = false;
    int exitCode = 0;
};

}  // namespace platform
