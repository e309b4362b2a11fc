#pragma once

#include "sdk/ui/FocusableWindow.h"

namespace Veltrane::UI {

/// A full screen in the back history: showing it hides the one before it, hiding it brings that one back.
///
///     B.Show() over A      history [A] → [A, B]; A hides, then B shows; A stays in the history
///     B.Hide()             history [A, B] → [A]; B hides, then A shows again
///
/// Two windows that both support simultaneous transitions do both steps at the same time.
class StandardWindow : public FocusableWindow, public virtual IHistoryTrigger {
public:
    // Authored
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

    bool hasLeftHistory = false;          ///< by the hide in flight
    ScopedConnection waitingForPrevious;  ///< to be hidden, before this one takes input again
};

}  // namespace Veltrane::UI
