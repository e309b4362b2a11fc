/*
 * Runs the window manager from start to shutdown and serves requests that name a window by its
 * key. Initialize reads the configuration, builds the root object with a hierarchy, loads the
 * preset windows, and then subscribes to the events that lead to LookForNewWindows and
 * CheckBackKey. Windows enter the hierarchy through BindAndFile, whether they are preloaded, found
 * in a scene or passed in by a caller, and are initialized after that. HasStarted and
 * LookForNewWindows test `root` to see whether the service runs. Lookups test `hierarchy` instead,
 * which is still there after TakeDown.
 */
#include "sdk/ui/UIService.h"

#include <ranges>

#include "platform/canvas/EventSystem.h"
#include "platform/canvas/Raycaster.h"
#include "platform/core/TypeRegistry.h"
#include "platform/input/Input.h"
#include "platform/resources/Resources.h"
#include "sdk/config/Config.h"
#include "sdk/core/BackKeyHold.h"
#include "sdk/core/Core.h"
#include "sdk/core/ServiceAttributes.h"
#include "sdk/core/StateService.h"
#include "sdk/host/BehaviourHost.h"
#include "sdk/json/Exceptions.h"
#include "sdk/log/EventMethodAttribute.h"
#include "sdk/log/Log.h"
#include "sdk/ui/CanvasHierarchy.h"
#include "sdk/ui/HudWindow.h"
#include "sdk/ui/PredefinedWindows.h"
#include "sdk/ui/TransformHierarchy.h"
#include "sdk/ui/WindowGroup.h"
#include "sdk/util/Platform.h"

