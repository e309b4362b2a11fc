#pragma once

#include <optional>
#include <string>
#include <vector>

#include "sdk/localization/LocalizedText.h"

namespace Veltrane::UI {

/// The texts of a message dialog, and its default answer.
struct MessageDialogContent {
    static void Describe(TypeBuilder<MessageDialogContent>& type);

    Localization::LocalizedText titleContent;
    Localization::LocalizedText textContent;
    /// Texts of the buttons, in the order of the window's buttons. The window's other buttons are hidden. If
    /// null, all buttons stay as they are.
    std::optional<std::vector<Localization::LocalizedText>> buttonsContent;
    /// Index of the button that is reported if the dialog is hidden without a press.
    int32_t buttonToPressWhenHiding = 0;

    // Fields of older data: translation keys, and literal parameters
    std::string title, text;
    std::vector<std::string> titleParams, textParams, buttons;
    std::vector<std::vector<std::string>> buttonParams;

    void MigrateLegacyContent();  ///< for the editor: moves older data into the fields above
};

}  // namespace Veltrane::UI
