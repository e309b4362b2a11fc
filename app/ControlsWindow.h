#pragma once

#include "sdk/controls/Selectable.h"
#include "sdk/localization/Label.h"
#include "sdk/ui/StandardWindow.h"

/// The window of the scene "Controls". It contains every control of the SDK, and a button that opens a
/// dialog.
class ControlsWindow : public Veltrane::UI::StandardWindow {
public:
    static void Describe(platform::TypeBuilder<ControlsWindow>& type);

    platform::Ref<Veltrane::UI::Label> answer;      ///< shows which button of the dialog was pressed
    platform::Ref<Veltrane::UI::Selectable> first;  ///< selected when the window opens

    void Ask();  ///< opens the dialog

protected:
    void OnShown() override;
};
