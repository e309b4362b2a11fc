#include "sdk/ui/StandardWindow.h"

#include "platform/core/Text.h"
#include "sdk/ui/Hierarchy.h"

namespace Veltrane::UI {

void StandardWindow::Describe(TypeBuilder<StandardWindow>& type) {
    type.Field("supportsSimultaneousTransition", &StandardWindow::supportsSimultaneousTransition);
}

void StandardWindow::RunExecuteShow(const ShowArgs& args) {
    if (!ParentHierarchy()) {
        args->Terminate();
        return;
    }
    Ref<StandardWindow> self(this);  // both may be called after the window has gone
    auto continueTransition = [self, args] {
        auto& window = *self.Held();
        if (!window.ParentHierarchy() || window.ParentHierarchy()->GetHistoryPosition(window) < 0)
            args->Terminate();
        if (!args->IsTerminated()) window.ExecuteShow(args);
    };
    auto fail = [self, args] {
        auto& window = *self.Held();
        if (window.ParentHierarchy()) window.ParentHierarchy()->RemoveWindowFromHistory(window);
        window.ShowFailed(args);
    };
    ParentHierarchy()->RegisterHistoryTriggerShow(*this, continueTransition, fail);
}

void StandardWindow::ShowSuccessful(const ShowArgs& args) {
    if (ParentHierarchy()) {
        ParentHierarchy()->ShowTransitionFinished(*this, *args);
        if (args->ClearHistoryWhenShown) ParentHierarchy()->RebuildWindowHistory(*this);
    }
    FocusableWindow::ShowSuccessful(args);
}

void StandardWindow::ShowFailed(const ShowArgs& args) {
    FocusableWindow::ShowFailed(args);
    if (ParentHierarchy()) ParentHierarchy()->ShowTransitionFinished(*this, *args);
}

void StandardWindow::ExecuteHide(const HideArgs& args) {
    args->UnfocusAtStart = false;
    FocusableWindow::ExecuteHide(args);
    // The window below begins to come back while this one is still on its way out.
    if (!args->IsTerminated() && !args->SkipTransition && ParentHierarchy()) {
        ParentHierarchy()->HistoryTriggerHide(*this, *args);
    }
}

void StandardWindow::HideSuccessful(const HideArgs& args) {
    if (auto bound = ParentHierarchy()) {
        if (args->SkipTransition) bound->HistoryTriggerHide(*this, *args);
        bound->HideTransitionFinished(*this);
    }
    FocusableWindow::HideSuccessful(args);
}

void StandardWindow::HideFailed(const HideArgs& args) {
    FocusableWindow::HideFailed(args);
    if (ParentHierarchy()) ParentHierarchy()->HideTransitionFinished(*this);
}

// Another window takes or leaves the top

void StandardWindow::ReactOnShowCall(IHistoryTrigger& newTopWindow, Callback continueTransition,
                                     Callback failAction) {
    waitingForPrevious.Disconnect();
    if (ParentHierarchy())
        ParentHierarchy()->CancelReturn(*this);  // the new top came back before this one did

    auto args = std::make_shared<HideCallArgs>();
    args->SkipQueue = true;
    args->CallType = CallType::History;
    args->CallSourceWindow = Ref<IWindow>(&newTopWindow);
    args->FailCallback.Add(std::move(failAction));
    if (supportsSimultaneousTransition && newTopWindow.SupportsSimultaneousTransition()) {
        LogElementEvent(Format("will hide simultaneously with the show of window {0}.", newTopWindow.Key()));
        Hide(args);
        continueTransition();
        return;
    }
    LogElementEvent(Format("will hide triggering show of window  {0}.", newTopWindow.Key()));
    if (IsHidden()) {
        continueTransition();
    } else {
        args->SuccessCallback.Add(std::move(continueTransition));
        Hide(args);
    }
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

}  // namespace Veltrane::UI
