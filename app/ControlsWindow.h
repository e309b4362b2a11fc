#pragma once

#include "sdk/localization/Label.h"
#include "sdk/ui/StandardWindow.h"

/// Shows every control that the SDK has, and what a dialog answers.
class ControlsWindow : public Veltrane::UI::StandardWindow {
public:
    static void Describe(platform::TypeBuilder<ControlsWindow>& type);

    platform::Ref<Veltrane::UI::Label> answer;

    void Ask();
};
