#include "sdk/ui/StandardWindow.h"

#include "platform/core/Text.h"
#include "platform/core/TypeRegistry.h"
#include "sdk/ui/Hierarchy.h"

namespace Veltrane::UI {

void StandardWindow::Describe(TypeBuilder<StandardWindow>& type) {
    type.Field<&StandardWindow::supportsSimultaneousTransition>();
}

void StandardWindow::RunExecuteShow(const ShowArgs& args) {
    if (!ParentHierarchy()) {
        args->Terminate();
        ExecuteShow(args);
        return;
    }
    Ref<StandardWindow> self(this);  // the callbacks may run after the window's destruction
    ParentHierarchy()->History().TriggerShow(
        *this, [self, args] { self.Held()->ContinueShow(args); },
        [self, args] { self.Held()->GiveUpShow(args); });
}

/// Continues a show that had to wait for the window below. That window is hidden now, or it hides while this
/// one shows.
void StandardWindow::ContinueShow(const ShowArgs& args) {
    if (ShowInFlight() != args || !IsAboutToShow()) return;
    auto bound = ParentHierarchy();
    auto isInHistory = bound && bound->History().PositionOf(*this) >= 0;
    if (!isInHistory) args->Terminate();
    RunStep([&] { ExecuteShow(args); });
    if (bound && !isInHistory) bound->History().ShowFinished(*this, *args);
}

/// Ends the show because the window below stays visible, or because another window became the top of the
/// history before this one could be shown.
void StandardWindow::GiveUpShow(const ShowArgs& args) {
    if (ShowInFlight() != args || !IsAboutToShow()) return;
    if (ParentHierarchy()) ParentHierarchy()->History().Remove(*this);
    RunStep([&] { ShowFailed(args); });
}

void StandardWindow::ShowSuccessful(const ShowArgs& args) {
    if (ParentHierarchy()) {
        ParentHierarchy()->History().ShowFinished(*this, *args);
        if (args->ClearHistoryWhenShown) ParentHierarchy()->History().Rebuild(*this);
    }
    FocusableWindow::ShowSuccessful(args);
}

void StandardWindow::ShowFailed(const ShowArgs& args) {
    FocusableWindow::ShowFailed(args);
    if (ParentHierarchy()) ParentHierarchy()->History().ShowFinished(*this, *args);
}

void StandardWindow::ExecuteHide(const HideArgs& args) {
    args->UnfocusAtStart = false;
    hasLeftHistory = false;
    FocusableWindow::ExecuteHide(args);
    // Leaves the history now, not at the end of the hide: the window below may show while this one is still
    // hiding.
    if (GoesOn(args)) LeaveHistory(*args);
}

void StandardWindow::HideSuccessful(const HideArgs& args) {
    // Without a transition, FocusableWindow::ExecuteHide() calls this function. So the window hasn't left the
    // history yet.
    if (!hasLeftHistory) LeaveHistory(*args);
    if (ParentHierarchy()) ParentHierarchy()->History().HideFinished(*this);
    FocusableWindow::HideSuccessful(args);
}

void StandardWindow::LeaveHistory(const HideCallArgs& args) {
    hasLeftHistory = true;
    if (ParentHierarchy()) ParentHierarchy()->History().TriggerHide(*this, args);
}

void StandardWindow::HideFailed(const HideArgs& args) {
    FocusableWindow::HideFailed(args);
    if (ParentHierarchy()) ParentHierarchy()->History().HideFinished(*this);
}

// Hide for a new top window of the history, and show again when that window hides

void StandardWindow::ReactOnShowCall(IHistoryTrigger& newTopWindow, Callback continueTransition,
                                     Callback failAction) {
    waitingForPrevious.Disconnect();
    // The history may have queued a request to show this window again. That request is outdated, because
    // another window becomes the top.
    if (ParentHierarchy()) ParentHierarchy()->Queue().CancelReturnOf(*this);
    if (IsAboutToShow()) {
        GiveUpShow(ShowArgs(ShowInFlight()));
        if (ParentHierarchy()) ParentHierarchy()->History().KeepBelow(newTopWindow, *this);
    }

    if (supportsSimultaneousTransition && newTopWindow.SupportsSimultaneousTransition()) {
        LogElementEvent(Format("will hide simultaneously with the show of window {0}.", newTopWindow.Key()));
        if (!IsHidden() && !IsHiding()) Hide(MakeRoomFor(newTopWindow));
        continueTransition();
        return;
    }
    LogElementEvent(Format("will hide triggering show of window  {0}.", newTopWindow.Key()));
    if (IsHidden()) {
        continueTransition();
        return;
    }
    auto args = IsHiding() ? HideInFlight() : MakeRoomFor(newTopWindow);
    args->SuccessCallback.Add(continueTransition);
    args->FailCallback.Add([self = Ref<StandardWindow>(this), continueTransition, failAction] {
        // The hide fails if this window is shown again, or if it is removed. If it is removed, the new top
        // window is still shown.
        auto& goOn = self.Held()->IsShowing() ? failAction : continueTransition;
        goOn();
    });
    if (!IsHiding()) Hide(args);
}

HideArgs StandardWindow::MakeRoomFor(IHistoryTrigger& newTopWindow) {
    auto args = std::make_shared<HideCallArgs>();
    args->SkipQueue = true;
    args->CallType = CallType::History;
    args->CallSourceWindow = Ref<IWindow>(&newTopWindow);
    args->SuccessCallback.Add([self = Ref<StandardWindow>(this)] {
        auto bound = self.Held()->ParentHierarchy();
        // If the new top window was removed during this hide, this window is the top again and is shown.
        if (bound && bound->History().Top() == self.Held()) bound->History().BringBackTop();
    });
    return args;
}

void StandardWindow::ReactOnHideCall(IHistoryTrigger& previousTopWindow) {
    auto args = std::make_shared<ShowCallArgs>();
    args->CallType = CallType::History;
    args->CallSourceWindow = Ref<IWindow>(&previousTopWindow);
    if (supportsSimultaneousTransition && previousTopWindow.SupportsSimultaneousTransition()) {
        LogElementEvent(Format("will show simultaneously during {0} window hide.", previousTopWindow.Key()));
        if (IsVisible()) {
            EnableAsTop(previousTopWindow);
        } else {
            args->SkipQueue = true;
            Show(args);
        }
        return;
    }
    LogElementEvent(Format("will show after {0} window hide.", previousTopWindow.Key()));
    if (!IsVisible()) {
        Show(args);
    } else if (previousTopWindow.IsHidden()) {
        Enable();
    } else {
        Ref<IWindow> previous(&previousTopWindow);
        waitingForPrevious = previousTopWindow.Hidden().Add([this, previous] {
            waitingForPrevious.Disconnect();
            if (IsVisible()) EnableAsTop(*previous.Held());
        });
    }
}

void StandardWindow::EnableAsTop(IWindow& previousTopWindow) {
    auto args = std::make_shared<EnableCallArgs>();
    args->CallType = EnableCallType::History;
    args->CallSourceWindow = Ref<IWindow>(&previousTopWindow);
    Enable(args);
}

void RegisterStandardWindow(TypeRegistry& types) {
    AddComponent<StandardWindow, FocusableWindow, IHistoryTrigger>(types, "Veltrane.UI.StandardWindow");
}

}  // namespace Veltrane::UI
