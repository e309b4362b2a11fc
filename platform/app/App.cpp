#include "platform/app/App.h"

#include <utility>

#include "platform/animation/RegisterTypes.h"
#include "platform/cameras/CameraRig.h"
#include "platform/cameras/RegisterTypes.h"
#include "platform/canvas/RegisterTypes.h"
#include "platform/core/Clock.h"
#include "platform/core/TypeRegistry.h"
#include "platform/device/Notifications.h"
#include "platform/input/Cursor.h"
#include "platform/models/RegisterTypes.h"
#include "platform/navigation/Navigation.h"
#include "platform/navigation/RegisterTypes.h"
#include "platform/network/RegisterTypes.h"
#include "platform/physics/Collider.h"
#include "platform/physics/Physics.h"
#include "platform/physics/RegisterTypes.h"
#include "platform/render/RegisterTypes.h"
#include "platform/render/Scenery.h"
#include "platform/sounds/RegisterTypes.h"

namespace platform {

/// The platform's services. They are destroyed from last to first, so their order matters: `world` ends
/// first, then `web` and `mainThread`, which wait for their threads, then the services that these may use.
struct App::Parts {
    explicit Parts(AppSetup setup)
        : time(std::move(setup.time)),
          clock(*time),
          random(setup.randomSeed ? Random(*setup.randomSeed) : Random()),
          device(std::move(setup.device), std::move(setup.program)),
          screen(setup.screenWidth, setup.screenHeight),
          files(std::move(setup.roots)),
          storage(std::move(setup.storageFile)),
          audio(clock),
          resources(std::move(setup.assets)),
          mainThread(*time),
          world(clock, [this](const std::string& name) { return resources.SceneText(name); }) {}

    std::unique_ptr<TimeSource> time;
    Clock clock;
    Random random;
    Device device;
    Notifications notifications;
    Screen screen;
    Input input;
    Cursor cursor;
    Files files;
    Storage storage;
    Audio audio;
    Resources resources;
    Scenery scenery;
    Canvases canvases;
    Physics physics;
    Navigation navigation;
    CameraRigs cameras;
    MainThread mainThread;
    Web web;
    World world;
};

App::App(AppSetup setup) : parts(std::make_unique<Parts>(std::move(setup))) {
    auto& types = TypeRegistry::Instance();
    RegisterRenderTypes(types);
    RegisterSoundTypes(types);
    RegisterAnimationTypes(types);
    RegisterModelTypes(types);
    RegisterPhysicsTypes(types);
    RegisterNavigationTypes(types);
    RegisterCameraTypes(types);
    RegisterNetworkTypes(types);
    RegisterCanvasTypes(types);
    parts->resources.Serve(parts->world);
    parts->world.ReadAssetsWith<WalkMap>([this](const std::string& path) {
        auto file = parts->resources.LoadBytes(path);
        return file ? WalkMap::Read(*file) : nullptr;
    });
    parts->world.SimulateWith(&parts->physics);
    parts->scenery.FindHit = [&physics = parts->physics](const Ray& ray) -> std::optional<ParticleHit> {
        auto hit = physics.Cast(ray);
        if (!hit) return std::nullopt;
        return ParticleHit{hit->point, hit->normal, &hit->collider->Owner()};
    };
}

App::~App() { NotifyQuit(); }

bool App::Start(const std::string& firstScene) {
    ProgramLoaded.RaiseLogged("Error after the program was loaded: ");
    BeforeFirstScene.RaiseLogged("Error before the first scene: ");
    if (!parts->world.LoadNow(firstScene)) return false;
    AfterFirstScene.RaiseLogged("Error after the first scene was loaded: ");
    return true;
}

void App::BeginFrame() {
    parts->input.BeginFrame();
    parts->clock.BeginFrame();
    parts->mainThread.Run();
    parts->world.BeginFrame();
    parts->cameras.Update(parts->clock.Delta());
    parts->audio.Update();
}

void App::EndFrame() {
    parts->world.EndFrame();
    if (isQuitting) NotifyQuit();
}

void App::NotifyPause(bool isPaused) {
    parts->audio.SetPaused(isPaused);
    parts->device.isPaused = isPaused;
    parts->device.PauseChanged.RaiseLogged("Error in a pause: ", isPaused);
    parts->world.NotifyPause(isPaused);
    if (isPaused) parts->storage.Save();
}

/// Releases all keys and pointers, because a program without focus may not be told when the player releases
/// them.
static void LetGo(Input& input) {
    for (auto key = 0; key <= static_cast<int>(Key::Digit9); ++key) input.Release(static_cast<Key>(key));
    // Cancel all possible ids, not only those of known pointers: Input learns of new touches only in its next
    // frame.
    constexpr int Fingers = 10;
    for (auto id = Pointer::MouseId; id < Fingers; ++id) input.PointerCancel(id);
}

void App::NotifyFocus(bool hasFocus) {
    if (hasFocus == parts->device.hasFocus) return;  // some versions of SDL send this event twice
    if (!hasFocus) LetGo(parts->input);
    parts->device.hasFocus = hasFocus;
    parts->device.FocusChanged.RaiseLogged("Error in a change of focus: ", hasFocus);
    parts->world.NotifyFocus(hasFocus);
}

void App::NotifyQuit() {
    if (std::exchange(isQuitTold, true)) return;
    parts->device.Quitting.RaiseLogged("Error while quitting: ");
    parts->world.NotifyQuit();
    parts->storage.Save();
}

}  // namespace platform