namespace Veltrane::UI {

void IUIService::Describe(TypeBuilder<IUIService>& type) {
    type.With(ServiceTypeKeyAttribute{"servicesFacade/servicesConfig/uiModuleType", "Veltrane.UI.UIService"})
        .With(ServiceInitializationConfigurationAttribute{true});
}

// Initialize uses Core::BehaviourHost without a null check, so the host service is declared as
// required. The other two services only affect the order of the start.
void UIService::Describe(TypeBuilder<UIService>& type) {
    type.FormerlyKnownAs("Veltrane.UI.UIModule")
        .With(RequiredServicesAttribute::Of<Host::IBehaviourHostService>())
        .With(InitializeAfterServicesAttribute{
            {"Veltrane.ILoggerConfiguratorService", "Veltrane.Localization.ILocalizationService"}});
}

// Start and stop the service

void UIService::Initialize(std::function<void(bool)> callback) {
    Log::Info("[ui] Starting Initialization of UI service...");
    // The pools and the configuration come first, because BuildRoot hands both to the hierarchy.
    pools.Initialize();
    config = Core::Config->GetConfigNode<UIConfigNode>();
    config->UpgradeVersion();
    config->Validate();
    BuildRoot();
    // If one of these steps throws, TakeDown removes what has been built so far, and the error
    // goes on to the caller. `callback` isn't called in that case.
    try {
        PreloadWindows();
        SearchScenesForWindows();
    } catch (...) {
        TakeDown();
        throw;
    }
    // Connected last, when the steps that may throw are over and the windows exist.
    frames = Core::BehaviourHost->FrameUpdate().Add(this, &UIService::CheckBackKey);
    callback(true);
}

void UIService::BuildRoot() {
    root = World::Current().Create("Core UI");
    root->SetLayer(config->uiLayer);
    root->SetPosition(config->instantiateAtPosition);
    // Loaded windows are created below the root, so it has to outlive scene changes. Otherwise the
    // next load would take them along.
    root->KeepThroughLoads();
    if (config->useCanvasHierarchy) {
        hierarchy = std::make_unique<CanvasHierarchy>(pools, *root, *config, events);
    } else {
        hierarchy = std::make_unique<TransformHierarchy>(pools, *root, *config, events);
    }
    // The hierarchy unloads windows by calling back here, so its requests also go through the
    // check of the source scene in UnloadAndUnregisterWindow.
    hierarchy->UnloadWindow = [this](Window& window) { UnloadAndUnregisterWindow(&window); };
}

void UIService::PreloadWindows() {
    // A path without a template only logs a warning, and the remaining paths are still loaded.
    for (auto& path : config->predefinedWindowsConfiguration.preloadedWindowsTemplatesPaths) {
        LoadAndRegisterWindow(path);
    }
}

// Connects LookForNewWindows to the events that can bring new windows. The connections are
// collected in `searches`, so that TakeDown can cut them. SceneLoad needs two of them: the start
// of the states covers the scenes that are open by then, and SceneLoaded covers later ones.
// StateLoad makes one connection, and a scene load alone then starts no search.
void UIService::SearchScenesForWindows() {
    auto search = [this] { LookForNewWindows(); };
    auto onSceneLoads = [&] {
        searches.emplace_back(
            World::Current().SceneLoaded.Add([search](const SceneHandle&, LoadMode) { search(); }));
    };
    // Without a state service, `lookForNewWindowsEvent` isn't read. The search then follows the
    // end of Core's initialization and each scene load.
    if (!Core::States) {
        searches.emplace_back(Core::InitializationSucceeded.Add(search));
        onSceneLoads();
        return;
    }
    switch (config->lookForNewWindowsEvent) {
        case StateEvent::SceneLoad:
            searches.emplace_back(Core::States->StartSucceeded().Add(search));
            onSceneLoads();
            break;
        case StateEvent::StateLoad:
            searches.emplace_back(Core::States->StateLoaded.Add(search));
            break;
        case StateEvent::StateChange:
            searches.emplace_back(Core::States->ActiveStateChanged().Add(
                [search](States::IState*, States::IState*) { search(); }));
            break;
        // Reached by a configured value outside the three cases. Initialize catches the error,
        // takes everything down and throws it again.
        default:
            throw ArgumentOutOfRangeError("lookForNewWindowsEvent");
    }
}

void UIService::Deinitialize(std::function<void()> callback) {
    TakeDown();
    callback();
}

// Serves both a failed start and Deinitialize. Events are disconnected first, so that no scene
// search or key check runs while the windows are being removed.
void UIService::TakeDown() {
    searches.clear();
    frames.Disconnect();
    // While Core shuts down, the windows aren't unloaded one by one. Only the pools and the root
    // are still cleared.
    if (!Core::IsShuttingDown()) {
        for (auto window : hierarchy->GetWindows()) {
            if (!window->SourceScene().empty()) {
                Log::WarningFormat(
                    "Unloading window '{0}' while deinitializing '{1}' which has a source scene: '{2}'. "
                    "Unload the scene before deinitializing Core.",
                    window->Key(), "UIService", window->SourceScene());
            }
            // UnloadAndUnregisterWindow refuses a window that has a source scene. Without this
            // line, such a window would stay registered.
            window->SetSourceScene("");
            UnloadAndUnregisterWindow(window);
        }
    }
    pools.Deinitialize();
    if (root) root->Destroy();  // `hierarchy` is kept, because one of its windows may be the caller
}

// Check whether the back key is pressed

/// Converts the key number in the configuration (`inputSystemBackKeyCode`).
Key UIService::BackKey() const {
    // The numbers of the letter A and of the digits 1 and 0. The digits are numbered in the order 1 to 9, 0.
    constexpr int FirstLetter = 15, FirstDigit = 41, Zero = 50;
    auto number = config->inputSystemBackKeyCode;
    // Counts on from the first key of a range. For example, 17 gives int(Key::A) + 17 - 15, which
    // is two after A, and 49 gives eight after Digit1. This needs a Key enumeration that lists the
    // letters, and the digits 1 to 9, without gaps. Zero is outside the second range and has its
    // own case below.
    auto after = [&](Key first, int firstNumber) { return Key(int(first) + number - firstNumber); };
    if (number >= FirstLetter && number < FirstDigit) return after(Key::A, FirstLetter);
    if (number >= FirstDigit && number < Zero) return after(Key::Digit1, FirstDigit);
    switch (number) {
        case 1:
            return Key::Space;
        case 2:
            return Key::Enter;
        case 3:
            return Key::Tab;
        case Zero:
            return Key::Digit0;
        case 60:
            return Key::Back;
        case 65:
            return Key::Backspace;
        // CheckBackKey takes None as "no key", so a number without a counterpart turns the back
        // key off on platforms other than phones.
        default:
            return Key::None;
    }
}

/// Reads the settings in each frame, because a patch of the configuration may change them.
void UIService::CheckBackKey() {
    auto platform = Platform::Current();
    auto isPhone = platform == Platform::Android || platform == Platform::Amazon;
    if (!(isPhone ? config->enableBackWithSystemButton : config->enableBack)) return;
    // Phones ignore the configured number and use the system's back button.
    auto key = isPhone ? Key::Back : BackKey();
    auto isPressed = key != Key::None && platform::Input::Current().WentDown(key);
    // A press during a hold or while the player is typing is lost, not postponed, because the key
    // is asked anew in each frame.
    if (isPressed && !BackKeyHolds.Any() && !IsTyping()) Core::RequestBack();
}

// Register and unregister windows

bool UIService::HasStarted(const std::string& window) const {
    if (!root) {
        Log::WarningFormat("[ui] Window '{0}' isn't registered: the window manager hasn't started yet.",
                           window);
    }
    return bool(root);
}

// Checks the window and enters it in the hierarchy, but leaves TryInitialize to the caller.
// LookForNewWindows depends on this split: it files the windows of a search before it initializes
// the first one, so that a window can already find the others by key. If the result is false, the
// window hasn't been added or bound.
bool UIService::BindAndFile(Window& window) {
    if (!HasStarted(window.Key())) return false;
    if (window.Owner().IsEnding() || !hierarchy->IsValidWindowKey(window.Key())) return false;
    hierarchy->AddWindow(window);
    window.BindToHierarchy(*hierarchy, Layer(), config->resetWindowPositionAtInit);
    Log::InfoFormat("[ui] Registered a window with key \"{0}\"", window.Key());
    return true;
}

void UIService::RegisterWindow(Window& window) {
    if (BindAndFile(window)) window.TryInitialize();
}

// Takes the window out of the hierarchy without destroying its object. UnloadAndUnregisterWindow
// does both.
void UIService::UnregisterWindow(Window* window) {
    if (!window) {
        Log::Error("Window to unregister is null");
        return;
    }
    window->Unregister();
}

void UIService::UnloadAndUnregisterWindow(Window* window) {
    if (!window) {
        Log::Error("Window to unregister is null");
        return;
    }
    if (!window->SourceScene().empty()) {
        Log::ErrorFormat(
            "Can't unload window '{0}' because it's bound to a scene. If you want to unregister window "
            "that manually register use 'UnregisterWindow'.",
            window->Key());
        return;
    }
    // After UnregisterWindow, this reference tells whether the window still exists. The raw
    // pointer couldn't.
    Ref<Window> held(window);
    UnregisterWindow(window);
    if (held) held->Owner().Destroy();
}

// Copies a template below the root and registers the copy. Returns null if the path is empty, the
// service hasn't started, there is no template, or the window is refused. With `overrideKey`, one
// template can serve several windows, for example "Shop" and "ShopSale".
Window* UIService::LoadAndRegisterWindow(const std::string& resourcesPath, const std::string& overrideKey) {
    if (resourcesPath.empty() || !HasStarted(resourcesPath)) return nullptr;
    auto original = Resources::Current().LoadTemplate(resourcesPath);
    if (!original) {
        Log::WarningFormat("[ui] There is no window template at '{0}'.", resourcesPath);
        return nullptr;
    }
    auto originalWindow = original->Find<Window>();
    if (!originalWindow) {
        Exceptions::Throw(
            ArgumentError(Format("Template '{0}' does not have Window component.", resourcesPath)));
        return nullptr;
    }
    auto& key = overrideKey.empty() ? originalWindow->Key() : overrideKey;
    // Checked with the template, before the copy is made, so that a refused key leaves no object
    // behind in the world.
    if (!hierarchy->IsValidWindowKey(key)) {
        Exceptions::Throw(
            ArgumentError(Format("Window with key '{0}' is already registered in the hierarchy", key)));
        return nullptr;
    }
    auto object = World::Current().Copy(*original, root.Get());
    object->SetName(original->Name());
    auto window = object->Find<Window>();
    // The key must be final before BindAndFile, which files the window under it. ChangeKey doesn't
    // check the key, but that has been done above.
    if (!overrideKey.empty()) window->ChangeKey(overrideKey);
    if (!BindAndFile(*window)) return nullptr;
    // This has to follow BindAndFile, because binding sets the source scene from the object's
    // current scene.
    window->SetSourceScene("");  // so that the window isn't unloaded with a scene
    window->TryInitialize();
    object->SetLocalScale({1, 1, 1});
    return window;
}

void UIService::LookForNewWindows() {
    if (!root) return;  // the service isn't running: the scenes are searched after the start
    std::vector<Window*> found;
    for (auto group : World::Current().FindAll<WindowGroup>()) {
        auto windows = group->GetWindows();
        found.insert(found.end(), windows.begin(), windows.end());
        // The group has done its work. If it stayed, the next search would collect the same
        // windows again.
        group->Destroy();
    }
    // The predicate does the registering. Refused windows, for example those with a key that is
    // already taken, drop out of the list and aren't initialized.
    std::erase_if(found, [&](auto window) { return !BindAndFile(*window); });
    std::vector<Ref<Window>> registered(found.begin(), found.end());
    for (auto& window : registered) {  // initializing a window may remove others
        if (window && !window->Owner().IsEnding() && window->ParentHierarchy()) window->TryInitialize();
    }
    for (auto helper : World::Current().FindAll<PurgeableUIHierarchy>()) helper->Purge();
}

void UIService::CleanUpCanvases() {
    for (auto raycaster : World::Current().FindAll<Raycaster>()) raycaster->GraphicAt({});
}

// Picks the window that answers a back request. Suppose the visible windows are Map, Shop
// (focused) and Toast, from back to front. Toast is tried first, and if it isn't a HUD window with
// a handler, the loop stops at Shop, which is then asked for its handler. If nothing is focused,
// all visible windows are tried, and the result may be null.
IBackRequestHandler* UIService::FocusedBackRequestHandler() const {
    if (!hierarchy) return nullptr;
    auto focused = hierarchy->FocusOrder().Current();
    // HUD windows are never focused. But if one above the focused window handles the back key, for example a
    // message, the player wants to close that one first.
    for (auto window : std::views::reverse(hierarchy->VisibleWindows())) {
        if (window == focused) break;
        auto handler =
            dynamic_cast<HudWindow*>(window) ? dynamic_cast<IBackRequestHandler*>(window) : nullptr;
        if (handler) return handler;
    }
    return dynamic_cast<IBackRequestHandler*>(focused);
}

// Finding windows by type and by key

std::vector<Window*> IUIService::GetWindows(const Type& type) const {
    auto windows = GetWindows();
    // Windows of derived types stay in the list too, not only those of exactly this type.
    std::erase_if(windows, [&](auto window) { return !RuntimeTypeOf(*window).IsAssignableTo(type); });
    return windows;
}

// If several windows match, the first one in the order of GetWindows is returned.
Window* IUIService::GetWindow(const Type& type) const {
    auto all = GetWindows(type);
    return all.empty() ? nullptr : all.front();
}

PredefinedWindows IUIService::PredefinedWindows() const { return {}; }
PredefinedWindows IUIService::DefinedWindows() const { return {}; }

// A result that isn't null means that the key was found, not that the window is visible. The
// request may still wait in the queue, or fail.
Window* UIService::ShowWindow(const std::string& key) {
    auto window = GetWindow(key);
    if (window) window->Show();
    return window;
}

// If the key belongs to the origin of a pool and no copy is in use, Window::Hide throws, and the
// error passes through here.
Window* UIService::HideWindow(const std::string& key) {
    auto window = GetWindow(key);
    if (window) window->Hide();
    return window;
}

// Only a StandardWindow can enter the history; other windows just log an error. `hierarchy` needs
// no null check, because GetWindow finds nothing without it.
void UIService::PushWindowToHistory(const std::string& windowKey) {
    auto window = GetWindow(windowKey);
    if (!window) {
        Log::ErrorFormat("Can't push window '{0}' to the history, because it can't be found in Core!",
                         windowKey);
    } else if (auto trigger = dynamic_cast<StandardWindow*>(window)) {
        hierarchy->History().Add(*trigger);
    } else {
        Log::ErrorFormat("Can't push window '{0}' to the history, because it's not valid history trigger",
                         windowKey);
    }
}

// Here the window comes from the caller, so `hierarchy` may still be null, unlike in
// PushWindowToHistory. Windows of other types are ignored without a message.
void UIService::RemoveWindowFromHistory(IWindow& window) {
    auto trigger = dynamic_cast<StandardWindow*>(&window);
    if (trigger && hierarchy) hierarchy->History().Remove(*trigger);
}

void UICommands::Describe(TypeBuilder<UICommands>& type) {
    type.Method("ShowWindow", &UICommands::ShowWindow, Events::EventMethodAttribute())
        .Method("HideWindow", &UICommands::HideWindow, Events::EventMethodAttribute());
}

// An event in a scene may fire while there is no UI service. The call then has no effect.
void UICommands::ShowWindow(std::string_view windowKey) {
    if (Core::UI) Core::UI->ShowWindow(std::string(windowKey));
}
void UICommands::HideWindow(std::string_view windowKey) {
    if (Core::UI) Core::UI->HideWindow(std::string(windowKey));
}

// The name of UIService must stay equal to the one in IUIService::Describe, which refers to the
// type by this string.
void RegisterUIService(TypeRegistry& types) {
    types.Add<UICommands>("Veltrane.UI.UICommands");
    types.AddInterface<IUIService, IAsyncCoreService>("Veltrane.UI.IUIService");
    types.Add<UIService, AsyncCoreService, IUIService>("Veltrane.UI.UIService");
}

}  // namespace Veltrane::UI
