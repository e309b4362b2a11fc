#include "app/FirstScene.h"

#include "platform/app/App.h"
#include "platform/core/Clock.h"
#include "platform/core/TypeSource.h"
#include "platform/scene/SceneObject.h"
#include "sdk/core/Core.h"

using namespace platform;

namespace {

/// Rotates its object, to show that the game is loading. The SDK's effects can't do this before the SDK
/// has started.
class Spinner : public Component {
public:
    void OnFrame() override {
        constexpr float DegreesPerSecond = -300;
        auto turn = Quaternion::AngleAxis(DegreesPerSecond * Clock::Current().UnscaledDelta(), {0, 0, 1});
        Owner().SetLocalRotation(turn * Owner().LocalRotation());
    }
};

void LoadLater(App& app, const std::string& name) {
    auto loading = World::Current().Load(name);
    loading->Done.Add([&app, loading = loading.get()] {
        if (loading->HasFailed()) app.Quit(1);
    });
}

}  // namespace

bool OpenFirstScene(App& app, const std::string& name) {
    if (!app.Start("Waiting")) return false;
    if (Core::IsInitialized()) return World::Current().LoadNow(name) != nullptr;
    static ScopedConnection started;
    started = Core::InitializationSucceeded.Add([&app, name = name] {
        started.Disconnect();  // otherwise each restart of the SDK would load the scene again
        LoadLater(app, name);
    });
    return true;
}

void RegisterFirstScene(TypeRegistry& types) { AddComponent<Spinner>(types, "Start.Spinner"); }
