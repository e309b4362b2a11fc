#pragma once

#include "sdk/ui/FocusableWindow.h"

namespace Veltrane::UI {

/// A window in the back history, mostly a full screen. Showing it hides the previous one, and hiding it shows
/// the previous one again:
///
///     B.Show() over A      history [A] → [A, B]; A hides, then B shows; A stays in the history
///     B.Hide()             history [A, B] → [A]; B hides, then A shows again
///
/// If both windows support simultaneous transitions, one shows while the other hides.
class StandardWindow : public FocusableWindow, public virtual IHistoryTrigger {
public:
    // Loaded from the window's template or scene
    bool supportsSimultaneousTransition = false;
    static void Describe(TypeBuilder<StandardWindow>& type);

    void ReactOnShowCall(IHistoryTrigger& newTopWindow, Callback continueTransition,
                         Callback failAction) override;
    void ReactOnHideCall(IHistoryTrigger& previousTopWindow) override;
    bool SupportsSimultaneousTransition() const override { return supportsSimultaneousTransition; }
    bool HidesWhenNextWindowShows() const override { return true; }

protected:
    void RunExecuteShow(const ShowArgs& args) override;
    void ShowSuccessful(const ShowArgs& args) override;
    void ShowFailed(const ShowArgs& args) override;
    void ExecuteHide(const HideArgs& args) override;
    void HideSuccessful(const HideArgs& args) override;
    void HideFailed(const HideArgs& args) override;

private:
    void ContinueShow(const ShowArgs& args);
    void GiveUpShow(const ShowArgs& args);
    HideArgs MakeRoomFor(IHistoryTrigger& newTopWindow);
    void LeaveHistory(const HideCallArgs& args);
    void EnableAsTop(IWindow& previousTopWindow);

    /// True once the current hide has called BackHistory::TriggerHide().
    bool hasLeftHistory = false;
    /// Enables this window once the window that was on top before it is hidden.
    ScopedConnection waitingForPrevious;
};

}  // namespace Veltrane::UI
