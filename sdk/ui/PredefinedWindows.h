#pragma once

#include "sdk/core/BackRequest.h"
#include "sdk/ui/ModalWindow.h"

namespace Veltrane::UI {

/// The window that covers all others while the program is busy. Get it with
/// `Core::UI->GetWindow<IActivityWindow>()`.
class IActivityWindow : public virtual IWindow {};

class ILoadingWindow : public virtual IWindow {
public:
    virtual float LoadingProgress() const = 0;
    virtual void SetLoadingProgress(float value) = 0;
};

/// Covers all other windows while the program is busy, and blocks touches and the back key. The
/// ActivityService shows and hides it.
class ActivityWindow : public ModalWindow,
                       public virtual IActivityWindow,
                       public virtual IBackRequestHandler {
public:
    static void Describe(TypeBuilder<ActivityWindow>& type);
    static constexpr int RenderingLayer = 0x3FFFFFFF;  ///< above every other window
    int RenderLayer() const override { return RenderingLayer; }
    void ProcessBackRequest() override;

    using ModalWindow::Show;
    void Show(const ShowArgs& args) override;  ///< starts at once, without the WindowQueue
};

/// Covers the game while it loads.
class LoadingWindow : public ModalWindow, public virtual ILoadingWindow {
public:
    static void Describe(TypeBuilder<LoadingWindow>& type);
    float LoadingProgress() const override { return loadingProgress; }
    void SetLoadingProgress(float value) override { loadingProgress = value; }

private:
    float loadingProgress = 0;  ///< 0 to 1; values outside this range are stored, but LoadingBar clamps them
};

/// A progress bar inside a loading window: its rectangle becomes wider with the window's progress.
class LoadingBar : public Component {
public:
    void OnFrame() override;
};

class IMessageDialog;
class IMessageDialogWindow;

/// An older way to get these windows. Each function searches for its window, and returns null if it isn't
/// registered.
struct PredefinedWindows {
    [[deprecated("Use GetWindow<ILoadingWindow>()")]] ILoadingWindow* LoadingWindow() const;
    [[deprecated("Use GetWindow<IActivityWindow>()")]] IWindow* ActivityWindow() const;
    // These two functions are defined in sdk/dialogs, because they return windows from there
    [[deprecated("Use GetWindow<IMessageDialogWindow>()")]] IMessageDialog* MessageDialog() const;
    [[deprecated("Use GetWindow<IMessageDialogWindow>()")]] IMessageDialogWindow* MessageDialogWindow() const;
};

}  // namespace Veltrane::UI
