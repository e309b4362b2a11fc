#include "sdk/core/Core.h"

#include "platform/core/MainThread.h"
#include "platform/core/TypeRegistry.h"
#include "platform/resources/Resources.h"
#include "platform/scene/SceneObject.h"
#include "platform/scene/World.h"
#include "sdk/config/ConfigTools.h"
#include "sdk/core/BackRequest.h"
#include "sdk/core/CoreInitializer.h"
#include "sdk/core/Lasting.h"
#include "sdk/core/StateService.h"
#include "sdk/log/EventMethodAttribute.h"
#include "sdk/log/Log.h"

// The first access to a member of Core starts the SDK. During this start, services access members of Core
// too. So FirstUse::Begin() sets `hasBegun` first: otherwise, each of these accesses would start the SDK
// again.

using namespace Veltrane;

namespace {

struct CoreState {
    Initialization::CoreInitializer initializer;
    SceneHandle scene;
    bool isDeinitializing = false;
    bool isShuttingDown = false;
};

/// Accepts a new configuration patch after some seconds of play. It isn't accepted right after the start,
/// because a patch can break something that is used later, for example a sound. If the player pauses or quits
/// the program earlier, the patch is accepted too. If the program crashes, the next start refuses the patch.
/// The time of a TrialPause doesn't count.
class PatchTrial : public Component {
public:
    void OnStart() override { StartRoutine(Pass(*this)); }
    void OnApplicationPause(bool isPaused) override {
        if (isPaused) End();
    }
    void OnApplicationQuit() override { End(); }

private:
    static Routine Pass(PatchTrial& trial) {
        constexpr int SecondsOfPlay = 20;
        for (int seconds = 0; seconds < SecondsOfPlay;) {
            co_yield RealSeconds(1);
            if (!ConfigTools::IsTrialPaused()) ++seconds;
        }
        trial.End();
    }
    void End() {
        ConfigTools::KeepPatch();
        Owner().Destroy();
    }
};

/// Never destroyed: when the process ends, the platform that the services use is already gone.
CoreState& State() {
    static auto& state = *new CoreState();
    return state;
}

void TryInitializeAutomatically() {
    try {
        State().initializer.InitializeLocalConfig();
    } catch (const std::exception& error) {
        Log::ErrorFormat("The SDK does not start: {0}", error.what());
        return;
    }
    if (State().initializer.FacadeNode().initializeCoreAutomatically) Core::Initialize();
}

void Stop(bool clearServiceInstances, std::function<void()> callback) {
    State().initializer.Deinitialize(clearServiceInstances, [callback = std::move(callback)] {
        State().isDeinitializing = State().isShuttingDown = false;
        Core::Deinitialized.Raise();
        if (callback) callback();
    });
}

}  // namespace

void FirstUse::Begin() {
    // Before the application object exists, or on another thread than the main thread, the SDK can't start.
    // The next access tries again.
    if (!Resources::Exists() || !MainThread::Exists() || !MainThread::Current().IsHere()) return;
    hasBegun = true;
    TryInitializeAutomatically();
}

bool Core::IsInitialized() {
    FirstUse::StartOnce();
    return State().initializer.IsInitialized();
}

bool Core::IsInitializing() {
    FirstUse::StartOnce();
    return State().initializer.IsInitializing();
}

bool Core::IsDeinitializing() { return State().isDeinitializing; }

bool Core::IsShuttingDown() { return State().isShuttingDown; }

void Core::Initialize(std::function<void(bool succeeded)> callback) {
    if (IsInitialized() || IsInitializing()) return;
    State().initializer.Initialize([callback = std::move(callback)](bool succeeded) {
        if (succeeded && ConfigTools::IsPatchOnTrial()) {
            auto trial = World::Current().Create("Patch Trial");
            trial->KeepThroughLoads();
            trial->Add<PatchTrial>();
        }
        if (succeeded && States)
            RunLogged([] { States->StartUp(); }, "Exception while starting the state service");
        (succeeded ? InitializationSucceeded : InitializationFailed).Raise();
        if (callback) callback(succeeded);
    });
}

void Core::Deinitialize(std::function<void()> callback) {
    FirstUse::StartOnce();
    WillDeinitialize.Raise();
    State().isDeinitializing = true;
    auto goOn = [callback = std::move(callback)] {
        for (auto object : Scene()->Roots()) object->Destroy();
        Stop(true, callback);
    };
    if (States) {
        States->ShutDown(goOn);
    } else {
        goOn();
    }
}

void Core::ShutDown(bool clearServiceInstances, std::function<void()> callback) {
    FirstUse::StartOnce();
    State().isShuttingDown = true;
    WillDeinitialize.Raise();
    State().isDeinitializing = true;
    Stop(clearServiceInstances, std::move(callback));
}

SceneHandle Core::Scene() {
    FirstUse::StartOnce();
    auto& scene = State().scene;
    if (!scene || !scene->IsLoaded() || !scene->IsValid()) scene = World::Current().CreateScene("Core");
    return scene;
}

std::span<ICoreService* const> Core::Services() {
    FirstUse::StartOnce();
    return State().initializer.Services();
}

std::vector<std::shared_ptr<ICoreService>> Core::SharedServices() {
    return State().initializer.SharedServices();
}

void Core::RequestBack() {
    auto windows = GetService<UI::IFocusedWindows>();
    if (auto handler = windows ? windows->FocusedBackRequestHandler() : nullptr) {
        handler->ProcessBackRequest();
    } else if (States) {
        States->ProcessBackRequest();
    } else if (windows) {
        windows->HideFocusedWindow();
    }
}

void Core::Reset(std::vector<const Type*> serviceTypes) {
    State().initializer.Reset(std::move(serviceTypes));
    State().scene = nullptr;
    State().isDeinitializing = State().isShuttingDown = false;
    for (auto event : {&WillInitialize, &InitializationSucceeded, &InitializationFailed, &WillDeinitialize,
                       &Deinitialized}) {
        event->Clear();
    }
    LastingState::ForgetAll();
    ConfigTools::ResetConfigCache();
    Log::Reset();
    FirstUse::Forget();
}

namespace Veltrane {
namespace {

/// Methods of Core that events in a scene can call.
struct CoreCalls {
    static void Describe(TypeBuilder<CoreCalls>& type) {
        type.Method("RequestBack", &Core::RequestBack, Events::EventMethodAttribute());
    }
};

}  // namespace

void RegisterCore(TypeRegistry& types) { types.Add<CoreCalls>("Core"); }

}  // namespace Veltrane
