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

    // Fields that only older data uses: translation keys, and literal parameters
    std::string title, text;
    std::vector<std::string> titleParams, textParams, buttons;
    std::vector<std::vector<std::string>> buttonParams;

    /// Moves the values of the old fields into `titleContent`, `textContent` and `buttonsContent`. Only the
    /// editor calls this function, to convert older data.
    void MigrateLegacyContent();
};

}  // namespace Veltrane::UI
