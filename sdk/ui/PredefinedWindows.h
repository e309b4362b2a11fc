#pragma once

#include "sdk/core/BackRequest.h"
#include "sdk/ui/ModalWindow.h"

namespace Veltrane::UI {

/// Finds the activity window: `Core::UI->GetWindow<IActivityWindow>()`.
class IActivityWindow : public virtual IWindow {};

class ILoadingWindow : public virtual IWindow {
public:
    virtual float LoadingProgress() const = 0;
    virtual void SetLoadingProgress(float value) = 0;
};

/// Covers everything, takes every touch and swallows the back key while the program is busy.
class ActivityWindow : public ModalWindow,
                       public virtual IActivityWindow,
                       public virtual IBackRequestHandler {
public:
    static void Describe(TypeBuilder<ActivityWindow>& type);
    static constexpr int RenderingLayer = 0x3FFFFFFF;  ///< above every other window
    int RenderLayer() const override { return RenderingLayer; }
    void ProcessBackRequest() override;

    using ModalWindow::Show;
    void Show(const ShowArgs& args) override;  ///< never waits for others
};

/// Covers the game while it loads.
class LoadingWindow : public ModalWindow, public virtual ILoadingWindow {
public:
    static void Describe(TypeBuilder<LoadingWindow>& type);
    float LoadingProgress() const override { return loadingProgress; }
    void SetLoadingProgress(float value) override { loadingProgress = value; }

private:
    float loadingProgress = 0;  ///< meant as 0 to 1, taken as it comes
};

/// Stretches its rectangle to show the progress of the loading window that it lies in.
class LoadingBar : public Component {
public:
    void OnFrame() override;
};

class IMessageDialog;
class IMessageDialogWindow;

/// An older way to these windows. Each is looked for anew, and none when it isn't there.
struct PredefinedWindows {
    [[deprecated("Use GetWindow<ILoadingWindow>()")]] ILoadingWindow* LoadingWindow() const;
    [[deprecated("Use GetWindow<IActivityWindow>()")]] IWindow* ActivityWindow() const;
    // These two are in sdk/dialogs, as what they return
    [[deprecated("Use GetWindow<IMessageDialogWindow>()")]] IMessageDialog* MessageDialog() const;
    [[deprecated("Use GetWindow<IMessageDialogWindow>()")]] IMessageDialogWindow* MessageDialogWindow() const;
};

}  // namespace Veltrane::UI
