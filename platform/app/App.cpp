#include "platform/app/App.h"

#include "platform/canvas/RegisterTypes.h"
#include "platform/core/Clock.h"
#include "platform/core/TypeRegistry.h"
#include "platform/render/RegisterTypes.h"
#include "platform/render/Scenery.h"

#include <utility>

namespace platform {

/// In the order in which they need each other; they end in reverse.
struct App::Parts {
    explicit Parts(AppSetup setup)
        : time(std::move(setup.time)),
          clock(*time),
          mainThread(*time),
          random(setup.randomSeed ? Random(*setup.randomSeed) : Random()),
          device(std::move(setup.device)),
          screen(setup.screenWidth, setup.screenHeight),
          files(std::move(setup.roots)),
          storage(std::move(setup.storageFile)),
          audio(clock),
          resources(std::move(setup.assets)),
          world(clock, [this](const std::string& name) { return resources.SceneText(name); }) {}

    std::unique_ptr<TimeSource> time;
    Clock clock;
    MainThread mainThread;
    Random random;
    Device device;
    Screen screen;
    Input input;
    Files files;
    Storage storage;
    Web web;
    Audio audio;
    Resources resources;
    Scenery scenery;
    World world;
};

App::App(AppSetup setup) : parts(std::make_unique<Parts>(std::move(setup))) {
    auto& types = TypeRegistry::Instance();
    RegisterRenderTypes(types);
    RegisterCanvasTypes(types);
    parts->resources.Serve(parts->world);
}

App::~App() {
    TellQuit();
}

bool App::Start(const std::string& firstScene) {
    ProgramLoaded.Raise();
    BeforeFirstScene.Raise();
    if (!parts->world.LoadNow(firstScene)) return false;
    AfterFirstScene.Raise();
    return true;
}

void App::BeginFrame() {
    parts->input.BeginFrame();
    parts->clock.BeginFrame();
    parts->mainThread.Run();
    parts->world.BeginFrame();
    parts->audio.Update();
}

void App::EndFrame() {
    parts->world.EndFrame();
    if (isQuitting) TellQuit();
}

void App::TellPause(bool isPaused) {
    parts->audio.isPaused = isPaused;
    parts->device.PauseChanged.Raise(isPaused);
    parts->world.TellPause(isPaused);
    if (isPaused) parts->storage.Save();
}

void App::TellFocus(bool hasFocus) {
    parts->device.FocusChanged.Raise(hasFocus);
    parts->world.TellFocus(hasFocus);
}

void App::TellQuit() {
    if (std::exchange(isQuitTold, true)) return;
    parts->device.Quitting.Raise();
    parts->world.TellQuit();
    parts->storage.Save();
}

}  // namespace platform
