#include "sdk/ui/RegisterTypes.h"

#include "platform/core/TypeRegistry.h"
#include "sdk/ui/ActivityService.h"
#include "sdk/ui/FreeWindow.h"
#include "sdk/ui/HudWindow.h"
#include "sdk/ui/PredefinedWindows.h"
#include "sdk/ui/SafeAreaStretch.h"
#include "sdk/ui/StandardWindow.h"
#include "sdk/ui/UIService.h"
#include "sdk/ui/WindowGroup.h"

namespace Veltrane::UI {

void RegisterUITypes(TypeRegistry& types) {
    types.InAssembly("Core.UI");
    types.AddInterface<IUIElement>("Veltrane.UI.IUIElement");
    types.AddInterface<IWindow, IUIElement>("Veltrane.UI.IWindow");
    types.AddInterface<IFocusable, IWindow>("Veltrane.UI.IFocusable");
    types.AddInterface<IHistoryTrigger, IWindow>("Veltrane.UI.IHistoryTrigger");
    types.AddInterface<IActivityWindow, IWindow>("Veltrane.UI.PredefinedWindows.IActivityWindow");
    types.AddInterface<ILoadingWindow, IWindow>("Veltrane.UI.PredefinedWindows.ILoadingWindow");

    types.Add<UIElement, IUIElement>("Veltrane.UI.UIElement");
    AddComponent<Window, UIElement, IWindow>(types, "Veltrane.UI.Window");
    AddComponent<FocusableWindow, Window, IFocusable>(types, "Veltrane.UI.FocusableWindow");
    AddComponent<StandardWindow, FocusableWindow, IHistoryTrigger>(types, "Veltrane.UI.StandardWindow");
    AddComponent<ModalWindow, FocusableWindow>(types, "Veltrane.UI.ModalWindow");
    AddComponent<FreeWindow, FocusableWindow>(types, "Veltrane.UI.FreeWindow");
    AddComponent<HudWindow, Window>(types, "Veltrane.UI.HudWindow");
    AddComponent<ActivityWindow, ModalWindow, IActivityWindow>(
        types, "Veltrane.UI.PredefinedWindows.ActivityWindow");
    AddComponent<LoadingWindow, ModalWindow, ILoadingWindow>(types,
                                                             "Veltrane.UI.PredefinedWindows.LoadingWindow");
    AddComponent<SafeAreaStretch>(types, "Veltrane.UI.SafeAreaStretch");
    AddComponent<WindowGroup>(types, "Veltrane.UI.Internal.WindowGroup");
    AddComponent<PurgeableUIHierarchy>(types, "Veltrane.UI.Internal.PurgeableUIHierarchy");

    types.Add<CanvasConfiguration>("Veltrane.UI.Configuration.CanvasConfiguration");
    types.Add<PredefinedWindowConfiguration>(
        "Veltrane.UI.PredefinedWindows.Configuration.PredefinedWindowConfiguration");
    types.Add<PredefinedWindowsConfiguration>(
        "Veltrane.UI.PredefinedWindows.Configuration.PredefinedWindowsConfiguration");
    types.Add<UIConfigNode>("Veltrane.UI.Configuration.UIConfigNode");
    types.Add<UICommands>("Veltrane.UI.UICommands");

    types.AddInterface<IUIService, ICoreService>("Veltrane.UI.IUIService");
    types.Add<UIService, AsyncCoreService, IUIService>("Veltrane.UI.UIService");
    types.Add<ActivityConfig>("Veltrane.ActivityConfig");
    types.AddInterface<IActivityService, ICoreService>("Veltrane.IActivityService");
    types.Add<ActivityService, AsyncCoreService, IActivityService>("Veltrane.ActivityService");
}

}  // namespace Veltrane::UI
