/*
 * Adds to UIElement what a window needs as a member of a Hierarchy: a key, a pool of copies, and
 * steps that keep focus, lists and shared signals up to date. Binding ties the window to a
 * hierarchy, and Unregister undoes this. Show and Hide pass a request to the base class, and the
 * overrides for its stages, such as OnWillShow or HideFailed, add the window's part.
 * ParentHierarchy() is null for an unbound window and may become null between two stages, so it is
 * tested again and again.
 */
#include "sdk/ui/Window.h"

#include "platform/canvas/ElementGroup.h"
#include "platform/core/TypeRegistry.h"
#include "platform/scene/World.h"
#include "sdk/log/Log.h"
#include "sdk/ui/Hierarchy.h"
#include "sdk/ui/SafeAreaStretch.h"
#include "sdk/ui/WindowsPools.h"

namespace Veltrane::UI {

void Window::Describe(TypeBuilder<Window>& type) {
    type.Field<&Window::alternativeCanvas>()
        .Field<&Window::groupIdentifier>()
        .Field<&Window::key>()
        .Field<&Window::useWindowPool>()
        .Method("Drop", &Window::Drop)
        .Method("SetKey", &Window::SetKey);
}

void Window::LogElementEvent(const std::string& message) const {
    Log::InfoFormat("[ui] Window '{0}' -- '{1}'.", key, message);
}

// The origin of a pool passes requests on to its copies

Window* Window::GetLastWindowInstance() {
    // The last copy in use answers for the origin. With three copies in use, a hide goes to the
    // third. The result is null if there is none.
    if (!IsPoolOrigin()) return this;
    auto pool = ParentHierarchy() ? ParentHierarchy()->Pools().GetWindowPool(*this) : nullptr;
    return pool && !pool->InstancesInUse().empty() ? pool->InstancesInUse().back().Get() : nullptr;
}

// For an origin, each call requests a copy from the pool, so Show calls this once for each
// request.
Window& Window::GetNewWindowInstance() {
    if (!IsPoolOrigin()) return *this;
    auto instance = ParentHierarchy() ? ParentHierarchy()->Pools().GetPooledWindowInstance(*this) : nullptr;
    if (!instance) throw ArgumentError("Could not create instance of origin window with key: " + key + ".");
    return *instance;
}

void Window::Show(const ShowArgs& args) {
    // The copy isn't an origin itself, so the nested call goes on to UIElement::Show. An origin
    // whose object is ending takes no more copies.
    if (IsPoolOrigin() && !Owner().IsEnding()) {
        GetNewWindowInstance().Show(args);
    } else {
        UIElement::Show(args);
    }
}

void Window::Hide(const HideArgs& args) {
    auto instance = GetLastWindowInstance();
    if (!instance) {
        throw ArgumentError(
            "Methods of a window using pooling cannot be used while there are no active instances.");
    }
    if (instance != this) {
        instance->Hide(args);
    } else if (isInstance && IsHidden() && !HasRequestInFlight()) {
        // The copy isn't visible yet: the request to show it still waits in the queue. Returning the copy to
        // its pool removes that request.
        Unregister();
        // This path doesn't reach UIElement::Hide, so the success has to be reported here.
        args->OnSuccessCallback();
    } else {
        UIElement::Hide(args);
    }
}

// Steps of a request to show, hide or enable: these overrides also update the window manager's lists and
// raise its events

void Window::ShowFailed(const ShowArgs& args) {
    UIElement::ShowFailed(args);
    // OnWillShow may already have allowed input for the transition that has now failed.
    SetInputAllowed(false);
    RequestFailed();
}

void Window::HideFailed(const HideArgs& args) {
    UIElement::HideFailed(args);
    RequestFailed();
}

/// Removes the window from the hierarchy's lists. But if the request failed because the opposite request
/// interrupted it, for example a show during a hide, the window stays in the lists.
void Window::RequestFailed() {
    if (!ParentHierarchy()) return;
    ParentHierarchy()->FocusOrder().EndTransition(*this);
    if (!HasRequestInFlight()) ParentHierarchy()->RemoveFromLists(*this);
}

void Window::HideSuccessful(const HideArgs& args) {
    // Keep the hierarchy: if this is a copy from a pool, the next call sets ParentHierarchy() to null.
    auto bound = ParentHierarchy();
    UIElement::HideSuccessful(args);
    if (!bound) return;
    bound->WindowWasHidden(*this);
    LogElementEvent(
        "Hierarchy operations related to the hidden window completed. Will invoke the "
        "PostHiddenInHierarchyCompleted event.");
    PostHiddenInHierarchyCompleted.RaiseLogged(ListenerError);
    // OnWillHide began this transition. It ends here and not in OnHidden, so that the hierarchy
    // has dealt with the hidden window first.
    bound->FocusOrder().EndTransition(*this);
}

void Window::Enable(const EnableArgs& args) {
    LogElementEvent("Internal Enable call");
    if (args->IsTerminated()) return;
    // While a modal window locks the hierarchy, the request is terminated and not postponed.
    // OverrideHierarchyLock lets it through.
    if (!IsLocked() || args->OverrideHierarchyLock) {
        UIElement::Enable(args);
        return;
    }
    LogElementEvent("Enable could not be executed because of current hierarchy state.");
    args->Terminate();
}

bool Window::IsLocked() const { return ParentHierarchy() && ParentHierarchy()->IsLockedByModal(); }

void Window::OnWillShow() {
    if (ParentHierarchy()) ParentHierarchy()->UpdateRenderQueue(*this);
    // Players can press a button as soon as they see it, although IsEnabled() is only true after the
    // transition.
    SetInputAllowed(!IsLocked());
    WillShow().RaiseLogged(ListenerError);
    // Read after the listeners have run, because one of them may have unregistered the window.
    if (auto bound = ParentHierarchy()) {
        bound->Events().WindowWillShow.RaiseLogged(ListenerError, *this);
        bound->FocusOrder().BeginTransition(*this);
    }
    LogElementEvent("Will show");
}

void Window::OnWillHide() {
    // Input ends with the start of the transition, so that players can't press a button on a
    // window that is going away.
    SetInputAllowed(false);
    WillHide().RaiseLogged(ListenerError);
    if (auto bound = ParentHierarchy()) {
        bound->Events().WindowWillHide.RaiseLogged(ListenerError, *this);
        bound->FocusOrder().BeginTransition(*this);
    }
    LogElementEvent("Will hide");
}

void Window::OnShown() {
    Shown().RaiseLogged(ListenerError);
    if (auto bound = ParentHierarchy()) {
        bound->Events().WindowShown.RaiseLogged(ListenerError, *this);
        bound->FocusOrder().EndTransition(*this);
    }
    LogElementEvent("Shown");
}

void Window::OnHidden() {
    Hidden().RaiseLogged(ListenerError);
    if (isInstance && ParentHierarchy()) ParentHierarchy()->Pools().ReleasePooledWindow(*this);
    LogElementEvent("Hidden");
}

void Window::SetInputAllowed(bool allowed) {
    // Null until InitializeInternal has run, and also afterwards if the window has no
    // ElementGroup.
    if (!elementGroup) return;
    elementGroup->SetInteractable(allowed);
    elementGroup->SetBlocksTouches(allowed);
}

void Window::OnEnabled() {
    SetInputAllowed(true);
    if (ParentHierarchy()) ParentHierarchy()->Events().WindowEnabled.RaiseLogged(ListenerError, *this);
    Enabled().RaiseLogged(ListenerError);
    LogElementEvent("Enabled");
}

void Window::OnDisabled() {
    SetInputAllowed(false);
    if (ParentHierarchy()) ParentHierarchy()->Events().WindowDisabled.RaiseLogged(ListenerError, *this);
    Disabled().RaiseLogged(ListenerError);
    LogElementEvent("Disabled");
}

// Register and unregister the window, and change its key

void Window::OnDisable() {
    // OnDisable also runs when the object is merely switched off. Such a window stays registered.
    if (Owner().IsEnding()) Unregister();
    UIElement::OnDisable();
}

void Window::Unregister() {
    auto bound = ParentHierarchy();
    if (!bound) return;
    if (useWindowPool) bound->Pools().ReleasePooledWindow(*this);
    // Releasing a copy clears its hierarchy, and then there is nothing left to remove. An origin
    // or a window without a pool is still bound here.
    if (ParentHierarchy()) bound->RemoveWindow(key);
}

void Window::InitializeInternal() {
    UIElement::InitializeInternal();
    elementGroup = Find<platform::ElementGroup>();
    // Input stays off until OnWillShow or OnEnabled allows it.
    SetInputAllowed(false);
}

void Window::BindToHierarchyInternal(Hierarchy& parent, int layer, bool resetWindowPosition) {
    // Noted first, before the steps below can move the object. LoadAndRegisterWindow clears it
    // again, because its windows belong to no scene.
    sourceScene = Owner().InScene() ? Owner().InScene()->Name() : "";
    UIElement::BindToHierarchyInternal(parent, layer, resetWindowPosition);
    SetHierarchy(&parent);
    parent.AssignWindow(*this);
    if (resetWindowPosition) Owner().SetLocalPosition({});
    StretchToScreen();
    // A copy is bound in the same way, but must not start a pool of its own.
    if (IsPoolOrigin()) parent.Pools().GetOrCreateWindowPool(*this);
}

void Window::StretchToScreen() {
    for (auto stretch : Owner().FindAllBelow<SafeAreaStretch>(true)) stretch->Apply(*this);
}

// A bound window keeps its old key without a message if the new one is refused, for example
// because another window has it. An unbound window accepts any key, which BindAndFile checks
// later.
void Window::SetKey(const std::string& newKey) {
    if (ParentHierarchy() && !ParentHierarchy()->IsValidWindowKey(newKey)) return;
    ChangeKey(newKey);
    LogElementEvent("New key set");
}

// Doesn't check the key. Listeners receive the old and the new one, for example "Shop" and
// "ShopSale", and the window already has the new key when they run.
void Window::ChangeKey(std::string newKey) {
    auto oldKey = std::exchange(key, std::move(newKey));
    keyChanged.RaiseLogged(ListenerError, oldKey, key);
}

void Window::Drop() {
    LogElementEvent("Drop requested.");
    if (ParentHierarchy()) ParentHierarchy()->DropWindow(*this);
}

// Hides the window without waiting in the queue. `callback` is added for both outcomes, so that
// the caller can go on even if the hide fails.
void Window::DropInternal(Callback callback) {
    auto args = std::make_shared<HideCallArgs>();
    args->SkipQueue = true;
    args->TriggerHierarchyEvents = false;
    args->SuccessCallback.Add(callback);
    args->FailCallback.Add(callback);
    Hide(args);
}

// Adds the types to the registry, whereas UIService::RegisterWindow files a single window object.
void RegisterWindow(TypeRegistry& types) {
    types.AddInterface<IWindow, IUIElement>("Veltrane.UI.IWindow");
    types.AddInterface<IFocusable, IWindow>("Veltrane.UI.IFocusable");
    types.AddInterface<IHistoryTrigger, IWindow>("Veltrane.UI.IHistoryTrigger");
    AddComponent<Window, UIElement, IWindow>(types, "Veltrane.UI.Window");
}

}  // namespace Veltrane::UI
