#include "platform/app/App.h"
#include "platform/core/TypeSource.h"
#include "sdk/core/Core.h"
#include "sdk/ui/IUIService.h"
#include "sdk/ui/PredefinedWindows.h"
#include "sdk/ui/WaitForWindow.h"

using namespace platform;

namespace {

/// Shows the loading window until the SDK has started. Then it opens the scene's windows.
class Opening : public Component {
public:
    static void Describe(TypeBuilder<Opening>& type) {
        type.Field<&Opening::windows>().Method("Leave", &Opening::Leave);
    }

    std::vector<std::string> windows;  ///< keys of the windows to open, from back to front

    void OnStart() override { StartRoutine(Open(*this)); }
    static void Leave() { App::Current().Quit(); }

private:
    static Routine Open(Opening& opening) {
        auto loading = Core::UI ? Core::UI->GetWindow<Veltrane::UI::ILoadingWindow>() : nullptr;
        if (loading) loading->ShowWithoutTransition();
        co_yield Until([] { return Core::IsInitialized(); });
        if (loading) {
            loading->SetLoadingProgress(1);
            co_yield NextFrame();  // so that the full bar is seen
            co_yield Veltrane::UI::WaitForWindowHide(loading);
        }
        for (auto& key : opening.windows) Core::UI->ShowWindow(key);
    }
};

}  // namespace

void RegisterOpening(TypeRegistry& types) { AddComponent<Opening>(types, "Start.Opening"); }
