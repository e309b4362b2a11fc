/*
 * Implements the busy and loading windows, and finds them through their interfaces. Progress is
 * polled, not pushed: SetLoadingProgress() only stores a number in the window, and LoadingBar
 * reads it in its next OnFrame().
 */
#include "sdk/ui/PredefinedWindows.h"

#include <algorithm>

#include "platform/canvas/Rectangle.h"
#include "platform/core/TypeRegistry.h"
#include "sdk/core/Core.h"
#include "sdk/log/Log.h"
#include "sdk/ui/IUIService.h"

namespace Veltrane::UI {

void ActivityWindow::Describe(TypeBuilder<ActivityWindow>& type) {
    type.FormerlyKnownAs("Veltrane.UI.DefinedWindows.ActivityWindow");
}

void LoadingWindow::Describe(TypeBuilder<LoadingWindow>& type) {
    type.Method("SetLoadingProgress", &LoadingWindow::SetLoadingProgress);
}

void ActivityWindow::ProcessBackRequest() {
    // Only logs the request and hides nothing, so the back key can't end the activity.
    Log::Info("ActivityWindow is blocking back requests during an activity.");
}

void ActivityWindow::Show(const ShowArgs& args) {
    // Must be set before the base class gets the arguments. The caller's object is changed, so the
    // flag stays set there.
    args->SkipQueue = true;
    ModalWindow::Show(args);
}

void LoadingBar::OnFrame() {
    auto window = Owner().FindUpward<ILoadingWindow>();
    // Without a loading window above it, the bar is empty.
    auto progress = window ? std::clamp(window->LoadingProgress(), 0.0f, 1.0f) : 0;
    auto bar = Find<Rectangle>();
    // Only the upper anchor moves. With a lower anchor at x = 0, progress 0.25 covers a quarter of
    // the parent's width.
    bar->SetAnchors(bar->LowerAnchor(), {progress, 1});
}

ILoadingWindow* PredefinedWindows::LoadingWindow() const {
    // Null also while there is no UI service.
    return Core::UI ? Core::UI->GetWindow<ILoadingWindow>() : nullptr;
}

IWindow* PredefinedWindows::ActivityWindow() const {
    return Core::UI ? Core::UI->GetWindow<IActivityWindow>() : nullptr;
}

void RegisterPredefinedWindows(TypeRegistry& types) {
    types.AddInterface<IActivityWindow, IWindow>("Veltrane.UI.PredefinedWindows.IActivityWindow");
    types.AddInterface<ILoadingWindow, IWindow>("Veltrane.UI.PredefinedWindows.ILoadingWindow");
    AddComponent<ActivityWindow, ModalWindow, IActivityWindow>(
        types, "Veltrane.UI.PredefinedWindows.ActivityWindow");
    AddComponent<LoadingWindow, ModalWindow, ILoadingWindow>(types,
                                                             "Veltrane.UI.PredefinedWindows.LoadingWindow");
    AddComponent<LoadingBar>(types, "Veltrane.UI.LoadingBar");
}

}  // namespace Veltrane::UI
