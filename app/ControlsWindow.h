#pragma once

#include "sdk/controls/Selectable.h"
#include "sdk/localization/Label.h"
#include "sdk/ui/StandardWindow.h"

/// Shows every control that the SDK has, and what a dialog answers.
class ControlsWindow : public Veltrane::UI::StandardWindow {
public:
    static void Describe(platform::TypeBuilder<ControlsWindow>& type);

    platform::Ref<Veltrane::UI::Label> answer;
    platform::Ref<Veltrane::UI::Selectable> first;  ///< where the keys begin

    void Ask();

protected:
    void OnShown() override;
};
