#pragma once

#include <optional>
#include <string>
#include <vector>

#include "sdk/localization/LocalizedText.h"

namespace Veltrane::UI {

/// What a message dialog asks.
struct MessageDialogContent {
    static void Describe(TypeBuilder<MessageDialogContent>& type);

    Localization::LocalizedText titleContent;
    Localization::LocalizedText textContent;
    /// One for each button that is seen, in the order of the dialog's. None: the buttons stay as they are.
    std::optional<std::vector<Localization::LocalizedText>> buttonsContent;
    int32_t buttonToPressWhenHiding = 0;  ///< the answer when nobody presses one

    // Of older data: keys, and literal parameters
    std::string title, text;
    std::vector<std::string> titleParams, textParams, buttons;
    std::vector<std::vector<std::string>> buttonParams;

    void MigrateLegacyContent();  ///< for the editor: moves those into the texts above
};

}  // namespace Veltrane::UI
